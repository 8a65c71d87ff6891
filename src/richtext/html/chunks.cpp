/*
 * Lays out chunks along a line and paints the text ones. AddChunk appends from left to right and
 * sums up Width and Height; the alignments read these, so they come after the last chunk, and
 * HorzAlign also needs MaxWidth set again after OnAcquire has zeroed it. MergeSameTextChunks joins
 * neighbours of one link. Sums of widths saturate instead of overflowing.
 */
#include "richtext/html/chunks.h"

#include "engine/text/utf16.h"

namespace richtext {

void DeviceChunk::SetSize(HtSize size)
{
    Rect.Width = std::max(size.Width, 0);
    Rect.Height = std::max(size.Height, 0);
}

bool DeviceChunkDrawText::TryMerge(const DeviceChunkDrawText& later)
{
    const bool isSameLink = Link && later.Link && (Link == later.Link || Link->linkText == later.Link->linkText);
    // The merged chunk keeps this one's DecoStop, so a later chunk that stops its decoration is
    // refused if this one doesn't.
    if (!isSameLink || Font != later.Font || Deco != later.Deco || Color != later.Color ||
        (later.DecoStop && !DecoStop) || GetEffect() != later.GetEffect())
        return false;
    if (later.PrevIsWord)
        Text += ' ';
    Text += later.Text;
    // The space between words becomes part of the chunk: widths 40 and 50 with a space of 5 make
    // 95.
    Rect.Width = SaturatedSum(Rect.Width, later.PrevIsWord ? WhiteSize() : 0, later.Rect.Width);
    return true;
}

void DeviceChunkDrawText::Draw(float, const std::any& userData)
{
    HtText text{Span, Id, Rect, Color, Text, false, GetEffect(), Link.get()};
    // Held until the method ends, as the text may refer to the builder's buffer while Font draws.
    Pooled<PStringBuilder> underlined;
    if (Deco & DrawTextDeco::Underline) {
        underlined = Pool<PStringBuilder>::Shared().Acquire();
        text.text = underlined->append(u"[u]").append(Text).append(u"[/u]");
    }
    if (Deco & DrawTextDeco::Strike) {
        // At Y 10 and height 20 the line lies at 30 - 10 = 20, and the text is drawn over it.
        const HtRect line{Rect.X, Rect.Bottom() - Rect.Height / 2, DecoStop ? Rect.Width : TotalWidth(), 1};
        HtEngine::Device().FillRect(line, Color, userData);
    }
    Font->Draw(text, userData);
}

std::string DeviceChunkDrawText::ToString() const
{
    return Text.empty() ? "(null)" : engine::ToUtf8(Text);
}

void DeviceChunkDrawTextEffect::Draw(float deltaTime, const std::any& userData)
{
    static constexpr HtPoint outline[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}}, shadow[] = {{1, 1}};
    using Directions = std::span<const HtPoint>;
    if (Text != u" ") {
        // The 64 bits keep offset times amount from overflowing. The copies are drawn first, so
        // the text lies over them.
        const std::int64_t amount = EffectAmount;
        for (const auto [x, y] : Effect == DrawTextEffect::Outline ? Directions(outline) : Directions(shadow))
            Font->Draw({Span, {}, Rect.Offset(x * amount, y * amount), EffectColor, Text, true, *this}, userData);
    }
    DeviceChunkDrawText::Draw(deltaTime, userData);
}

void DeviceChunkLine::OnAcquire()
{
    IsFull = false;
    Y = MaxWidth = Width = Height = 0;
}

int DeviceChunkLine::PrevChunkWidth() const
{
    return Chunks.empty() ? 0 : SaturatedSum(Chunks.back()->Rect.Right(), Chunks.back()->WhiteSize());
}

void DeviceChunkLine::AddChunk(Pooled<DeviceChunk> chunk, bool prevIsWord)
{
    chunk->Rect.X = PrevChunkWidth();
    chunk->Rect.Y = Y;
    chunk->ExtraSpace = 0;
    if (prevIsWord && !Chunks.empty()) {
        // Only a following word gives a chunk its space, so the last chunk adds none to Width.
        Chunks.back()->ExtraSpace = Chunks.back()->WhiteSize();
        Width = SaturatedSum(Width, Chunks.back()->ExtraSpace);
    }
    Width = SaturatedSum(Width, chunk->Rect.Width);
    Height = std::max(Height, chunk->Rect.Height);
    Chunks.push_back(std::move(chunk));
}

void DeviceChunkLine::HorzAlign(TextAlign align)
{
    const std::int64_t spare = std::int64_t(MaxWidth) - Width;
    // Justify needs a full line, at least two chunks and room to spare; otherwise the line is set
    // left. A spare 20 over three chunks gives gaps of 10.
    if (align == TextAlign::Justify && IsFull && Chunks.size() > 1 && spare > 0) {
        const float gap = static_cast<float>(spare) / static_cast<float>(Chunks.size() - 1);
        float position = 0;
        for (const auto& chunk : Chunks) {
            // Fractions are cut only here: positions 23.33 and 46.67 become 23 and 46, and the
            // error doesn't add up.
            chunk->Rect.X = Saturate(static_cast<std::int64_t>(position));
            position += static_cast<float>(chunk->TotalWidth()) + gap;
        }
        return;
    }
    std::int64_t x = align == TextAlign::Right ? spare : align == TextAlign::Center ? spare / 2 : 0;
    for (const auto& chunk : Chunks) {
        chunk->Rect.X = Saturate(x);
        x += chunk->TotalWidth();
    }
}

void DeviceChunkLine::VertAlign(richtext::VertAlign align)
{
    for (const auto& chunk : Chunks) {
        const int own = chunk->Rect.Height;
        // With Height 20 and an own height of 11, Middle adds 10 - 5 = 5 to Y, and the last case
        // adds 9.
        chunk->Rect.Y = SaturatedSum(Y, align == richtext::VertAlign::Top      ? 0
                                        : align == richtext::VertAlign::Middle ? Height / 2 - own / 2
                                                                               : Height - own);
    }
}

void DeviceChunkLine::MergeSameTextChunks()
{
    DeviceChunkDrawText* kept = nullptr;
    for (Pooled<DeviceChunk>& chunk : Chunks) {
        DeviceChunkDrawText* text = chunk->Link ? chunk->AsText() : nullptr;
        // `kept` stays after a merge, so a run of three can become one; a chunk without a link or
        // text ends the run.
        if (kept && text && kept->TryMerge(*text))
            chunk = nullptr;
        else
            kept = text;
    }
    std::erase(Chunks, nullptr);
}

}   // namespace richtext
