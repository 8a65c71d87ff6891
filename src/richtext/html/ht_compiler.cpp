/*
 * Carries a source text through reading, laying out, merging and drawing. The text becomes tokens,
 * the collection turns these into lines of chunks, and runs of one link are then merged. Nested
 * blocks go through the same Compile on their parent's token stream, so one pass over the tokens
 * serves the whole text. Until Compile has run there are no lines to draw or measure.
 */
#include "richtext/html/ht_compiler.h"

namespace richtext {

Pooled<HtCompiler> HtEngine::GetCompiler()
{
    return Pool<HtCompiler>::Shared().Acquire();
}

void DeviceChunkCollection::Clear()
{
    Lines.clear();
    m_fontStack.clear();
    m_colorStack.clear();
    m_linkID = 0;
}

void HtCompiler::Compile(std::u16string_view source, int width)
{
    m_reader.SetSource(source);
    const auto tokens = Pool<HtmlChunkCollection>::Shared().Acquire();
    tokens->Read(m_reader);
    TokenStream stream{*tokens};
    Compile(stream, width, {});
}

void HtCompiler::Compile(TokenStream& tokens, int width, const HtStyle& style)
{
    m_compiledWidth = width;
    m_collection->Parse(tokens, width, style);
    for (const auto& line : Lines())
        line->MergeSameTextChunks();
}

void HtCompiler::Draw(float deltaTime, const std::any& userData)
{
    for (const auto& line : Lines()) {
        for (const auto& chunk : line->Chunks)
            chunk->Draw(deltaTime, userData);
    }
}

void HtCompiler::Offset(int dx, int dy)
{
    for (const auto& line : Lines()) {
        for (const auto& chunk : line->Chunks)
            chunk->Rect = chunk->Rect.Offset(dx, dy);
    }
}

int HtCompiler::Width() const
{
    int width = 0;
    for (const auto& line : Lines())
        width = std::max(width, line->Width);
    return width > 0 ? width : m_compiledWidth;
}

int HtCompiler::Height() const
{
    return Lines().empty() ? 0 : SaturatedSum(Lines().back()->Y, Lines().back()->Height);
}

void DeviceChunkDrawCompiled::OnAcquire()
{
    compiled = HtEngine::GetCompiler();
    offsetApplied = false;
}

void DeviceChunkDrawCompiled::Draw(float deltaTime, const std::any& userData)
{
    // A block is laid out as if it lay at (0, 0), so its chunks are moved once: with Rect at (40,
    // 10), one at (5, 0) goes to (45, 10). The flag keeps a second draw from moving them again.
    if (!std::exchange(offsetApplied, true))
        compiled->Offset(Rect.X, Rect.Y);
    compiled->Draw(deltaTime, userData);
}

}   // namespace richtext
