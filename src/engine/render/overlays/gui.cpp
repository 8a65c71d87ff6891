/*
 * Collects labels and boxes and draws them together as one mesh, in pixels from the upper left.
 * Label and Button only add to the lists, with the font size and colour of the moment; Draw turns
 * them into rectangles, using stb_easy_font for the letters. Draw leaves the lists filled, so
 * Clear has to run before the next round of calls, or the old ones show again.
 */
#include "engine/render/overlays/gui.h"

#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/render/cameras/camera_pass.h"

#include <stb/stb_easy_font.h>

namespace engine {

namespace {

constexpr float letterHeight = 12;   // of a line in the letters' own units

struct GuiLabel
{
    Rect area;
    std::string text;
    float fontSize;
    Color32 color;
};

struct GuiState
{
    float fontSize = 13;
    Color32 color{255, 255, 255, 255};
    std::vector<GuiLabel> labels;
    std::vector<Rect> boxes;   // under the labels
    AssetRef<Mesh> mesh;
    AssetRef<Material> material;
};

GuiState& State()
{
    static GuiState& state = *new GuiState;
    return state;
}

/// The text with line ends where the next word or letter would go past `width`.
std::string BreakLines(std::string_view text, float width)
{
    std::string lines;
    // Both are places in `lines`. A blank at or before `lineStart` can't be used for a break.
    std::size_t lineStart = 0, lastBlank = 0;
    float x = 0, xAfterBlank = 0;
    for (char c : text) {
        if ((c & 0xc0) == 0x80)
            continue;   // the rest of a character that is shown as "?" already
        // The font has only printable ASCII. "é" is two bytes in UTF-8: the first becomes "?", the
        // second was skipped above.
        char letter = c == '\n' || (c >= ' ' && c <= '~') ? c : c == '\t' ? ' ' : '?';
        if (letter == '\n') {
            lines += letter;
            lineStart = lines.size();
            x = 0;
            continue;
        }
        // The table starts at the blank, and only the low four bits are the width.
        float advance = static_cast<float>(stb_easy_font_charinfo[letter - ' '].advance & 15);
        // A line takes at least one letter, however narrow the area, so a tiny width gives one
        // letter a line and no empty lines.
        if (x + advance > width && lines.size() > lineStart) {
            if (lastBlank > lineStart) {
                // The blank itself becomes the line end, and the letters after it move down. If
                // they reached from 35 to 50, the new line begins with 15 used.
                lines[lastBlank] = '\n';
                lineStart = lastBlank + 1;
                x -= xAfterBlank;
            } else {
                lines += '\n';
                lineStart = lines.size();
                x = 0;
            }
        }
        x += advance;
        // After the advance was added, so that the blank's own width is gone from the new line.
        if (letter == ' ') {
            lastBlank = lines.size();
            xAfterBlank = x;
        }
        lines += letter;
    }
    return lines;
}

}   // namespace

void Gui::SetFontSize(float pixels)
{
    State().fontSize = pixels;
}

void Gui::SetColor(const Color& color)
{
    State().color = ToColor32(color);
}

void Gui::Label(const Rect& area, std::string_view text)
{
    Label(area, text, State().fontSize);
}

void Gui::Label(const Rect& area, std::string_view text, float fontSize)
{
    // Draw divides by the scale that comes from the font size, so 0 must not get into the list.
    if (!text.empty() && fontSize > 0)
        State().labels.push_back({area, std::string(text), fontSize, State().color});
}

// Draws and asks in one: it has to be called in each frame, and is true in the one where the left
// button goes down inside.
bool Gui::Button(const Rect& area, std::string_view text)
{
    // A pixel less on each side leaves a gap of two between buttons that touch.
    State().boxes.push_back({area.x + 1, area.y + 1, area.width - 2, area.height - 2});
    // Centres one line: a height of 33 with font size 13 gives 10 above and below. Text higher
    // than the button starts at its upper edge.
    const float margin = std::max((area.height - State().fontSize) / 2, 0.0f);
    Label({area.x + margin, area.y + margin, area.width - 2 * margin, area.height - margin}, text);
    const Vector2 pointer = Input::MousePosition();
    // The mouse counts from below: in a screen 600 high, 590 is 10 from the top.
    return Input::WentDown(MouseButton::Left) &&
           area.Contains({pointer.x, static_cast<float>(Screen::Height()) - pointer.y});
}

void Gui::Clear()
{
    State().boxes.clear();
    State().labels.clear();
    // Taken from a fresh state, so that the defaults are written in one place only.
    State().fontSize = GuiState().fontSize;
    State().color = GuiState().color;
}

void Gui::Draw(const DrawTarget& target)
{
    GuiState& state = State();
    if (state.labels.empty() && state.boxes.empty())
        return;

    std::vector<Vector3> vertices;
    std::vector<Color32> colors;
    std::vector<std::uint32_t> indices;
    // Boxes come first because later triangles cover earlier ones; no depth is written that could
    // sort them.
    for (const Rect& box : state.boxes) {
        // Indices count through the whole mesh, so each rectangle starts from the corners already
        // there. Corners 0, 1, 2 and 0, 2, 3 make its two triangles.
        auto first = static_cast<std::uint32_t>(vertices.size());
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        const float right = box.x + box.width, bottom = box.y + box.height;
        vertices.insert(vertices.end(), {{box.x, box.y, 0}, {right, box.y, 0}, {right, bottom, 0}, {box.x, bottom, 0}});
        colors.insert(colors.end(), 4, Color32{48, 48, 48, 220});
    }
    for (GuiLabel& label : state.labels) {
        // The layout that stb_easy_font_print writes: three floats, then four bytes of colour.
        struct LetterVertex
        {
            float x, y, z;
            Color32 color;
        };
        // Font size 24 gives 2, so an area 100 pixels wide has room for 50 of the letters' units.
        float scale = label.fontSize / letterHeight;
        std::string lines = BreakLines(label.text, label.area.width / scale);
        std::vector<LetterVertex> letters(lines.size() * 4 * 24);   // no letter has more strokes
        int strokes = stb_easy_font_print(0, 0, lines.data(), &label.color.r, letters.data(),
                                          static_cast<int>(letters.size() * sizeof(LetterVertex)));
        for (int stroke = 0; stroke < strokes; ++stroke) {
            const LetterVertex* corners = &letters[static_cast<std::size_t>(stroke) * 4];
            // Corner 0 is at the top. A stroke that starts at the lower edge or beyond is left out
            // whole.
            if (corners[0].y * scale >= label.area.height)
                continue;
            auto first = static_cast<std::uint32_t>(vertices.size());
            indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
            for (int corner = 0; corner < 4; ++corner) {
                // Strokes are upright rectangles, so that this cuts them off.
                const float y = std::min(corners[corner].y * scale, label.area.height);
                vertices.push_back({label.area.x + corners[corner].x * scale, label.area.y + y, 0});
                colors.push_back(label.color);
            }
        }
    }

    // Made at the first drawing that has something to show, then kept and refilled.
    if (!state.mesh) {
        state.mesh = Make<Mesh>();
        state.material = Make<Material>(Shader::Find("Colored"));
        state.material->SetFloat("_SrcBlend", static_cast<float>(BlendFactor::SourceAlpha));
        state.material->SetFloat("_DstBlend", static_cast<float>(BlendFactor::OneMinusSourceAlpha));
        state.material->SetFloat("_ZWrite", 0);
        state.material->SetFloat("_Cull", 0);
    }
    state.mesh->SetVertices(vertices);
    state.mesh->SetColors(colors);
    state.mesh->SetTriangles(indices);
    // The height comes before the 0, so y runs downwards and 0 is the upper edge.
    Matrix pixels =
        Matrix::Orthographic(0, static_cast<float>(target.width), static_cast<float>(target.height), 0, -1, 1);
    CameraPass::DrawOverlay(*state.mesh, *state.material, pixels, target, target.Area());
}

}   // namespace engine
