/*
 * Collects boxes and texts that are given anew in every frame and shows them as one batch on the
 * screen. Callers give areas in pixels from the upper left corner with y down; the sheet turns
 * them to y up, so its content lies at negative y and is lifted by the screen's height at the end.
 * Font size and color are a shared pen, which goes back to its defaults with each Layout phase.
 */
#include "engine/text/gui.h"

#include "engine/core/frame.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/maths/numbers.h"
#include "engine/quads/quad_batch.h"
#include "engine/text/text_generator.h"

#include <climits>

namespace engine {

namespace {

/// What has been given in this frame, over all other sheets. Its space is the screen's pixels from the upper left
/// corner, y up.
class GuiSheet final : public QuadBatch
{
public:
    // Made at the first use and never destroyed, which the callback that holds its address relies
    // on.
    static GuiSheet& Instance()
    {
        static GuiSheet& sheet = *new GuiSheet;
        return sheet;
    }

    std::optional<Place> PlaceFor(const Camera* camera) const override
    {
        // Has a place only where no camera is given, and none while it is empty.
        if (camera || DrawCallCount() == 0)
            return {};
        return Place{.sortingLayer = INT_MAX};
    }

    void AddBox(const Rect& area, Color32 color)
    {
        m_mesh.Clear();
        m_mesh.AddQuad({{0, -area.height}, {area.width, 0}}, Box2::Unit(), color);
        AddMesh(area, {});
    }

    void AddText(const Rect& area, std::string_view text, float fontSize, TextAnchor alignment)
    {
        // Written this way round, the test also turns away a size that is not a number.
        if (text.empty() || !(fontSize > 0))
            return;
        TextSettings settings;
        settings.fontSize = Narrow<int>(fontSize);
        settings.color = pen.color;
        settings.richText = false;
        settings.alignment = alignment;
        settings.verticalOverflow = VerticalOverflow::Overflow;
        settings.extents = {area.width, area.height};
        // Puts the text's origin at the upper left corner, where AddMesh expects it.
        settings.pivot = {0, 1};
        m_generator.Populate(text, settings);
        const std::span<const UIVertex> corners = m_generator.Vertices();
        m_mesh.Clear();
        // The generator's last four corners are left out, so it must give at least four for any
        // text that isn't empty.
        m_mesh.AddQuads(corners.first(corners.size() - 4));
        AddMesh(area, {.texture = m_generator.Page(), .isGlyphs = true});
    }

    struct Pen
    {
        float fontSize = 13;
        Color color = Color::White();
    } pen;

private:
    GuiSheet()
    {
        Frame::On(Phase::Layout, [this] {
            Begin();
            pen = {};
        });
    }

    /// The mesh's origin comes to the area's upper left corner.
    void AddMesh(const Rect& area, const QuadStyle& style)
    {
        // An area with y 10 and height 20 becomes a clip from -30 to -10.
        const Box2 clip{{area.x, -area.y - area.height}, {area.x + area.width, -area.y}};
        if (!clip.HasArea() || !IsFinite(clip.min) || !IsFinite(clip.max))
            return;
        Slot slot;
        // The origin is rounded to whole pixels, while the clip keeps the exact area.
        Write(slot, m_mesh, style, Shift(std::round(area.x), -std::round(area.y)), Color::White());
        Add(slot, m_mesh, style, clip);
    }

    Matrix ToWorld() const override { return Shift(0, static_cast<float>(Screen::Height())); }
    static Matrix Shift(float x, float y) { return Matrix::TRS({x, y, 0}, Quaternion::Identity(), Vector3::One()); }

    TextGenerator m_generator;
    VertexList m_mesh;
};

}   // namespace

void Gui::SetFontSize(float pixels)
{
    GuiSheet::Instance().pen.fontSize = pixels;
}

void Gui::SetColor(const Color& color)
{
    GuiSheet::Instance().pen.color = color;
}

void Gui::Label(const Rect& area, std::string_view text)
{
    Label(area, text, GuiSheet::Instance().pen.fontSize);
}

void Gui::Label(const Rect& area, std::string_view text, float fontSize)
{
    GuiSheet::Instance().AddText(area, text, fontSize, TextAnchor::UpperLeft);
}

bool Gui::Button(const Rect& area, std::string_view text)
{
    GuiSheet& sheet = GuiSheet::Instance();
    // One pixel smaller on each side, so buttons that touch still show a gap; the whole area takes
    // clicks.
    sheet.AddBox({area.x + 1, area.y + 1, area.width - 2, area.height - 2}, {48, 48, 48, 220});
    sheet.AddText(area, text, sheet.pen.fontSize, TextAnchor::MiddleCenter);
    const Vector2 pointer = Input::MousePosition();
    // True only in the frame in which the mouse button goes down. The pointer's y counts from the
    // bottom: on a screen 1080 high, 1000 becomes 80.
    return Input::WentDown(MouseButton::Left) &&
           area.Contains({pointer.x, static_cast<float>(Screen::Height()) - pointer.y});
}

}   // namespace engine
