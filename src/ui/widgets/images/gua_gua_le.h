#pragma once

#include "engine/physics/colliders.h"
#include "engine/render/cameras/camera.h"

namespace ui {

using namespace engine;

/// A scratch card on an object with a mesh collider: the first finger wipes the cover away. The cover is the alpha of a
/// small mask that the material blends in.
///
/// It is set up at its start. Without the shader it has no mask and does nothing; without brush or collider it doesn't
/// paint.
class GuaGuaLe final : public Component
{
public:
    static void Describe(ClassRecord<GuaGuaLe>& c);

    Handle<GameObject> targetObj;   // its renderer shows the cover; none: the card's own
    Handle<Camera> cam;             // none: the toolkit root's
    int width = 128;                // of the mask, in pixels
    int height = 128;
    AssetRef<Texture2D> brushTexture;   // its alpha is what one stamp takes away
    std::string shaderName = "Custom/GuaGuaLe/Mask_GuaGuaLe";
    std::string propertyName = "_Blend_Texture";
    int pixelStep = 3;       // mask pixels between the stamps of a stroke; 1 at least
    float removedRate = 0;   // 0 to 1, estimated from 100 pixels

    /// Goes on with the stroke to a point of the screen; `delta` is the way that the finger came.
    void PaintAt(const Vector3& position, const Vector3& delta, bool isBegan);
    /// Ends the stroke.
    void TouchEnd() { m_last.reset(); }
    bool LastIsInCldArea() const { return m_last.has_value(); }
    bool HasMoved(int x, int y) const { return m_last != Pixel{x, y}; }

    void MaskAll() { Fill(255); }
    void ShowAll() { Fill(0); }
    static std::vector<Color> PureColors(int width, int height, const Color& color);

private:
    struct Pixel
    {
        int x = 0;
        int y = 0;
        bool operator==(const Pixel&) const = default;
    };

    void Start() override;
    void Update(float dt) override;

    void CreateMask();
    std::optional<Vector2> UvAt(const Vector3& screenPoint) const;
    void MeasureScreenToUv();
    int Step() const { return std::max(pixelStep, 1); }
    void PaintLine(Pixel from, Pixel to);
    void PaintToBorder(Pixel from, const Vector3& screenWay);
    void Stamp(Pixel center);
    void Fill(std::uint8_t alpha);
    /// Hands the pixels to the texture, and estimates the rate.
    void Upload();

    AssetRef<Texture2D> m_mask;
    std::vector<std::byte> m_alpha;   // the mask's pixels
    std::vector<std::byte> m_spare;   // changes places with the texture's memory
    std::vector<Color32> m_brush;
    Pixel m_brushSize;
    Handle<MeshCollider> m_collider;
    Vector2 m_screenToUv;          // by pixel of the screen; zero: not known yet
    std::optional<Pixel> m_last;   // of the running stroke
};

}   // namespace ui
