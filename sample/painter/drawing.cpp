/*
 * Turns SVG text into a Drawing in one pass over the children of <svg>. A gradient is stored under
 * the text by which a fill or stroke names it; another element has to be a shape, whose outline
 * becomes straight pieces and is then scaled to pixels. Inks are looked up while a shape is read,
 * so a gradient has to come before its users. Errors are thrown, so a caller gets no half-read
 * drawing.
 */
#include "drawing.h"

#include <pugixml.hpp>

#include <cmath>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>
#include <string>

namespace painter {

namespace {

// A full circle takes 84 points, since each quarter has both of its ends.
constexpr int curvePieces = 20;   // of a curve or a quarter of a circle

using Gradients = std::map<std::string, Ink>;   // by "url(#id)"

// A missing attribute gives `usual`; text that is no number gives 0, as pugixml converts it.
float Number(pugi::xml_node node, const char* name, float usual = 0)
{
    return node.attribute(name).as_float(usual);
}

Color ReadColor(const std::string& text)
{
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9))
        throw std::runtime_error("a colour or a gradient expected, found \"" + text + "\"");
    // Two hex digits make one part: "#ff8000" gives 1, about 0.502 and 0, with an alpha of 1 as
    // the digits for it are missing.
    auto part = [&](std::size_t at) { return static_cast<float>(std::stoi(text.substr(at, 2), nullptr, 16)) / 255; };
    return {part(1), part(3), part(5), text.size() == 9 ? part(7) : 1};
}

Ink ReadGradient(pugi::xml_node node, bool isRadial)
{
    Ink ink{{}, isRadial};
    for (pugi::xml_node stop : node.children("stop"))
        ink.stops.push_back({Number(stop, "offset"), ReadColor(stop.attribute("stop-color").value())});
    // Painting takes a stop without asking whether there is one, so an empty gradient has to fail
    // here. The stops keep their order in the text, which the search in ColorAt needs to be
    // ascending.
    if (ink.stops.empty())
        throw std::runtime_error("a gradient without stops");
    return ink;
}

std::optional<Ink> ReadInk(const std::string& text, const Gradients& gradients)
{
    if (text == "none")
        return {};
    const auto found = gradients.find(text);
    // A plain colour becomes a gradient of one stop, which has the same colour everywhere. A
    // reference to an unknown gradient also lands in ReadColor, and throws there.
    return found != gradients.end() ? found->second : Ink{{{0, ReadColor(text)}}};
}

