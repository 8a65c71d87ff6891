#pragma once

#include "engine/canvas/graphics/graphic.h"

namespace ui {

using namespace engine;

/// A polygon with a corner for each value, evenly spaced around the pivot. With the pivot in the middle, the value 1
/// reaches the nearer edge of the rectangle. The first corner points left, the others follow anticlockwise.
class RadarChart final : public Graphic
{
public:
    static void Describe(ClassRecord<RadarChart>& c);

    static constexpr int MostSides = 4096;

    /// `data`: the values, such as "0.5,1,0.8". Throws for a piece that is no number, and then changes nothing.
    void DrawPolygon(std::string_view data);

    /// Below 1 nothing is drawn; above MostSides it throws. Unless there are as many values, all become 1.
    void SetSides(int count);
    /// The values, and one more, which is replaced by the first.
    void SetVerticesDistances(std::vector<float> distances) { SetAndMarkVertices(VerticesDistances, distances); }
    /// Degrees, anticlockwise.
    void SetRotation(float degrees) { SetAndMarkVertices(rotation, degrees); }
    /// Without it nothing is visible.
    void SetFill(bool fills) { SetAndMarkVertices(fill, fills); }
    void SetTexture(AssetRef<Texture> texture) { SetAndMarkAll(m_Texture, std::move(texture)); }

    Texture* MainTexture() const override { return m_Texture ? m_Texture.Get() : &WhiteQuadTexture(); }

private:
    void OnPopulateMesh(VertexList& mesh) override;

    AssetRef<Texture> m_Texture;
    bool fill = true;
    int sides = 3;
    float rotation = 0;
    std::vector<float> VerticesDistances{0, 0, 0};
};

}   // namespace ui
