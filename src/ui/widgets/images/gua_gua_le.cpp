/*
 * Lets a finger wipe a mask texture away. `Start` puts the mask into the target's material and
 * measures how screen distances relate to UV. `Update` hands the first touch to `PaintAt`, which
 * finds the UV under it by a ray against the mesh collider and stamps the brush along the way from
 * the last pixel. Stamps change `m_alpha`, the working copy; `Upload` then brings it to the
 * texture and estimates how much is gone.
 */
#include "ui/widgets/images/gua_gua_le.h"

#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "ui/routing/gui_root.h"

namespace ui {

namespace {

bool HasUvLength(Vector2 v)
{
    // Compares squares, so the shortest usable length is about 0.00001. Shorter ones would be
    // useless as a divisor in `PaintToBorder`.
    return v.SquaredLength() >= 1e-10f;
}

}   // namespace

void GuaGuaLe::Describe(ClassRecord<GuaGuaLe>& c)
{
    c.Field("targetObj", &GuaGuaLe::targetObj);
    c.Field("cam", &GuaGuaLe::cam);
    c.Field("width", &GuaGuaLe::width);
    c.Field("height", &GuaGuaLe::height);
    c.Field("brushTexture", &GuaGuaLe::brushTexture);
    c.Field("shaderName", &GuaGuaLe::shaderName);
    c.Field("propertyName", &GuaGuaLe::propertyName);
    c.Field("pixelStep", &GuaGuaLe::pixelStep);
    c.Field("removedRate", &GuaGuaLe::removedRate);
    c.Method("PaintAt", &GuaGuaLe::PaintAt);
    c.Method("MaskAll", &GuaGuaLe::MaskAll);
    c.Method("ShowAll", &GuaGuaLe::ShowAll);
}

void GuaGuaLe::Start()
{
    if (!targetObj)
        targetObj = &Object();
    CreateMask();
    if (brushTexture) {
        m_brush = brushTexture->Pixels();
        m_brushSize = {brushTexture->Width(), brushTexture->Height()};
    } else {
        Log::Error("Missing brushTextures ");
    }
    if (!cam)
        cam = GUIRoot::GetCamera();
    m_collider = Object().Get<MeshCollider>();
    if (!m_collider)
        Log::Error("Missing MeshCollider ");
    TouchEnd();
    // Comes after the camera and collider are set, because measuring casts rays from one at the
    // other.
    MeasureScreenToUv();
}

void GuaGuaLe::CreateMask()
{
    auto* renderer = targetObj->Get<Renderer>();
    Material* material = renderer ? renderer->OwnMaterial() : nullptr;
    // With another shader no mask is made, and `PaintAt` and `Fill` then do nothing.
    if (!material || !material->GetShader() || material->GetShader()->Name() != shaderName)
        return;
    m_mask = Make<Texture2D>(std::max(width, 1), std::max(height, 1), TextureFormat::Alpha8);
    m_mask->wrap = TextureWrap::Clamp;
    material->SetTexture(propertyName, m_mask);
    MaskAll();
}

void GuaGuaLe::Update(float)
{
    if (Input::Touches().empty())
        return;
    const Touch& touch = Input::Touches().front();
    const bool isBegan = touch.phase == TouchPhase::Began;
    if (isBegan || touch.phase == TouchPhase::Moved)
        PaintAt({touch.position.x, touch.position.y, 0}, {touch.deltaPosition.x, touch.deltaPosition.y, 0}, isBegan);
    else
        TouchEnd();
}

std::optional<Vector2> GuaGuaLe::UvAt(const Vector3& screenPoint) const
{
    if (!cam || !m_collider)
        return {};
    const auto hit = m_collider->Raycast(cam->ScreenRay({screenPoint.x, screenPoint.y}), cam->farPlane);
    return hit ? std::optional(hit->textureCoordinate) : std::nullopt;
}

void GuaGuaLe::MeasureScreenToUv()
{
    if (const auto* renderer = Object().Get<MeshRenderer>(); renderer && cam) {
        const Bounds& bounds = renderer->Bounds();
        const Vector3 a = cam->WorldToScreen(bounds.center), b = cam->WorldToScreen(bounds.center + bounds.extents / 2);
        const auto uvA = UvAt(a), uvB = UvAt(b);
        if (uvA && uvB && a.x != b.x && a.y != b.y) {
            // One factor for each axis, in UV per screen pixel: from 0.5 at x 100 to 0.75 at x 300
            // it is 0.00125. This fits only where UV runs evenly along the screen's axes.
            m_screenToUv = {(uvB->x - uvA->x) / (b.x - a.x), (uvB->y - uvA->y) / (b.y - a.y)};
            return;
        }
    }
    Log::Warning("Cal screenSpaceToUVSpace fail");
}

void GuaGuaLe::PaintAt(const Vector3& position, const Vector3& delta, bool)
{
    if (!m_mask || m_brush.empty() || !m_collider)
        return;
    if (!HasUvLength(m_screenToUv))
        MeasureScreenToUv();

    const std::optional<Vector2> uv = UvAt(position);
    if (!uv) {
        // The finger has left the mesh since the last paint. The stroke is drawn on in its
        // direction, or a strip along the edge would remain.
        if (m_last) {
            PaintToBorder(*m_last, delta);
            Upload();
        }
        TouchEnd();
        return;
    }
    // A UV of 1 gives the size itself, one past the last pixel; `Stamp` cuts that off.
    auto along = [](float part, int size) { return Narrow<int>(Clamp01(part) * static_cast<float>(size)); };
    const Pixel pixel{along(uv->x, m_mask->Width()), along(uv->y, m_mask->Height())};
    if (!m_last)
        PaintToBorder(pixel, -delta);   // the finger came in from the edge
    if (m_last && HasMoved(pixel.x, pixel.y))
        PaintLine(*m_last, pixel);
    else
        Stamp(pixel);
    Upload();
    m_last = pixel;
}

void GuaGuaLe::PaintLine(Pixel from, Pixel to)
{
    const int longest = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
    // Rounds up, so that stamps lie at most `Step()` apart on the longer axis: 10 pixels at a step
    // of 4 make 3 parts and 4 stamps. The two pixels must differ, as 0 parts would divide by zero
    // below.
    const int steps = (longest - 1) / Step() + 1;
    for (int i = 0; i <= steps; ++i)
        Stamp({(from.x * (steps - i) + to.x * i) / steps, (from.y * (steps - i) + to.y * i) / steps});
}

void GuaGuaLe::PaintToBorder(Pixel from, const Vector3& screenWay)
{
    const Vector2 way{screenWay.x * m_screenToUv.x, screenWay.y * m_screenToUv.y};
    if (!HasUvLength(way))
        return;
    const double columns = m_mask->Width(), rows = m_mask->Height();
    // Scales the way to one step's length in UV. On a mask of 200 by 100 with a step of 4, the way
    // {0.03, 0.04} is 0.05 long, the share is 0.4, and each stamp moves on by 2.4 columns and 1.6
    // rows.
    const double share = Step() / std::max(columns, rows) / std::hypot(double(way.x), double(way.y));
    const double stepX = way.x * share * columns, stepY = way.y * share * rows;
    // Begins one step away, since `PaintAt` stamps the starting pixel itself.
    for (double x = from.x + stepX, y = from.y + stepY; x >= 0 && y >= 0 && x < columns && y < rows;
         x += stepX, y += stepY)
        Stamp({static_cast<int>(x), static_cast<int>(y)});
}

void GuaGuaLe::Stamp(Pixel center)
{
    // These stay unclamped, as the brush is read relative to them. A brush 5 wide at column 1
    // begins at -1, so column 0 of the mask takes column 1 of the brush.
    const int left = center.x - m_brushSize.x / 2, bottom = center.y - m_brushSize.y / 2;
    const int right = std::min(left + m_brushSize.x, m_mask->Width());
    const int top = std::min(bottom + m_brushSize.y, m_mask->Height());
    for (int y = std::max(bottom, 0); y < top; ++y) {
        for (int x = std::max(left, 0); x < right; ++x) {
            const int kept = 255 - m_brush[static_cast<std::size_t>((y - bottom) * m_brushSize.x + x - left)].a;
            std::byte& alpha = m_alpha[static_cast<std::size_t>(y * m_mask->Width() + x)];
            // Multiplies what is left, so stamps never raise the alpha: an opaque brush pixel
            // leaves 0, a clear one changes nothing. Adding 127 rounds to the nearest: 200 with
            // 100 kept gives 78.
            alpha = static_cast<std::byte>((std::to_integer<int>(alpha) * kept + 127) / 255);
        }
    }
}

void GuaGuaLe::Fill(std::uint8_t alpha)
{
    if (!m_mask)
        return;
    m_alpha.assign(static_cast<std::size_t>(m_mask->Width() * m_mask->Height()), std::byte{alpha});
    Upload();
}

void GuaGuaLe::Upload()
{
    // A copy goes to the texture, because later stamps build on `m_alpha`. The buffer that comes
    // back serves for the next copy.
    m_spare = m_alpha;
    m_spare = m_mask->ExchangeBytes(std::move(m_spare));

    constexpr int samples = 100;
    // Looks at 100 evenly spread pixels instead of all. For 65536 pixels the stride is 655.36; if
    // 37 of the samples are below half, the rate is 0.37.
    const float stride = static_cast<float>(m_alpha.size()) / samples;
    int removed = 0;
    for (int i = 0; i < samples; ++i)
        removed += m_alpha[static_cast<std::size_t>(stride * static_cast<float>(i))] < std::byte{128};
    removedRate = static_cast<float>(removed) / samples;
}

std::vector<Color> GuaGuaLe::PureColors(int width, int height, const Color& color)
{
    // A negative size counts as 0 and gives an empty list. Both are widened before the product, so
    // it can't overflow an int.
    return std::vector(static_cast<std::size_t>(std::max(width, 0)) * static_cast<std::size_t>(std::max(height, 0)),
                       color);
}

}   // namespace ui