/// With radii of half its size it is an ellipse.
Line RoundedBox(Vector2 middle, Vector2 half, Vector2 radii)
{
    constexpr Vector2 corners[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    Line line{{}, true};
    // Each quarter turns around its own centre, in the order of growing angles, and the gaps
    // between quarters become the straight sides. A box of 10 by 6 around 0 with radii of 2 has
    // its first centre at (3, 1) and runs from (5, 1) to (3, 3). With radii of 0 the points of a
    // quarter fall together on the corner.
    for (int quarter = 0; quarter < 4; ++quarter) {
        const Vector2 centre =
            middle + Vector2{corners[quarter].x * (half.x - radii.x), corners[quarter].y * (half.y - radii.y)};
        for (int i = 0; i <= curvePieces; ++i) {
            const float angle =
                static_cast<float>(quarter * curvePieces + i) / curvePieces * std::numbers::pi_v<float> / 2;
            line.points.push_back(centre + Vector2{radii.x * std::cos(angle), radii.y * std::sin(angle)});
        }
    }
    return line;
}

/// A Bezier curve from the line's end, with `count` more points out of the text.
void AddCurve(Line& line, std::istream& text, int count)
{
    // The line needs a point already; ReadPath sees to it by demanding an M first.
    std::vector<Vector2> controls{line.points.back()};
    for (int i = 0; i < count; ++i) {
        Vector2& point = controls.emplace_back();
        text >> point.x >> point.y;
    }
    // A straight line needs nothing but its end.
    const int pieces = count == 1 ? 1 : curvePieces;
    for (int piece = 1; piece <= pieces; ++piece) {
        const float t = static_cast<float>(piece) / static_cast<float>(pieces);
        std::vector<Vector2> points = controls;
        // Each round moves every point towards its successor by t and drops the last, until one is
        // left on the curve. With t = 0.5, (0, 0), (10, 20), (20, 0) become (5, 10), (15, 10) and
        // then (10, 10). Going forwards matters: the successor must still have its old value.
        for (; points.size() > 1; points.pop_back()) {
            for (std::size_t i = 0; i + 1 < points.size(); ++i)
                points[i] += (points[i + 1] - points[i]) * t;
        }
        line.points.push_back(points[0]);
    }
}

std::vector<Line> ReadPath(const std::string& data)
{
    std::vector<Line> lines;
    std::istringstream text(data);
    for (char command; text >> command;) {
        // The place in "LQC" plus one is the number of points that the command takes: L 1, Q 2, C
        // 3.
        const std::size_t degree = std::string_view("LQC").find(command);
        if (command == 'M') {
            Vector2& start = lines.emplace_back().points.emplace_back();
            text >> start.x >> start.y;
        } else if (command == 'Z' && !lines.empty()) {
            lines.back().isClosed = true;
        } else if (degree != std::string_view::npos && !lines.empty()) {
            AddCurve(lines.back(), text, static_cast<int>(degree) + 1);
        } else {
            // Shares the error below with numbers that can't be read. Each command needs its
            // letter: in "L 1 2 3 4" the 3 is taken for a command and throws. A comma between
            // numbers fails too.
            text.setstate(std::ios::failbit);
        }
        if (!text)
            throw std::runtime_error("a path of M, L, Q, C and Z expected, found \"" + data + "\"");
    }
    return lines;
}

std::vector<Line> ReadOutline(pugi::xml_node node)
{
    const std::string kind = node.name();
    if (kind == "path")
        return ReadPath(node.attribute("d").value());
    if (kind == "rect") {
        const Vector2 half = Vector2{Number(node, "width"), Number(node, "height")} / 2;
        const float radius = Number(node, "rx");
        return {RoundedBox(Vector2{Number(node, "x"), Number(node, "y")} + half, half, {radius, radius})};
    }
    if (kind != "circle" && kind != "ellipse")
        throw std::runtime_error("a shape or a gradient expected, found <" + kind + ">");
    // A circle has just `r`, which stands in for both missing radii, so circles and ellipses go
    // the same way.
    const Vector2 radii{Number(node, "rx", Number(node, "r")), Number(node, "ry", Number(node, "r"))};
    return {RoundedBox({Number(node, "cx"), Number(node, "cy")}, radii, radii)};
}

Shape ReadShape(pugi::xml_node node, const Gradients& gradients, float scale)
{
    Shape shape{ReadOutline(node), ReadInk(node.attribute("fill").as_string("#000000"), gradients),
                ReadInk(node.attribute("stroke").as_string("none"), gradients), Number(node, "stroke-width", 1) * scale,
                Number(node, "opacity", 1)};
    // The stroke's width was scaled above, and the points must follow by the same factor.
    // Gradients need none, as they run over the shape's box.
    for (Line& line : shape.lines) {
        for (Vector2& point : line.points)
            point *= scale;
    }
    return shape;
}

}   // namespace

Drawing ReadSvg(std::string_view text)
{
    pugi::xml_document document;
    if (const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size()); !result)
        throw std::runtime_error(result.description());
    const pugi::xml_node svg = document.child("svg");
    Drawing drawing{svg.attribute("width").as_int(), svg.attribute("height").as_int(), {}};
    // Missing or unreadable sizes come out as 0 and end here too.
    if (drawing.width <= 0 || drawing.height <= 0)
        throw std::runtime_error("<svg> with a width and a height expected");
    float left, top, viewWidth;
    std::istringstream view(svg.attribute("viewBox").value());
    // Left and top are read to get at the width, and are not used. A width of 64 with a view 32
    // wide gives 2; without a readable viewBox, units are pixels.
    const float scale = view >> left >> top >> viewWidth ? static_cast<float>(drawing.width) / viewWidth : 1;

    Gradients gradients;
    for (pugi::xml_node node : svg.children()) {
        const std::string_view kind = node.name();
        if (kind.ends_with("Gradient"))
            gradients["url(#" + std::string(node.attribute("id").value()) + ")"] =
                ReadGradient(node, kind == "radialGradient");
        else
            drawing.shapes.push_back(ReadShape(node, gradients, scale));
    }
    return drawing;
}

}   // namespace painter
