/*
 * Draws each flare in two steps for each camera: a small probe inside an occlusion query tells
 * whether the light's point is hidden, then a glow is added with a strength that fades towards the
 * last known answer. What must last between frames is kept in one Sight per camera, which also
 * owns its query. The answer may come some frames after the question.
 */
#include "engine/render/flares/lens_flare.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera_pass.h"
#include "engine/render/output/window.h"

namespace engine {

namespace {

enum FlarePass
{
    ProbePass,
    GlowPass
};

Mesh& FlareQuad()
{
    static auto& quad = *new AssetRef<Mesh>([] {
        auto mesh = Make<Mesh>();
        mesh->SetVertices(std::array<Vector3, 4>{{{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}}});
        mesh->SetTriangles(std::array<std::uint32_t, 6>{0, 1, 2, 0, 2, 3});
        return mesh;
    }());
    return *quad;
}

/// Where a direction lies in the picture, -1 to 1 on both axes; none behind the camera.
std::optional<Vector2> PlaceOfDirection(const Matrix& toClip, const Vector3& direction)
{
    // The matrix's translation is left out, as for a point endlessly far away, so the camera's
    // position doesn't matter. An orthographic projection gives w = 0 and thus no place. Clip x
    // 0.2 with w 0.5 lies at 0.4.
    const float w = Dot({toClip(3, 0), toClip(3, 1), toClip(3, 2)}, direction);
    if (!(w > 1e-4f))
        return {};
    const Vector3 clip = toClip.TransformVector(direction);
    return Vector2{clip.x / w, clip.y / w};
}

}   // namespace

void LensFlare::Describe(ClassRecord<LensFlare>& c)
{
    c.Field("flare", &LensFlare::flare);
    c.Field("brightness", &LensFlare::brightness);
    c.Field("fadeSpeed", &LensFlare::fadeSpeed);
}

std::vector<LensFlare*>& LensFlare::All()
{
    static auto& flares = *new std::vector<LensFlare*>;
    return flares;
}

void LensFlare::Enabled()
{
    All().push_back(this);
}

void LensFlare::Disabled()
{
    std::erase(All(), this);
    // The queries belong to the sights and go with them; enabling again starts without any fade.
    for (const Sight& sight : m_sights)
        glDeleteQueries(1, &sight.query);
    m_sights.clear();
}

LensFlare::Sight& LensFlare::SightOf(Camera& camera)
{
    auto sight = std::ranges::find(m_sights, &camera, [](const Sight& s) { return s.camera.Get(); });
    if (sight != m_sights.end())
        return *sight;
    // A sight whose camera is gone is taken over with its query, so the list doesn't grow as
    // cameras come and go. The returned reference holds only until the next call, since adding may
    // move the others.
    sight = std::ranges::find_if(m_sights, [](const Sight& s) { return !s.camera; });
    if (sight != m_sights.end())
        return *sight = {.camera = &camera, .query = sight->query};
    Sight& added = m_sights.emplace_back(Sight{.camera = &camera});
    glGenQueries(1, &added.query);
    return added;
}

void LensFlare::Receive(Sight& sight)
{
    // A window's frames never wait for the graphics side; a single picture must.
    GLuint isReady = sight.isAsking, isDrawn = 0;
    if (isReady && Window::IsOpen())
        glGetQueryObjectuiv(sight.query, GL_QUERY_RESULT_AVAILABLE, &isReady);
    if (!isReady)
        return;
    // Asking for the result blocks until it is there, which is why the availability is asked first
    // while a window is open.
    glGetQueryObjectuiv(sight.query, GL_QUERY_RESULT, &isDrawn);
    sight.isAsking = false;
    sight.isClear = isDrawn != 0;
}

void LensFlare::Fade(Sight& sight) const
{
    // At speed 3, 0.1 seconds give a step of 0.3: strength 0.5 becomes 0.8 when clear and 0.2 when
    // hidden. Drawn again at the same time, the step is 0.
    const float step = sight.at && fadeSpeed > 0 ? fadeSpeed * (Time::Now() - *sight.at) : 1;
    sight.strength = Clamp01(sight.strength + (sight.isClear ? step : -step));
    sight.at = Time::Now();
}

void CameraPass::DrawFlares(const Rect& area)
{
    if (m_replacement || !m_camera.flares)
        return;
    for (LensFlare* flare : LensFlare::All()) {
        if (flare->flare && m_view.m_layerMask >> flare->Object().Layer() & 1)
            DrawFlare(*flare, area);
    }
}

void CameraPass::DrawFlare(LensFlare& flare, const Rect& area)
{
    static const ShaderName placeName = "_Place", strengthName = "_Strength", textureName = "_MainTex";
    LensFlare::Sight& sight = flare.SightOf(m_camera);
    const std::optional<Vector2> place = PlaceOfDirection(m_view.m_viewProjection, -flare.Transform().Forward());
    if (!place) {
        // The time is noted too, so that a light coming back into view fades in from 0 and doesn't
        // jump as at the first picture.
        sight.strength = 0;
        sight.at = Time::Now();
        return;
    }
    if (!flare.m_material)
        flare.m_material = Make<Material>(Shader::Find("Hidden/LensFlare"));
    Material& material = *flare.m_material;

    // A new question is asked only once the last answer was read.
    if (!std::exchange(sight.isAsking, true)) {
        // 2 / width is one pixel on an axis from -1 to 1: 0.0025 at 800 pixels.
        material.SetVector(placeName, {place->x, place->y, 2 / area.width, 2 / area.height});
        glBeginQuery(GL_ANY_SAMPLES_PASSED, sight.query);
        DrawUnplaced(FlareQuad(), material, ProbePass);
        glEndQuery(GL_ANY_SAMPLES_PASSED);
    }
    LensFlare::Receive(sight);
    flare.Fade(sight);
    if (sight.strength == 0)
        return;
    // The height's share is 0.5, and the width's is corrected by the aspect to keep the glow
    // square: in 800 by 400 pixels it is 0.25, which makes 200 pixels both ways.
    material.SetVector(placeName, {place->x, place->y, 0.5f * area.height / area.width, 0.5f});
    material.SetFloat(strengthName, sight.strength * flare.brightness);
    material.SetTexture(textureName, flare.flare);
    DrawUnplaced(FlareQuad(), material, GlowPass);
}

}   // namespace engine
