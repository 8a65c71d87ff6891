/*
 * Lays out a block in one go: HtLayout::Run takes tokens off the shared stream, words go through
 * PlaceWord, tags through Open and Close. Pictures, objects and blocks end in Place, and chunks
 * are added to the last line of the collection only. A spin starts a second HtLayout on the same
 * stream through HtCompiler::Compile; that one stops at its closing tag, and the outer one reads
 * on from there. Starting a line aligns the one before it, so the order of a new line and a change
 * of alignment matters. Run aligns the last line.
 */
#include "engine/files/text_pieces.h"
#include "engine/text/utf16.h"
#include "richtext/html/ht_compiler.h"

#include <optional>

// One pass over the tokens of a block: tags change the state, words and things are put on lines.
//
//     <b> <i> <u> <s> <strike> <code>
//     <font face= size= color= spacing-x= spacing-y=>
//     <effect name=outline|shadow amount= color=>
//     <a href= id=>
//     <p id= align= valign=>   <br>   <span id= align= valign= ...>
//     <img src= width= height= fps= snap= id=>      its width and height count with snap=false only
//     <gameobj id= width= height= command= boxcollider= componentname= param=>
//     <spin id= width= align= valign=>      a block with lines of its own
//
// White space beside a tag is dropped: write &nbsp; there. A line is aligned when it is finished, by the alignment in
// force then; closing tags don't restore an alignment. A word that doesn't fit is broken where the line ends, which is
// what text without blanks needs.
namespace richtext {

class HtLayout
{
public:
    // `style` is copied, so what tags change inside a block doesn't leak into the block around it.
    // A nested block gets font, colour, id and alignment this way; decoration, effect, link and
    // span start afresh in it.
    HtLayout(DeviceChunkCollection& out, TokenStream& tokens, int viewportWidth, const HtStyle& style)
        : m_out(out), m_tokens(tokens), m_viewportWidth(viewportWidth),
          m_defaultFont(HtEngine::Device().LoadFont({HtEngine::DefaultFontFace, HtEngine::DefaultFontSize})),
          m_style(style)
    {
        if (!m_style.font)
            m_style.font = m_defaultFont;
        if (m_style.color == HtColor())
            m_style.color = HtEngine::DefaultColor;
    }

    void Run();

private:
    // Each open block is a level of recursion through Compile, Parse and Run, and the text decides
    // how many there are; the limit protects the stack.
    static constexpr int MostOpenBlocks = 32;

    void Open(const HtmlChunkTag& tag);
    void Close(HtTag tag);
    template <class F>
    void PushFont(F change);
    void OpenFont(const HtAttributes& attributes);
    void OpenEffect(const HtAttributes& attributes);
    void ReadAlignment(const HtAttributes& attributes);

    void PlaceWord(std::u16string_view word);
    void BreakWord(std::u16string_view word);
    /// How many units of the text fit behind `x`.
    std::size_t FittingLength(std::u16string_view text, std::int64_t x) const;
    Pooled<DeviceChunkDrawText> MakeText(std::u16string_view text) const;
    void PlaceImage(const HtAttributes& attributes);
    void PlaceGameObject(const HtAttributes& attributes);
    void PlaceBlock(const HtAttributes& attributes);
    void Place(Pooled<DeviceChunk> chunk, std::string_view tooBig);

    /// Starts the first one when there is none.
    DeviceChunkLine& Line() { return m_out.Lines.empty() ? NewLine() : *m_out.Lines.back(); }
    DeviceChunkLine& NewLine();
    void AlignLine();

    DeviceChunkCollection& m_out;
    TokenStream& m_tokens;
    const int m_viewportWidth;
    const HtFontRef m_defaultFont;

