/*
 * Draws a text in which links can be clicked and emoji codes appear as pictures. SetVerticesDirty
 * turns the set text into _OutputText and the list of links; OnPopulateMesh generates that output,
 * finds the emoji in it, gives each link its boxes and builds the mesh. OnPointerClick later tests
 * the click against these boxes, so a link can't be hit before the text has been drawn. One emoji
 * table is shared by all instances, and an instance may override it with its own.
 */
#include "richtext/text/inline_text.h"

#include "engine/text/glyph_cache.h"

namespace richtext {

namespace {

// Shared by all instances: TakeTables fills it from the first emojiContent with text and leaves it
// alone from then on.
std::string emojiConfig;

// The table is built at the first call from what emojiConfig holds at that moment; a text that
// arrives later doesn't reach it. TakeTables therefore has to run first.
const EmojiTable& SharedEmojiTable()
{
    static std::optional<EmojiTable> table;
    // Built aside: whoever hears of a damaged line may ask for the table.
    static bool isRead = false;
    if (!std::exchange(isRead, true)) {
        // A call that comes back in while the next line is still reading gets this table.
        table.emplace("", false);
        table = EmojiTable(emojiConfig, false);
    }
    return *table;
}

/// The character behind a shown line.
int EndOfLine(const TextGenerator& generator, std::size_t line)
{
    const std::span<const TextLine> lines = generator.Lines();
    return line + 1 < lines.size() ? lines[line + 1].firstCharacter : generator.VisibleCharacterCount();
}

// The corners of a quad, in the generator's order.
enum QuadCorner
{
    TopLeft,
    TopRight,
    BottomRight,
    BottomLeft
};

/// Makes the quad of an emoji's "[" a square of the same height that shows the cell. `margin` and `offset` are pixels.
void MakeEmojiQuad(std::span<UIVertex> quad, const EmojiInfo& cell, float margin, Vector2 offset)
{
    // In the order of QuadCorner, as shares of width and height.
    constexpr Vector2 parts[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    const Vector2 corner = Vector2{quad[BottomLeft].position.x, quad[BottomLeft].position.y} + offset;
    // The inset trims 1/64 of the cell from each side, which keeps samples at the edge off the
    // neighbouring cells: x 0.5 and size 0.125 give 0.50195 to 0.62305.
    const float side = quad[TopLeft].position.y - quad[BottomLeft].position.y, inset = cell.size / 64;
    // The margin is added on all four sides: a side of 20 with a margin of 2 makes a square of 24.
    const Box2 place{corner - Vector2::One() * margin, corner + Vector2::One() * (side + margin)};
    const Box2 uv{{cell.x + inset, cell.y + inset}, {cell.x + cell.size - inset, cell.y + cell.size - inset}};
    for (std::size_t i = 0; i < 4; ++i) {
        quad[i].position = {place.At(parts[i]).x, place.At(parts[i]).y, 0};
        quad[i].uv2 = uv.At(parts[i]);
    }
}

}   // namespace

void InlineText::Describe(ClassRecord<InlineText>& c)
{
    c.Parent<Text>();
    c.Field("emojiContent", &InlineText::emojiContent);
    c.Field("overrideEmojiContent", &InlineText::overrideEmojiContent);
    c.Field("emojiScale", &InlineText::emojiScale);
    c.Field("emojiOffset", &InlineText::emojiOffset);
    c.Computed(
        "OnHrefClick", [](InlineText& self) { return self.OnHrefClick; },
        [](InlineText& self, std::shared_ptr<EventBase> event) {
            auto withText = std::dynamic_pointer_cast<Event<const std::string&>>(event);
            if (event && !withText)
                throw std::invalid_argument("OnHrefClick: an event with one text expected");
            // A null event is replaced by a new one, so OnPointerClick can invoke it without a
            // check.
            self.OnHrefClick = withText ? withText : MakeEvent<const std::string&>();
        });
    c.Method("ActiveText", &InlineText::ActiveText);
    c.Method("TotalCountOfEmoji", &InlineText::TotalCountOfEmoji);
    c.Method("EmojiKey", &InlineText::EmojiKey);
    c.Method("GetOverrideEmojikey", &InlineText::GetOverrideEmojikey);
    c.Method("RegisterHrefClickEvent", &InlineText::RegisterHrefClickEvent);
    c.Method("OnPointerClick", &InlineText::OnPointerClick);
}

void InlineText::Created()
{
    Text::Created();
    TakeTables();
    ActiveText();
}

void InlineText::TakeTables()
{
    // Later instances with another emojiContent don't change the shared text.
    if (emojiConfig.empty() && emojiContent)
        emojiConfig = emojiContent->text;
    // An override that was still empty is looked at again on the next call; once one with text was
    // read, it stays. OnPopulateMesh relies on m_overrideTable being set whenever
    // m_isOverrideEmpty is false.
    if (m_isOverrideEmpty && overrideEmojiContent) {
        m_isOverrideEmpty = overrideEmojiContent->text.empty();
        m_overrideTable = EmojiTable(overrideEmojiContent->text, true);
    }
}

void InlineText::ActiveText()
{
    Set(&TextSettings::richText, true);
    Set(&TextSettings::alignByGeometry, true);
    SetVerticesDirty();
}

void InlineText::SetVerticesDirty()
{
    Text::SetVerticesDirty();
    if (!Assign(m_parsedText, GetText()))
        return;
    // On copies: whoever hears of a damaged link may set another text.
    const std::string text = m_parsedText;
    std::vector<HrefInfo> links;
    std::string output = ReplaceLinkCodes(text, links);
    // If a listener set another text meanwhile, the nested call has already stored the result for
    // it, and this older one is dropped.
    if (text == m_parsedText) {
        _OutputText = std::move(output);
        _ListHrefInfos = std::move(links);
    }
}

float InlineText::PreferredWidth() const
{
    // Measures the text with its link codes replaced; emoji codes still count with all their
    // characters. The generator works in pixels, hence the division.
    return TextGenerator::PreferredWidth(_OutputText, GenerationSettings({})) / PixelsPerUnit();
}

float InlineText::PreferredHeight() const
{
    return TextGenerator::PreferredHeight(_OutputText, GenerationSettings({GetRectTransform().Size().x, 0})) /
           PixelsPerUnit();
}

int InlineText::TotalCountOfEmoji() const
{
    return static_cast<int>(SharedEmojiTable().EmojiIndex.size());
}

std::string InlineText::EmojiKey(int index) const
{
    // The index is the line in the table, with 1 for the first after the header, not a position
    // from 0. Lines without an entry give "".
    const auto& keys = SharedEmojiTable().EmojiKeys;
    return keys.contains(index) ? keys.at(index) : "";
}

std::string InlineText::GetOverrideEmojikey(std::string_view name) const
{
    if (!m_overrideTable)
        return "[0]";
    // Names are stored without "{" and "}", so they have to be asked for that way.
    const auto found = m_overrideTable->names.find(name);
    if (found == m_overrideTable->names.end())
        throw std::out_of_range("GetOverrideEmojikey: the table has no name \"" + std::string(name) + "\"");
    return found->second;
}

void InlineText::OnPopulateMesh(VertexList& mesh)
{
    // Has to come before SharedEmojiTable, which reads emojiConfig only once.
    TakeTables();
    const EmojiTable& shared = SharedEmojiTable();
    const Vector2 offset = RoundingOffset();
    // True for an offset of about 0.00001 or more. Emoji are then not looked up, and their codes
    // appear as plain characters.
    const bool isMoved = offset.x * offset.x + offset.y * offset.y >= 9.99999944e-11f;
    emojiDic.clear();
    if (Settings().richText && !isMoved)
        (m_isOverrideEmpty ? shared : *m_overrideTable).FindIn(_OutputText, emojiDic);

    const GlyphCache::HoldNotice hold;
    const TextGenerator& generator = Generate(_OutputText);
    // An emoji whose code is partly cut off is dropped: one at 10 with length 4 needs 14 visible
    // characters. AddQuadsWithEmoji reads the vertices of the whole code and depends on this.
    std::erase_if(emojiDic, [&](const auto& emoji) {
        return emoji.first + emoji.second.len > generator.VisibleCharacterCount();
    });
    FindLinkBoxes(generator);
    AddQuadsWithEmoji(generator, mesh);
    const float unitsPerPixel = 1 / PixelsPerUnit();
    // Up to here the mesh is in pixels; the offset is added after scaling, in the text's units.
    for (UIVertex& vertex : mesh.vertices)
        vertex.position = vertex.position * unitsPerPixel + Vector3{offset.x, offset.y, 0};
}

int InlineText::CharactersOfQuad(int character) const
{
    // The binary search works because FindIn adds the emoji in ascending order. A character inside
    // a code, behind its "[", counts as 1.
    const auto emoji = std::ranges::lower_bound(emojiDic, character, {}, &EmojiTable::Found::value_type::first);
    return emoji != emojiDic.end() && emoji->first == character ? emoji->second.len : 1;
}

void InlineText::AddQuadsWithEmoji(const TextGenerator& generator, VertexList& mesh) const
{
    const std::span<const UIVertex> vertices = generator.Vertices();
    auto xOf = [&](int character, QuadCorner corner) { return vertices[character * 4 + corner].position.x; };
    int next = 0;      // character
    float shift = 0;   // to the left, of what follows on this line
    // Copies the quads from `next` up to `end`, moved by the current shift, and leaves `next` at
    // `end`.
    auto addUpTo = [&](int end) {
        const std::size_t first = mesh.vertices.size();
        mesh.AddQuads(vertices.subspan(next * 4, (end - next) * 4));
        for (UIVertex& vertex : std::span(mesh.vertices).subspan(first))
            vertex.position.x -= shift;
        next = end;
    };

    const float pixels = PixelsPerUnit();
    auto emoji = emojiDic.begin();
    for (std::size_t line = 0; line < generator.Lines().size(); ++line) {
        const int begin = generator.Lines()[line].firstCharacter, end = EndOfLine(generator, line);
        // An emoji code that began earlier covers this whole line.
        if (next >= end)
            continue;
        // A code that was wrapped leaves a gap at the start of this line.
        shift = next > begin ? xOf(next, TopLeft) - xOf(begin, TopLeft) : 0;
        for (; emoji != emojiDic.end() && emoji->first < end; ++emoji) {
            const auto& [at, cell] = *emoji;
            // Includes the "[", whose quad is the last one in the mesh and becomes the picture;
            // the rest of the code gets no quads.
            addUpTo(at + 1);
            const std::span<UIVertex> quad = std::span(mesh.vertices).last(4);
            // Where the square ends before any shift. It is read now because MakeEmojiQuad
            // overwrites the quad.
            const float right = xOf(at, TopLeft) + quad[TopRight].position.y - quad[BottomRight].position.y;
            MakeEmojiQuad(quad, cell, emojiScale * pixels, emojiOffset * pixels);
            next = at + cell.len;
            // Closes the gap that the rest of the code leaves on this line. With "[12]" from x 0
            // to 40 and a height of 16, what follows moves 24 to the left and begins at 16. Margin
            // and offset don't count.
            if (const int last = std::min(next, end) - 1; last > at)
                shift += xOf(last, TopRight) - right;
        }
        if (next < end)
            addUpTo(end);
    }
    addUpTo(static_cast<int>(vertices.size() / 4) - 1);   // what is cut off, as empty quads
}

void InlineText::FindLinkBoxes(const TextGenerator& generator)
{
    const float unitsPerPixel = 1 / PixelsPerUnit();
    // Only moves forward, also from one link to the next, since the links are in text order.
    std::size_t line = 0;
    for (HrefInfo& link : _ListHrefInfos) {
        link.boxes.clear();
        // Four vertices make a character. A link that is cut off entirely gets no box.
        const int end = std::min(link.endIndex / 4, generator.VisibleCharacterCount());
        for (int from = link.startIndex / 4; from < end;) {
            // Ends in time: `from` is a visible character, and the last line ends at their count.
            while (EndOfLine(generator, line) <= from)
                ++line;
            // A link over characters 8 to 14 with a line break at 11 gets two boxes, 8 to 11 and
            // 11 to 14, the ends not included.
            const int to = std::min(end, EndOfLine(generator, line));
            Box2 box = Box2::Empty();
            for (const UIVertex& vertex : generator.Vertices().subspan(from * 4, (to - from) * 4))
                box.Grow({vertex.position.x, vertex.position.y});
            link.boxes.push_back(Box2{box.min * unitsPerPixel, box.max * unitsPerPixel}.ToRect());
            from = to;
        }
    }
}

void InlineText::OnPointerClick(PointerEventData& data)
{
    Vector2 point;
    if (!GetRectTransform().ScreenToLocal(data.position, data.pressEventCamera.Get(), point))
        return;
    auto isHit = [&](const Rect& box) {
        // The far edges don't belong to a box, so a point on the border of two adjoining boxes
        // hits only one.
        return point.x >= box.x && point.x < box.x + box.width && point.y >= box.y && point.y < box.y + box.height;
    };
    const auto hit =
        std::ranges::find_if(_ListHrefInfos, [&](auto& link) { return std::ranges::any_of(link.boxes, isHit); });
    if (hit == _ListHrefInfos.end())
        return;
    // Listeners may set another text, or destroy this one.
    const HrefInfo link = *hit;
    const Handle<InlineText> self = this;
    const auto event = OnHrefClick;
    Log::Warning("---click hit----");
    event->Invoke(link.name);
    // Skipped when a listener of the event destroyed this text. The event gets the name alone,
    // this call the five identifiers too.
    if (self)
        _OnHrefClick.Call(link.ID1, link.ID2, link.ID3, link.ID4, link.ID5, link.name);
}

}   // namespace richtext
