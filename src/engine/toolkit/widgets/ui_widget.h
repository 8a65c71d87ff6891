#pragma once

#include "engine/quads/quad_batch.h"
#include "engine/toolkit/widgets/ui_rect.h"

namespace engine {

class BoxCollider;
class UIDrawCall;
class UIPanel;

enum class UIPivot
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight
};

/// The pivot as a part of a rectangle: 0, 1 for the top left.
Vector2 PivotOffset(UIPivot pivot);

/// A rectangle in the nearest panel above it. By itself it draws nothing; a derived class overrides OnFill.
///
/// Changes only set marks. The panel serves them once a frame, in the Layout phase; where there is no panel, one is
/// added to the top object of the tree then.
class UIWidget : public UIRect
{
public:
    static void Describe(ClassRecord<UIWidget>& c);

    // In units, never below 0.
    int Width();
    int Height();
    void SetWidth(int width) { SetDimensions(width, m_height); }
    void SetHeight(int height) { SetDimensions(m_width, height); }
    void SetDimensions(int width, int height);
    /// The lower left corner and the size, in the parent's space.
    void SetRect(float x, float y, float width, float height);
    Box2 LocalBox() final;

    /// The point of the rectangle that lies at the object's position. Another one doesn't move the object.
    UIPivot Pivot() const { return m_pivot; }
    void SetPivot(UIPivot pivot);
    /// Within its panel, a higher one is drawn later.
    int Depth() const { return m_depth; }
    void SetDepth(int depth);
    /// Its alpha is `Alpha`.
    Color GetColor() const { return {m_color.r, m_color.g, m_color.b, Alpha()}; }
    void SetColor(const Color& color);

    /// Enabled, active and not faded out. Clipping is the panel's to tell.
    bool IsVisible() const;
    /// Rounds the position, and takes the size that the content asks for.
    virtual void MakePixelPerfect();
    /// Its geometry is made again before it is drawn.
    void MarkAsChanged() { m_isFillDue = m_isSizeDue = true; }
    /// The same; and a visible widget with something to show joins a panel at once.
    void SetDirty();

    /// The nearest one on its object or above; null when there is none yet.
    UIPanel* Panel() const;
    UIPanel& CreatePanel();
    /// Out of its draw call. While it is enabled it joins its panel again in the next Layout phase.
    void RemoveFromPanel();
    /// Null while it draws nothing.
    UIDrawCall* DrawCall() const;

    /// Gives the object a trigger box, unless it has a box, and makes that follow the widget's rectangle.
    BoxCollider& AddCollider();
    /// Fits x and y of the object's box to the rectangle.
    void ResizeCollider();
    bool autoResizeBoxCollider = false;

    // For widgets that carry a 3D object.
    virtual GameObject* ModelGameObject() const { return nullptr; }
    virtual void SetModelGameObject(GameObject*) {}
    /// Throws unless it is overridden.
    virtual bool IsLayerChanglable() const;

protected:
    /// Adds the geometry in the object's space and returns what it is drawn with. The alpha is applied afterwards.
    virtual QuadStyle OnFill(VertexList&) { return {}; }
    /// For a widget that sizes itself: calls SetDimensions. Runs after a change, before the size is read.
    virtual void OnFitSize() {}
    /// Of the atlas or font that it shows: another number makes it fill again. See ToolkitUpdate::NoteSourceChange.
    virtual std::uint64_t SourceStamp() { return 0; }

    /// The colour to fill with.
    Color32 OpaqueColor() const { return ToColor32(m_color); }
    /// Assigns, and marks the widget when that changes the value.
    template <class T, class V>
    void Change(T& member, V&& value)
    {
        if (member == value)
            return;
        member = std::forward<V>(value);
        MarkAsChanged();
    }

    void Place(const Box2& box) override;
    void Enabled() override;
    void Disabled() override;

private:
    friend class PanelContent;

    Box2 PresentBox() const;
    void MarkPanel() const;
    void CheckSources();
    void FitSize();
    /// Returns whether the style is another, or the geometry has come or gone.
    bool Refill();
    QuadStyle Style() const { return {m_material.Get(), m_texture.Get(), m_alphaTexture.Get(), m_isGlyphs}; }

    bool m_isFillDue = true;
    bool m_isSizeDue = true;
    bool m_isGlyphs = false;
    int m_width = 100;
    int m_height = 100;
    int m_depth = 0;
    UIPivot m_pivot = UIPivot::Center;
    Color m_color = Color::White();   // its alpha stays 1
    std::uint64_t m_sourceStamp = 0;

    VertexList m_geometry;
    AssetRef<Material> m_material;
    AssetRef<Texture> m_texture;
    AssetRef<Texture> m_alphaTexture;

    // What its draw call holds of it.
    Handle<UIDrawCall> m_drawCall;
    QuadBatch::Slot m_slot;
    Matrix m_writtenMatrix;
    float m_writtenAlpha = -1;   // -1: to be written
};

}   // namespace engine
