/*
 * Holds a widget's size, pivot, colour and geometry, and puts off the costly work. Setters only
 * mark the fill, the size or the panel's lists as due. FitSize settles the size when somebody
 * reads it and at the start of Refill, which then rebuilds the geometry and the style it is drawn
 * with. PresentBox gives the rectangle from the stored size without settling it, so code that
 * needs the final size must call FitSize first.
 */
#include "engine/toolkit/widgets/ui_widget.h"

#include "engine/core/log.h"
#include "engine/physics/colliders.h"
#include "engine/toolkit/widgets/toolkit_update.h"
#include "engine/toolkit/widgets/ui_panel.h"

namespace engine {

Vector2 PivotOffset(UIPivot pivot)
{
    // The pivots are numbered row by row from the top left, three to a row. Right is 5: 5 % 3 = 2
    // gives x = 1, and 5 / 3 = 1 gives y = 0.5. Numbers outside the enum are clamped to the
    // nearest corner.
    const int number = std::clamp(static_cast<int>(pivot), 0, 8);
    return {static_cast<float>(number % 3) / 2, 1 - static_cast<float>(number / 3) / 2};
}

void UIWidget::Describe(ClassRecord<UIWidget>& c)
{
    c.Parent<UIRect>();
    c.Property("width", &UIWidget::Width, &UIWidget::SetWidth);
    c.Property("height", &UIWidget::Height, &UIWidget::SetHeight);
    c.Property("pivot", &UIWidget::Pivot, &UIWidget::SetPivot);
    c.Property("depth", &UIWidget::Depth, &UIWidget::SetDepth);
    c.Property("color", &UIWidget::GetColor, &UIWidget::SetColor);
    c.Field("autoResizeBoxCollider", &UIWidget::autoResizeBoxCollider);
    c.Property("isVisible", &UIWidget::IsVisible);
    c.Property("panel", &UIWidget::Panel);
    c.Property("drawCall", &UIWidget::DrawCall);
    c.Computed("modelGameObject", &UIWidget::ModelGameObject, &UIWidget::SetModelGameObject);
    c.Property("IsLayerChanglable", &UIWidget::IsLayerChanglable);
    c.Method("SetDimensions", &UIWidget::SetDimensions);
    c.Method("SetRect", &UIWidget::SetRect);
    c.Method("MakePixelPerfect", &UIWidget::MakePixelPerfect);
    c.Method("MarkAsChanged", &UIWidget::MarkAsChanged);
    c.Method("SetDirty", &UIWidget::SetDirty);
    c.Method("CreatePanel", &UIWidget::CreatePanel);
    c.Method("AddCollider", &UIWidget::AddCollider);
    c.Method("ResizeCollider", &UIWidget::ResizeCollider);
}

int UIWidget::Width()
{
    FitSize();
    return m_width;
}

int UIWidget::Height()
{
    FitSize();
    return m_height;
}

void UIWidget::SetDimensions(int width, int height)
{
    const std::pair size(std::max(width, 0), std::max(height, 0));
    // An unchanged size must not set the marks, or a widget that sizes itself would be due for
    // filling after each fit.
    if (size == std::pair(m_width, m_height))
        return;
    std::tie(m_width, m_height) = size;
    MarkAsChanged();
    if (autoResizeBoxCollider)
        ResizeCollider();
}

void UIWidget::SetRect(float x, float y, float width, float height)
{
    if (IsFinite(x + y + width + height))
        Place(Box2::Of({x, y, width, height}));
}

void UIWidget::Place(const Box2& box)
{
    // The object sits at the pivot, so its position is that point of the box: a box at (10, 20) of
    // 100 by 40 with a centred pivot puts it at (60, 40). The z stays.
    const Vector2 point = box.At(PivotOffset(m_pivot));
    const Vector3 position{point.x, point.y, Transform().LocalPosition().z};
    if (!Identical(position, Transform().LocalPosition()))
        Transform().SetLocalPosition(position);
    SetDimensions(Narrow<int>(Round(box.Size().x)), Narrow<int>(Round(box.Size().y)));
}

Box2 UIWidget::PresentBox() const
{
    const Vector2 size{static_cast<float>(m_width), static_cast<float>(m_height)}, pivot = PivotOffset(m_pivot);
    // Relative to the object, so the pivot point is at zero. TopLeft with 100 by 40 spans x from 0
    // to 100 and y from -40 to 0.
    return Box2::Of({-pivot.x * size.x, -pivot.y * size.y, size.x, size.y});
}

Box2 UIWidget::LocalBox()
{
    FitSize();
    return PresentBox();
}

void UIWidget::SetPivot(UIPivot pivot)
{
    // The object stays and the rectangle moves around it, so both boxes are taken, one on each
    // side of the change, and passed on.
    const Box2 before = PresentBox();
    Change(m_pivot, pivot);
    NoteOwnResize(before, PresentBox());
    if (autoResizeBoxCollider)
        ResizeCollider();
}

void UIWidget::SetDepth(int depth)
{
    // The depth is stored even while the widget is disabled. The panel needn't hear of it then,
    // because Enabled marks its tree anyway.
    if (std::exchange(m_depth, depth) == depth || !IsActiveAndEnabled())
        return;
    if (UIPanel* panel = Panel())
        panel->m_content.MarkOrder();
}

void UIWidget::SetColor(const Color& color)
{
    // Alpha is kept apart from the colour, so a change of alpha alone doesn't make a fill due. The
    // |= below keeps a mark that was set earlier.
    SetAlpha(color.a);
    const Color opaque{color.r, color.g, color.b, 1};
    m_isFillDue |= std::exchange(m_color, opaque) != opaque;
}

bool UIWidget::IsVisible() const
{
    return IsActiveAndEnabled() && FinalAlpha() > PanelView::FaintestAlpha;
}

void UIWidget::MakePixelPerfect()
{
    const Vector3 p = Transform().LocalPosition();
    auto whole = [](float value) { return static_cast<float>(Round(value)); };
    Transform().SetLocalPosition({whole(p.x), whole(p.y), whole(p.z)});
}

void UIWidget::SetDirty()
{
    MarkAsChanged();
    if (!DrawCall() && IsVisible() && (!m_geometry.vertices.empty() || ModelGameObject()))
        CreatePanel();
}

UIPanel* UIWidget::Panel() const
{
    return UIPanel::Above(&Object());
}

UIPanel& UIWidget::CreatePanel()
{
    UIPanel* panel = Panel();
    return panel ? *panel : Transform().Root().Object().Add<UIPanel>();
}

void UIWidget::MarkPanel() const
{
    if (UIPanel* panel = Panel())
        panel->m_content.MarkTree();
}

void UIWidget::RemoveFromPanel()
{
    m_drawCall = nullptr;
    MarkPanel();
}

UIDrawCall* UIWidget::DrawCall() const
{
    return m_drawCall && m_drawCall->IsActiveAndEnabled() ? m_drawCall.Get() : nullptr;
}

BoxCollider& UIWidget::AddCollider()
{
    auto* box = Object().Get<BoxCollider>();
    if (!box) {
        box = &Object().Add<BoxCollider>();
        box->isTrigger = true;
        // ResizeCollider keeps the z size, so a new box stays flat, while one that was there
        // before keeps its depth and its trigger setting.
        box->SetSize({});
    }
    autoResizeBoxCollider = true;
    // Must come before ResizeCollider, which works from the stored size.
    FitSize();
    ResizeCollider();
    return *box;
}

void UIWidget::ResizeCollider()
{
    auto* collider = Object().Get<BoxCollider>();
    if (!collider)
        return;
    const Box2 box = PresentBox();
    const Vector2 center = box.At({0.5f, 0.5f});
    collider->SetCenter({center.x, center.y, collider->Center().z});
    collider->SetSize({box.Size().x, box.Size().y, collider->Size().z});
}

bool UIWidget::IsLayerChanglable() const
{
    throw std::logic_error(Class().Name() + " has no IsLayerChanglable getter");
}

void UIWidget::Enabled()
{
    UIRect::Enabled();
    if (autoResizeBoxCollider)
        ResizeCollider();
    if (UIPanel* panel = Panel())
        panel->m_content.MarkTree();
    else
        ToolkitUpdate::AddOrphan(*this);
}

void UIWidget::Disabled()
{
    RemoveFromPanel();
}

void UIWidget::CheckSources()
{
    Change(m_sourceStamp, SourceStamp());
}

void UIWidget::FitSize()
{
    // Comes before the test, since another source stamp sets the size mark as well.
    CheckSources();
    // Cleared before OnFitSize, so that reading Width or Height in there doesn't call it again. It
    // is cleared once more afterwards because SetDimensions sets it; the fill mark stays, as the
    // new size needs new geometry.
    if (!std::exchange(m_isSizeDue, false))
        return;
    const Box2 before = PresentBox();
    OnFitSize();
    m_isSizeDue = false;
    if (before != PresentBox())
        NoteOwnResize(before, PresentBox());
}

bool UIWidget::Refill()
{
    const QuadStyle before = Style();
    const bool wasEmpty = m_geometry.vertices.empty();
    m_geometry.Clear();
    QuadStyle style;
    RunLogged([&] {
        FitSize();
        style = OnFill(m_geometry);
    });
    m_geometry.Validate();
    m_material = style.material;
    m_texture = style.texture;
    m_alphaTexture = style.alphaTexture;
    m_isGlyphs = style.isGlyphs;
    // Cleared only after the fill: FitSize may have set it on the way, which would cause a second,
    // needless fill.
    m_isFillDue = false;
    m_writtenAlpha = -1;
    // Other vertices in the same style give false: going from 4 to 8 of them is no change here,
    // going from 0 to 4 is.
    return style != before || wasEmpty != m_geometry.vertices.empty();
}

}   // namespace engine
