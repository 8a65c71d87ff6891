/*
 * Keeps what a graphic draws and rebuilds it after a change. Setters and callbacks mark the
 * graphic, Enqueue hands it to CanvasUpdate, and Rebuild makes the mesh if its vertices were
 * marked and refreshes the style in m_drawn. The tint is separate from the colour: cross-fades
 * change it without a new mesh, and StepCrossFades advances them through a list shared by all
 * graphics. The rest answers hit tests and rounds points to whole pixels.
 */
#include "engine/canvas/graphics/graphic.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_update.h"

namespace engine {

namespace {

std::uint64_t meshesBuilt = 0;

std::vector<Handle<Graphic>>& FadingGraphics()
{
    static auto& graphics = *new std::vector<Handle<Graphic>>;
    return graphics;
}

}   // namespace

void Graphic::Describe(ClassRecord<Graphic>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Property("color", &Graphic::GetColor, &Graphic::SetColor);
    c.Property("material", &Graphic::GetMaterial, &Graphic::SetMaterial);
    c.Field("raycastTarget", &Graphic::raycastTarget);
    // Reading gives the present alpha, even in the middle of a fade; writing sets it at once and
    // counts the write.
    c.Property(
        "crossFadeAlpha", [](Graphic& g) { return g.m_tint.a; },
        [](Graphic& g, float a) {
            g.CrossFadeAlpha(a, 0);
            ++g.m_alphaWrites;
        });
    c.Property("mainTexture", &Graphic::MainTexture);
    c.Property("canvas", &Graphic::GetCanvas);
    c.Method("SetVerticesDirty", &Graphic::SetVerticesDirty);
    c.Method("SetMaterialDirty", &Graphic::SetMaterialDirty);
    c.Method("SetLayoutDirty", &Graphic::SetLayoutDirty);
    c.Method("SetAllDirty", &Graphic::SetAllDirty);
    c.Method("CrossFadeColor", &Graphic::CrossFadeColor);
    c.Method("CrossFadeAlpha", &Graphic::CrossFadeAlpha);
    c.Method("SetNativeSize", &Graphic::SetNativeSize);
}

void Graphic::Enabled()
{
    Canvas::MarkOrder(Object());
    SetAllDirty();
}

void Graphic::Disabled()
{
    Canvas::MarkOrder(Object());
    Layout::Mark(Object());
    // A running fade jumps to its end. The target is copied because CrossFadeColor takes a
    // reference and resets m_fade, where the original lives.
    if (m_fade)
        CrossFadeColor(Color(m_fade->to), 0);
}

void Graphic::RectChanged()
{
    m_drawn.hasChanged = true;
    SetVerticesDirty();
}

void Graphic::SetColor(const Color& color)
{
    SetAndMarkVertices(m_color, color);
}

Material* Graphic::GetMaterial() const
{
    // Null in m_material stands for the default, and SetMaterial turns the built-in materials back
    // into null.
    return m_material ? m_material.Get() : &DefaultQuadMaterial();
}

void Graphic::SetMaterial(AssetRef<Material> material)
{
    // A copy is given what its source answered.
    if (material && (material.Get() == &DefaultQuadMaterial() || material.Get() == &AlphaTextureQuadMaterial()))
        material = nullptr;
    if (Assign(m_material, std::move(material)))
        SetMaterialDirty();
}

Texture* Graphic::MainTexture() const
{
    return &WhiteQuadTexture();
}

void Graphic::SetVerticesDirty()
{
    m_areVerticesMarked = true;
    Enqueue();
}

void Graphic::SetMaterialDirty()
{
    Enqueue();
}

void Graphic::SetLayoutDirty()
{
    if (IsActiveAndEnabled())
        Layout::Mark(Object());
}

void Graphic::SetAllDirty()
{
    SetLayoutDirty();
    SetVerticesDirty();
}

void Graphic::Enqueue()
{
    // The activity test comes first, so an inactive graphic isn't flagged as queued without being
    // in the queue. Enabled marks it afresh.
    if (IsActiveAndEnabled() && !std::exchange(m_isQueued, true))
        CanvasUpdate::MarkMesh(*this);
}

void Graphic::Rebuild()
{
    // Cleared before anything else, so that a mark made during the build, or after an early
    // return, can queue the graphic again.
    m_isQueued = false;
    if (!IsActiveAndEnabled())
        return;
    if (std::exchange(m_areVerticesMarked, false))
        BuildMesh();
    const QuadStyle style = GetStyle();
    // Must be compared before the fields below are overwritten. An earlier change stays recorded.
    m_drawn.hasNewStyle |= style != m_drawn.Style();
    m_drawn.material = style.material;
    m_drawn.texture = style.texture;
    m_drawn.alphaTexture = style.alphaTexture;
    m_drawn.isGlyphs = style.isGlyphs;
    m_drawn.hasChanged = true;
}

void Graphic::BuildMesh()
{
    // Built aside, so that a builder that throws leaves the last mesh. One is built at a time.
    static auto& mesh = *new VertexList;
    mesh.Clear();
    OnPopulateMesh(mesh);
    // Effects run in component order, each on the result of the one before. The size is read anew
    // each time, as an effect may change the list.
    for (std::size_t i = 0; i < Object().Components().size(); ++i) {
        Component* component = Object().Components()[i];
        if (component->IsEnabled() && component->Class().IsA(ClassOf<MeshEffect>()))
            static_cast<MeshEffect*>(component)->ModifyMesh(mesh);
    }
    m_drawn.bounds = mesh.Validate();
    m_drawn.hasInk = std::ranges::any_of(mesh.vertices, [](const UIVertex& vertex) { return vertex.color.a > 0; });
    // Has to precede the copy below, after which the two index lists are equal.
    m_drawn.hasNewTriangles |= mesh.indices != m_drawn.mesh.indices;
    m_drawn.mesh = mesh;
    ++meshesBuilt;
}

std::uint64_t Graphic::MeshesBuilt()
{
    return meshesBuilt;
}

void Graphic::OnPopulateMesh(VertexList& mesh)
{
    mesh.AddQuad(Box2::Of(PixelAdjustedRect()), Box2::Unit(), ToColor32(m_color));
}

void Graphic::SetTint(const Color& tint)
{
    m_drawn.hasChanged |= Assign(m_tint, tint);
}

void Graphic::CrossFadeColor(const Color& target, float seconds)
{
    const Color to{Clamp01(target.r), Clamp01(target.g), Clamp01(target.b), Clamp01(target.a)};
    m_fade.reset();
    // Written this way round, the test also catches a NaN duration. A graphic that isn't active
    // takes the target at once.
    if (!(seconds > 0) || !IsActiveAndEnabled() || to == m_tint)
        return SetTint(to);
    // Starts from the present tint, so a fade that interrupts another goes on without a jump.
    m_fade = Fade{m_tint, to, seconds};
    // The flag outlives a fade that was reset, so the graphic isn't listed twice; StepCrossFades
    // clears it when it drops the entry.
    if (!std::exchange(m_isFadeListed, true))
        FadingGraphics().push_back(this);
}

void Graphic::CrossFadeAlpha(float target, float seconds)
{
    // The other channels come from the running fade's target, so a colour fade still arrives
    // there, though in the new time.
    Color color = m_fade ? m_fade->to : m_tint;
    color.a = target;
    CrossFadeColor(color, seconds);
}

void Graphic::StepCrossFades(float seconds)
{
    std::erase_if(FadingGraphics(), [&](const Handle<Graphic>& graphic) {
        if (!graphic)
            return true;
        if (std::optional<Fade>& fade = graphic->m_fade) {
            fade->elapsed += seconds;
            // Worked out from the start each time: alpha going from 1 to 0 in 0.4 seconds is at
            // 0.75 after 0.1.
            graphic->SetTint(Lerp(fade->from, fade->to, fade->elapsed / fade->seconds));
            if (fade->elapsed >= fade->seconds)
                fade.reset();
        }
        graphic->m_isFadeListed = graphic->m_fade.has_value();
        return !graphic->m_isFadeListed;
    });
}

Canvas* Graphic::GetCanvas() const
{
    return Canvas::NearestAbove(Object());
}

Vector2 Graphic::PixelAdjustPoint(Vector2 point) const
{
    const Canvas* canvas = Canvas::RootAbove(Object());
    if (!canvas || !canvas->IsPixelPerfect())
        return point;
    const Matrix toCanvas = canvas->Transform().WorldToLocal() * Transform().LocalToWorld();
    const Rect& whole = canvas->GetRectTransform().LocalRect();
    const float factor = canvas->ScaleFactor();
    // The point in pixels from the canvas's corner. With a factor of 2 and no rotation or other
    // scale, a point 10.3 units from the corner is at pixel 20.6; it rounds to 21, and the step of
    // 0.4 / 2 moves the point to 10.5.
    const Vector3 pixel = (toCanvas.TransformPoint({point.x, point.y, 0}) - Vector3{whole.x, whole.y, 0}) * factor;
    // Transformed as a vector, so the step is turned and scaled into the graphic's own space but
    // not shifted.
    const Vector3 way = toCanvas.AffineInverse().TransformVector(
        Vector3{std::round(pixel.x) - pixel.x, std::round(pixel.y) - pixel.y, 0} / factor);
    return point + Vector2{way.x, way.y};
}

Rect Graphic::PixelAdjustedRect() const
{
    const Rect& rect = GetRectTransform().LocalRect();
    const Canvas* canvas = Canvas::RootAbove(Object());
    if (!canvas || !canvas->IsPixelPerfect())
        return rect;
    const Box2 box = Box2::Of(rect);
    // Each corner is rounded by itself, so the size may change slightly along with the position.
    return Box2{PixelAdjustPoint(box.min), PixelAdjustPoint(box.max)}.ToRect();
}

bool Graphic::IsHitBy(Vector2 screenPoint, const Camera* camera)
{
    // The location test comes last and is asked only for a point inside the rectangle.
    return raycastTarget && IsActiveAndEnabled() && GetRectTransform().ContainsScreenPoint(screenPoint, camera) &&
           IsRaycastLocationValid(screenPoint, camera);
}

void MeshEffect::MarkGraphic() const
{
    if (auto* graphic = Object().Get<Graphic>())
        graphic->SetVerticesDirty();
}

}   // namespace engine
