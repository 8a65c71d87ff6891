#pragma once

#include "richtext/html/chunks.h"
#include "richtext/html/tokens.h"

namespace richtext {

/// The tokens of a text, which its nested blocks read on from.
struct TokenStream
{
    std::span<const Pooled<HtmlChunk>> rest;
    int openBlocks = 0;
    bool hasWarnedOfDepth = false;
};

/// What a text or a block starts with.
struct HtStyle
{
    std::string id;
    HtFontRef font;   // null: the default font
    HtColor color;    // all zero: the default colour
    TextAlign align = TextAlign::Left;
    VertAlign valign = VertAlign::Bottom;
};

/// The lines of one block.
class DeviceChunkCollection final : public PoolableObject
{
public:
    /// Lays out tokens until they end or a block is closed. layout.cpp tells the tags.
    void Parse(TokenStream& tokens, int viewportWidth, const HtStyle& style);
    void Clear();

    std::vector<Pooled<DeviceChunkLine>> Lines;

private:
    friend class HtLayout;

    void OnRelease() override { Clear(); }

    std::vector<HtFontRef> m_fontStack;
    std::vector<HtColor> m_colorStack;
    std::int64_t m_linkID = 0;
};

/// Lays out a text in a subset of HTML and draws it on the engine's device.
///
///     Pooled<HtCompiler> compiler = HtEngine::GetCompiler();
///     compiler->Compile(u"Hello <b>world</b>", 300);
///     compiler->Draw(0, userData);
class HtCompiler final : public PoolableObject
{
public:
    void Compile(std::u16string_view source, int width);
    void Compile(TokenStream& tokens, int width, const HtStyle& style);
    void Draw(float deltaTime, const std::any& userData = {});
    void Offset(int dx, int dy);

    int CompiledWidth() const { return m_compiledWidth; }
    int CompiledHeight() const { return Height(); }
    /// Of the widest line; the compiled width when that is 0.
    int Width() const;
    int Height() const;
    std::span<const Pooled<DeviceChunkLine>> Lines() const { return m_collection->Lines; }

private:
    void OnAcquire() override { m_collection = Pool<DeviceChunkCollection>::Shared().Acquire(); }
    void OnRelease() override { m_collection = nullptr; }

    Reader m_reader;
    Pooled<DeviceChunkCollection> m_collection;
    int m_compiledWidth = 0;
};

/// A block within a line. Its own chunks get their places in the whole when it is first drawn.
class DeviceChunkDrawCompiled final : public DeviceChunk
{
public:
    Pooled<HtCompiler> compiled;

    void Draw(float deltaTime, const std::any& userData) override;
    void MeasureSize() override { SetSize({compiled->CompiledWidth(), compiled->CompiledHeight()}); }

private:
    void OnAcquire() override;
    void OnRelease() override { compiled = nullptr; }

    bool offsetApplied = false;
};

}   // namespace richtext