    HtStyle m_style;
    int m_deco = DrawTextDeco::None;
    HtEffect m_effect{DrawTextEffect::None, HtEngine::DefaultColor, 1};
    std::shared_ptr<HtmlLink> m_link;
    std::shared_ptr<const HtSpan> m_span;
    bool m_prevIsWord = false;
    std::optional<int> m_prevDeco;   // of the previous text chunk
};

namespace {

// Closing tags without an opening one find the stack empty and get the fallback.
template <class T>
T PopOr(std::vector<T>& stack, const T& otherwise)
{
    if (stack.empty())
        return otherwise;
    T top = std::move(stack.back());
    stack.pop_back();
    return top;
}

/// `names` are those of the enumeration's values, in order.
template <class E>
void ReadChoice(const HtAttributes& attributes, std::string_view attribute,
                std::initializer_list<std::string_view> names, E otherwise, E& value)
{
    const std::string* given = attributes.Find(attribute);
    if (!given)
        return;
    const auto found = std::ranges::find_if(names, [&](auto name) { return engine::EqualsIgnoringCase(name, *given); });
    // A missing attribute has returned above and leaves the value alone; an unknown word sets the
    // fallback. "right" is at index 1, hence TextAlign::Right, so the names must follow the
    // enumeration's order.
    value = found == names.end() ? otherwise : static_cast<E>(found - names.begin());
    if (found == names.end())
        HtEngine::Log(HtLogLevel::Warning, "Invalid attribute {0}: '{1}'", attribute, *given);
}

}   // namespace

void DeviceChunkCollection::Parse(TokenStream& tokens, int viewportWidth, const HtStyle& style)
{
    Clear();
    HtLayout(*this, tokens, viewportWidth, style).Run();
}

void HtLayout::Run()
{
    while (!m_tokens.rest.empty()) {
        const HtmlChunk& token = *m_tokens.rest.front();
        // Taken off before it is handled, because a spin's layout goes on from `rest` and must not
        // meet its own opening tag again.
        m_tokens.rest = m_tokens.rest.subspan(1);
        const HtmlChunkTag* tag = token.AsTag();
        if (!tag) {
            PlaceWord(static_cast<const HtmlChunkWord&>(token).Text);
        } else if (tag->Kind == HtTag::Break) {
            NewLine().Height = std::max(m_style.font->LineSpacing(), 0);
        } else if (!tag->IsSingle || tag->Kind == HtTag::Span || tag->Kind == HtTag::Paragraph ||
                   tag->Kind == HtTag::Image || tag->Kind == HtTag::GameObject) {
            // Leaves the rest of the stream to the layout around it. Tags marked IsSingle get here
            // only if they mean something alone: a single "b" would push a font that nothing pops.
            if (tag->IsClosing && tag->Kind == HtTag::Spin)
                break;
            tag->IsClosing ? Close(tag->Kind) : Open(*tag);
        }
        // Set after the token is handled, so that placing a word sees what came before it. A tag
        // between two words makes it false, and they no longer count as neighbours.
        m_prevIsWord = !tag;
    }
    AlignLine();
}

void HtLayout::Open(const HtmlChunkTag& tag)
{
    const HtAttributes& attributes = tag.Attrs;
    switch (tag.Kind) {
    case HtTag::Bold:
        return PushFont([](HtFontStyle& font) { font.Bold = true; });
    case HtTag::Italic:
        return PushFont([](HtFontStyle& font) { font.Italic = true; });
    case HtTag::Code:
        return PushFont([](HtFontStyle& font) { font.Face = "default"; });
    case HtTag::Font:
        return OpenFont(attributes);
    case HtTag::Underline:
        m_deco |= DrawTextDeco::Underline;
        return;
    case HtTag::Strike:
        m_deco |= DrawTextDeco::Strike;
        return;
    case HtTag::Effect:
        return OpenEffect(attributes);
    case HtTag::Link:
        m_style.id = attributes.Text("id");
        m_link = std::make_shared<HtmlLink>(HtmlLink{std::string(attributes.Text("href")), m_out.m_linkID++, {}});
        return;
    case HtTag::Span:
        m_span = std::make_shared<HtSpan>(m_span, attributes);
        m_style.id = attributes.Text("id");
        return ReadAlignment(attributes);
    case HtTag::Paragraph:
        m_style.id = attributes.Text("id");
        // Comes before ReadAlignment, so that the line this closes is still aligned by the old
        // setting and the new one applies from here.
        NewLine();
        return ReadAlignment(attributes);
    case HtTag::Image:
        return PlaceImage(attributes);
    case HtTag::GameObject:
        return PlaceGameObject(attributes);
    case HtTag::Spin:
        m_style.id = attributes.Text("id");
        ReadAlignment(attributes);
        return PlaceBlock(attributes);
    case HtTag::Break:
    case HtTag::Unsupported:
        return;
    }
}

void HtLayout::Close(HtTag tag)
{
    switch (tag) {
    case HtTag::Font:
        // A font tag pushed a colour and a font, so both are popped; the other tags here share the
        // font stack only. The top goes whatever the tag: "<b><i></b>" takes off the italic and
        // leaves bold.
        m_style.color = PopOr(m_out.m_colorStack, HtEngine::DefaultColor);
        [[fallthrough]];
    case HtTag::Bold:
    case HtTag::Italic:
    case HtTag::Code:
        m_style.font = PopOr(m_out.m_fontStack, m_defaultFont);
        return;
    case HtTag::Underline:
        m_deco &= ~DrawTextDeco::Underline;
        return;
    case HtTag::Strike:
        m_deco &= ~DrawTextDeco::Strike;
        return;
    case HtTag::Effect:
        // Effects don't stack: closing one ends it even where another effect tag around it is
        // still open.
        m_effect.Effect = DrawTextEffect::None;
        return;
    case HtTag::Link:
        m_link = nullptr;
        return m_style.id.clear();
    case HtTag::Span:
        if (m_span) {
            // Parent() refers into the span that this assignment may destroy, so the pointer is
            // copied first.
            m_span = std::shared_ptr(m_span->Parent());
            m_style.id.clear();
        }
        return;
    case HtTag::Paragraph:
        return m_style.id.clear();
    default:
        return;
    }
}

template <class F>
void HtLayout::PushFont(F change)
{
    // Fonts are shared, so the change is made to a copy of the style. LoadFont runs before the
    // exchange, after which the old font goes on the stack for Close to bring back.
    HtFontStyle style = *m_style.font;
    change(style);
    m_out.m_fontStack.push_back(std::exchange(m_style.font, HtEngine::Device().LoadFont(style)));
}

void HtLayout::OpenFont(const HtAttributes& attributes)
{
    PushFont([&](HtFontStyle& font) {
        if (const std::string* face = attributes.Find("face"))
            font.Face = *face;
        font.Size = attributes.Number("size", font.Size);
        font.SpacingX = attributes.Number("spacing-x", 0);
        font.SpacingY = attributes.Number("spacing-y", 0);
    });
    m_out.m_colorStack.push_back(m_style.color);
    // The present colour is also the fallback, so a missing or unreadable one changes nothing. It
    // is pushed regardless, since Close pops one for each font tag.
    m_style.color = HtColor::Parse(attributes.Text("color"), m_style.color);
}

void HtLayout::OpenEffect(const HtAttributes& attributes)
{
    const std::string_view name = attributes.Text("name", "outline");
    if (name == "shadow")
        m_effect = {DrawTextEffect::Shadow, HtColor::RGBA(0, 0, 0, 80), 1};
    else if (name == "outline")
        m_effect = {DrawTextEffect::Outline, HtColor::RGBA(255, 255, 255, 80), 1};
    // The name has set amount and colour already, so these come second and override it. An amount
    // that isn't a number becomes 0 and is logged; an unreadable colour becomes Parse's default,
    // red.
    if (const std::string* amount = attributes.Find("amount")) {
        m_effect.EffectAmount = attributes.Number("amount", 0);
        if (!attributes.IsNumber("amount"))
            HtEngine::Log(HtLogLevel::Error, "Invalid numeric value: {0}", *amount);
    }
    if (const std::string* color = attributes.Find("color"))
        m_effect.EffectColor = HtColor::Parse(*color);
}

void HtLayout::ReadAlignment(const HtAttributes& attributes)
{
    ReadChoice(attributes, "align", {"LEFT", "RIGHT", "CENTER", "JUSTIFY"}, TextAlign::Left, m_style.align);
    ReadChoice(attributes, "valign", {"TOP", "MIDDLE", "BOTTOM"}, VertAlign::Bottom, m_style.valign);
}

Pooled<DeviceChunkDrawText> HtLayout::MakeText(std::u16string_view text) const
{
    Pooled<DeviceChunkDrawText> chunk;
    if (m_effect.Effect == DrawTextEffect::None) {
        chunk = Pool<DeviceChunkDrawText>::Shared().Acquire();
    } else {
        auto withEffect = Pool<DeviceChunkDrawTextEffect>::Shared().Acquire();
        static_cast<HtEffect&>(*withEffect) = m_effect;
        chunk = std::move(withEffect);
    }
    chunk->Font = m_style.font;
    chunk->Link = m_link;
    chunk->Deco = m_deco;
    chunk->DecoStop = false;
    chunk->Color = m_style.color;
    chunk->Text = text;
    chunk->Span = m_span;
    chunk->Id = m_style.id;
    chunk->PrevIsWord = m_prevIsWord;
    chunk->MeasureSize();
    return chunk;
}

void HtLayout::PlaceWord(std::u16string_view word)
{
    DeviceChunkLine& line = Line();
    Pooled<DeviceChunkDrawText> chunk = MakeText(word);
    if (!line.HasRoomFor(*chunk)) {
        chunk = nullptr;
        return BreakWord(word);
    }
    // True for the "b" in "a <u>b</u>": the last decoration was None, this one is Underline.
    chunk->DecoStop = m_prevDeco && *m_prevDeco != m_deco;
    m_prevDeco = m_deco;
    line.AddChunk(std::move(chunk), m_prevIsWord);
}

std::size_t HtLayout::FittingLength(std::u16string_view text, std::int64_t x) const
{
    std::size_t length = 0;
    // Adds up single characters in 64 bits. With a viewport of 100, x = 84 and characters 8 wide,
    // the sums are 92, 100 and 108, so two fit. The break skips `length = next`, so the one that
    // went over isn't counted.
    for (std::size_t next = 0; next < text.size(); length = next) {
        engine::NextCharacter(text, next);
        x += std::max(m_style.font->Measure(text.substr(length, next - length)).Width, 0);
        if (x > m_viewportWidth)
            break;
    }
    return length;
}

// Fills the current line, then as many new ones as it takes. Twenty characters 8 wide, starting at
// 84 in a viewport of 100, become 2 on this line, 12 on the next (96 wide) and 6 on the last.
void HtLayout::BreakWord(std::u16string_view word)
{
    m_prevDeco.reset();
    if (const std::size_t head = FittingLength(word, Line().PrevChunkWidth())) {
        Line().AddChunk(MakeText(word.substr(0, head)), m_prevIsWord);
        word.remove_prefix(head);
    }
    while (!word.empty()) {
        std::size_t length = FittingLength(word, 0);
        // A character wider than the whole viewport is placed anyway; otherwise the loop would
        // never get on.
        if (length == 0)
            engine::NextCharacter(word, length);
        NewLine().AddChunk(MakeText(word.substr(0, length)), m_prevIsWord);
        word.remove_prefix(length);
        m_prevDeco = m_deco;
    }
}

void HtLayout::PlaceImage(const HtAttributes& attributes)
{
    const int width = attributes.Number("width", -1), height = attributes.Number("height", -1);
    const bool snap = attributes.Flag("snap", true);
    auto chunk = Pool<DeviceChunkDrawImage>::Shared().Acquire();
    chunk->Image =
        HtEngine::Device().LoadImageEx(attributes.Text("src"), attributes.Number("fps", -1), snap, width, height);
    chunk->Id = attributes.Text("id");
    chunk->Link = m_link;
    chunk->MeasureSize();
    // The two sides count separately: a 32 x 32 picture with width=50 and no height becomes 50 x
    // 32.
    if (!snap)
        chunk->SetSize({width < 0 ? chunk->Rect.Width : width, height < 0 ? chunk->Rect.Height : height});
    Place(std::move(chunk), "Could not fit image into line. Image is too big: {0}");
}

void HtLayout::PlaceGameObject(const HtAttributes& attributes)
{
    auto chunk = Pool<DeviceChunkDrawGameObject>::Shared().Acquire();
    chunk->gameobject =
        HtEngine::Device().MakeGameObject(attributes.Text("command"), attributes.Flag("boxcollider", false),
                                          attributes.Text("componentname"), attributes.Text("param"));
    chunk->Id = attributes.Text("id");
    chunk->Link = m_link;
    chunk->SetSize({attributes.Number("width", 1), attributes.Number("height", 1)});
    Place(std::move(chunk), "Could not fit gameobj into line. gameobj is too big: {0}");
}

void HtLayout::PlaceBlock(const HtAttributes& attributes)
{
    // The count lives in the stream, which nested layouts share, so it covers the whole depth, and
    // the warning comes once per text.
    if (m_tokens.openBlocks >= MostOpenBlocks) {
        if (!std::exchange(m_tokens.hasWarnedOfDepth, true))
            HtEngine::Log(HtLogLevel::Warning, "spin is skipped inside {0} open blocks", MostOpenBlocks);
        return;
    }
    std::int64_t width = attributes.Number("width", 0);
    // Without a width the block takes what is left of the line less one gap: 120 left and a gap of
    // 8 give 112.
    if (width == 0)
        width = m_out.Lines.empty() ? m_viewportWidth
                                    : std::int64_t(Line().AvailWidth()) - std::max(m_style.font->WhiteSize(), 0);
    if (width < 1)
        return HtEngine::Log(HtLogLevel::Warning, "spin width is not given");

    auto chunk = Pool<DeviceChunkDrawCompiled>::Shared().Acquire();
    ++m_tokens.openBlocks;
    chunk->compiled->Compile(m_tokens, std::min(Saturate(width), m_viewportWidth), m_style);
    --m_tokens.openBlocks;
    // The height is known only once the block has been laid out. Its width is the one it was
    // compiled for, not that of its widest line.
    chunk->MeasureSize();
    Place(std::move(chunk), "Could not fit spin into line. Word is too big: {0}");
}

void HtLayout::Place(Pooled<DeviceChunk> chunk, std::string_view tooBig)
{
    chunk->Font = m_style.font;
    chunk->Rect.X = chunk->Rect.Y = 0;
    if (!Line().HasRoomFor(*chunk)) {
        // Set before NewLine, which aligns this line: justifying depends on it.
        Line().IsFull = true;
        // What doesn't fit on an empty line either is dropped with an error; the new line stays.
        if (!NewLine().HasRoomFor(*chunk))
            return HtEngine::Log(HtLogLevel::Error, tooBig, *chunk);
    }
    Line().AddChunk(std::move(chunk), false);
}

DeviceChunkLine& HtLayout::NewLine()
{
    // The old line is finished here, so its height is final and the new one can start at its
    // bottom: Y 20 and height 16 give 36.
    AlignLine();
    auto line = Pool<DeviceChunkLine>::Shared().Acquire();
    line->MaxWidth = m_viewportWidth;
    if (!m_out.Lines.empty())
        line->Y = SaturatedSum(m_out.Lines.back()->Y, m_out.Lines.back()->Height);
    return *m_out.Lines.emplace_back(std::move(line));
}

void HtLayout::AlignLine()
{
    if (m_out.Lines.empty())
        return;
    m_out.Lines.back()->HorzAlign(m_style.align);
    m_out.Lines.back()->VertAlign(m_style.valign);
}

}   // namespace richtext
