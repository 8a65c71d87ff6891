#include "ui/widgets/images/radar_chart.h"

namespace ui {

void RadarChart::Describe(ClassRecord<RadarChart>& c)
{
    using R = RadarChart;
    c.Parent<Graphic>();
    c.Property(
        "texture", [](R& chart) { return chart.m_Texture; }, &R::SetTexture);
    c.Property(
        "fill", [](R& chart) { return chart.fill; }, &R::SetFill);
    c.Property(
        "sides", [](R& chart) { return chart.sides; }, &R::SetSides);
    c.Property(
        "rotation", [](R& chart) { return chart.rotation; }, &R::SetRotation);
    c.Property(
        "VerticesDistances", [](R& chart) { return chart.VerticesDistances; }, &R::SetVerticesDistances);
    c.Method("DrawPolygon", &R::DrawPolygon);
}

void RadarChart::DrawPolygon(std::string_view data)
{
    std::vector<float> values;
    for (std::size_t start = 0, end = 0; start <= data.size(); start = end + 1) {
        end = std::min(data.find(',', start), data.size());
        const std::string_view piece = data.substr(start, end - start);
        const std::optional<float> value = ParseFloat(piece);
        if (!value || !std::isfinite(*value))
            throw std::invalid_argument("DrawPolygon: a number was expected, found \"" + std::string(piece) + '"');
        values.push_back(*value);
    }
    SetSides(static_cast<int>(values.size()));
    values.push_back(values.front());
    SetVerticesDistances(std::move(values));
}

void RadarChart::SetSides(int count)
{
    if (count > MostSides)
        throw std::out_of_range("RadarChart: at most " + ToText(MostSides) + " sides expected, found " + ToText(count));
    SetAndMarkVertices(sides, count);
}

void RadarChart::OnPopulateMesh(VertexList& mesh)
{
    if (sides < 1)
        return;
    if (std::ssize(VerticesDistances) != sides + 1)
        VerticesDistances.assign(static_cast<std::size_t>(sides) + 1, 1);
    VerticesDistances.back() = VerticesDistances.front();

    const RectTransform& rect = GetRectTransform();
    const float size = std::min(rect.Size().x, rect.Size().y);
    const Color32 color = ToColor32(GetColor());
    Vector3 lastOuter, lastInner;
    for (int i = 0; i <= sides; ++i) {
        const float angle = (360 / static_cast<float>(sides) * static_cast<float>(i % sides) + rotation) * DegToRad;
        const float radius = -rect.Pivot().x * size * VerticesDistances[i];
        const Vector3 outer{radius * std::cos(angle), radius * std::sin(angle), 0};
        const Vector3 inner = fill ? Vector3() : outer;
        const UIVertex corners[] = {
            {lastOuter, color, {0, 1}}, {outer, color, {1, 1}}, {inner, color, {1, 0}}, {lastInner, color, {0, 0}}};
        mesh.AddQuads(corners);
        lastOuter = outer;
        lastInner = inner;
    }
}

}   // namespace ui
