#pragma once

#include "engine/canvas/canvas_behaviour.h"
#include "engine/canvas/layout/layout.h"
#include "engine/quads/quad_batch.h"

namespace engine {

class Canvas;

/// Something that a canvas draws and that pointers hit; by itself a quad of its colour.
///
/// A derived class builds its mesh in OnPopulateMesh and sets a mark in each setter. Marks are served once, in the
/// Layout phase. Moving, fading and clipping a graphic build no mesh.
class Graphic : public CanvasBehaviour
{
public:
    static void Describe(ClassRecord<Graphic>& c);

    const Color& GetColor() const { return m_color; }
    void SetColor(const Color& color);
    /// The one that was set, else the built-in one.
    virtual Material* GetMaterial() const;
    void SetMaterial(AssetRef<Material> material);
    /// In place of the material's; white unless overridden. Never null.
    virtual Texture* MainTexture() const;

    bool raycastTarget = true;

    virtual void SetVerticesDirty();
    /// The material or a texture.
    void SetMaterialDirty();
    void SetLayoutDirty();
    void SetAllDirty();

    /// Multiplied into the mesh's colours, apart from `color`; white at the start. A cross-fade takes it to the target
    /// in unscaled time: at once when `seconds` is 0 or less, or the graphic isn't enabled. A new one ends the last.
    const Color& Tint() const { return m_tint; }
    void CrossFadeColor(const Color& target, float seconds);
    void CrossFadeAlpha(float target, float seconds);
    /// Grows whenever the field "crossFadeAlpha" is written, as a clip does.
    std::uint8_t AlphaWrites() const { return m_alphaWrites; }

    /// Gives the rectangle the size of what it shows.
    virtual void SetNativeSize() {}

    /// The nearest one; null when it lies on none.
    Canvas* GetCanvas() const;
    /// The rectangle, and a point in its space, moved to whole pixels; unchanged unless the canvas is pixel-perfect.
    Rect PixelAdjustedRect() const;
    Vector2 PixelAdjustPoint(Vector2 point) const;

    /// Whether a pointer there hits it, masks apart.
    bool IsHitBy(Vector2 screenPoint, const Camera* camera);
    /// As it was last built, effects included.
    const VertexList& BuiltMesh() const { return m_drawn.mesh; }
    /// How many meshes all graphics have built so far, for tests and benchmarks.
    static std::uint64_t MeshesBuilt();

    /// The frame's part.
    static void StepCrossFades(float seconds);

protected:
    /// Into an empty list, in the object's own space.
    virtual void OnPopulateMesh(VertexList& mesh);
    /// Asked for points inside the rectangle.
    virtual bool IsRaycastLocationValid(Vector2 /*screenPoint*/, const Camera*) { return true; }
    /// What the mesh is drawn with; asked whenever a mark is served.
    virtual QuadStyle GetStyle() const { return {GetMaterial(), MainTexture()}; }

    /// Null when none was set.
    Material* OwnMaterial() const { return m_material.Get(); }
    /// For setters.
    template <class T>
    void SetAndMarkVertices(T& field, std::type_identity_t<T> value)
    {
        if (Assign(field, std::move(value)))
            SetVerticesDirty();
    }
    template <class T>
    void SetAndMarkAll(T& field, std::type_identity_t<T> value)
    {
        if (Assign(field, std::move(value)))
            SetAllDirty();
    }

    void Enabled() override;
    void Disabled() override;
    void RectChanged() override;
    void ParentChanged() override { SetLayoutDirty(); }
    void CanvasChanged() override { SetAllDirty(); }

private:
    friend class CanvasUpdate;
    friend class DisplayList;

    /// What the display list works with.
    struct Drawn
    {
        bool hasChanged = true;   // anything but its transform, since the list last looked
        bool hasNewTriangles = true;
        bool hasNewStyle = true;
        bool hasInk = false;
        bool isGlyphs = false;
        QuadBatch::Slot slot;
        std::uint32_t writtenVersion = 0;   // of the transform
        float writtenAlpha = -1;            // of the groups; -1: the slot is out of date
        AssetRef<Material> material;
        AssetRef<Texture> texture;
        AssetRef<Texture> alphaTexture;
        VertexList mesh;
        Box2 bounds = Box2::Empty();

        QuadStyle Style() const { return {material.Get(), texture.Get(), alphaTexture.Get(), isGlyphs}; }
    };
    struct Fade
    {
        Color from;
        Color to;
        float seconds;
        float elapsed = 0;
    };

    void Enqueue();
    void Rebuild();
    void BuildMesh();
    void SetTint(const Color& tint);

    Drawn m_drawn;
    Color m_color = Color::White();
    Color m_tint = Color::White();
    AssetRef<Material> m_material;
    std::optional<Fade> m_fade;
    bool m_areVerticesMarked = false;
    bool m_isQueued = false;
    bool m_isFadeListed = false;
    std::uint8_t m_alphaWrites = 0;
};

/// Beside a graphic: changes its mesh after it is built. Several work in the order of their components.
class MeshEffect : public CanvasBehaviour
{
public:
    static void Describe(ClassRecord<MeshEffect>& c) { c.Parent<CanvasBehaviour>(); }

    virtual void ModifyMesh(VertexList& mesh) = 0;

protected:
    /// For setters.
    void MarkGraphic() const;
    void Enabled() override { MarkGraphic(); }
    void Disabled() override { MarkGraphic(); }
};

}   // namespace engine
