#pragma once

#include "richtext/html/pools.h"

// What a text is compiled into: lines of chunks, each a rectangle with something to draw.
namespace richtext {

class DeviceChunkDrawText;
class HtCompiler;

class DeviceChunk : public PoolableObject
{
public:
    HtRect Rect;
    HtFontRef Font;                   // the one in force where it was made
    int ExtraSpace = 0;               // the gap behind it: 0, or its font's
    std::shared_ptr<HtmlLink> Link;   // null outside of links

    int TotalWidth() const { return SaturatedSum(Rect.Width, ExtraSpace); }
    int TotalHeight() const { return Rect.Height; }
    bool Contains(int x, int y) const
    {
        return x >= Rect.X && x < SaturatedSum(Rect.X, TotalWidth()) && y >= Rect.Y && y < Rect.Bottom();
    }
    /// Its font's gap between words; never below 0.
    int WhiteSize() const { return std::max(Font->WhiteSize(), 0); }
    /// Sizes below 0 count as 0.
    void SetSize(HtSize size);

    virtual void Draw(float deltaTime, const std::any& userData) = 0;
    virtual void MeasureSize() = 0;
    virtual DeviceChunkDrawText* AsText() { return nullptr; }
    virtual std::string ToString() const { return Rect.ToString(); }

protected:
    void OnRelease() override { Link = nullptr; }
};

class DeviceChunkDrawText : public DeviceChunk
{
public:
    int Deco = DrawTextDeco::None;
    bool DecoStop = false;   // its decoration differs from that of the text before it
    HtColor Color;
    std::u16string Text;
    std::shared_ptr<const HtSpan> Span;
    std::string Id;
    bool PrevIsWord = false;   // only white space lies between it and the word before it

    virtual HtEffect GetEffect() const { return {}; }
    /// Takes in the chunk behind it when both are of one link target and look alike.
    bool TryMerge(const DeviceChunkDrawText& later);

    void Draw(float deltaTime, const std::any& userData) override;
    void MeasureSize() override { SetSize(Font->Measure(Text)); }
    DeviceChunkDrawText* AsText() override { return this; }
    std::string ToString() const override;
};

class DeviceChunkDrawTextEffect final : public DeviceChunkDrawText, public HtEffect
{
public:
    HtEffect GetEffect() const override { return *this; }
    void Draw(float deltaTime, const std::any& userData) override;
};

class DeviceChunkDrawImage final : public DeviceChunk
{
public:
    std::shared_ptr<HtImage> Image;
    HtColor Color = HtColor::white;
    std::string Id;

    void Draw(float, const std::any& userData) override { Image->Draw(Id, Rect, Color, Link.get(), userData); }
    void MeasureSize() override { SetSize({Image->Width(), Image->Height()}); }
};

class DeviceChunkDrawGameObject final : public DeviceChunk
{
public:
    std::shared_ptr<HtGameObject> gameobject;
    std::string Id;

    void Draw(float, const std::any& userData) override { gameobject->Draw(Id, Rect, userData); }
    /// Its size comes from its tag.
    void MeasureSize() override {}
};

class DeviceChunkLine final : public PoolableObject
{
public:
    bool IsFull = false;   // closed because a picture, an object or a block didn't fit
    int Y = 0;
    int MaxWidth = 0;
    int Width = 0;   // of its chunks and their gaps
    int Height = 0;
    std::vector<Pooled<DeviceChunk>> Chunks;

    /// Where the next chunk would begin. That is always a gap behind the last one, though aligning keeps a gap only
    /// between two words.
    int PrevChunkWidth() const;
    int AvailWidth() const { return Saturate(std::int64_t(MaxWidth) - PrevChunkWidth()); }
    bool HasRoomFor(const DeviceChunk& chunk) const
    {
        return std::int64_t(PrevChunkWidth()) + chunk.Rect.Width <= MaxWidth;
    }
    void AddChunk(Pooled<DeviceChunk> chunk, bool prevIsWord);

    void HorzAlign(TextAlign align);
    void VertAlign(richtext::VertAlign align);
    /// Makes one chunk of each run of a link in one style.
    void MergeSameTextChunks();
    std::string ToString() const { return HtFormat("Chunks:{0}", Chunks.size()); }

private:
    void OnAcquire() override;
    void OnRelease() override { Chunks.clear(); }
};

}   // namespace richtext
