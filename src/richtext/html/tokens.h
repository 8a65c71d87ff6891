#pragma once

#include "richtext/html/pools.h"
#include "richtext/html/reader.h"

namespace richtext {

class HtmlChunkTag;

/// A token of an HTML text: a word or a tag.
class HtmlChunk : public PoolableObject
{
public:
    /// Null for a word.
    virtual const HtmlChunkTag* AsTag() const { return nullptr; }
    virtual std::string ToString() const = 0;
};

class HtmlChunkWord final : public HtmlChunk
{
public:
    /// Up to white space or "<"; false when that is nothing.
    bool ReadWord(Reader& reader);
    std::string ToString() const override;

    std::u16string Text;   // with &nbsp; &gt; &lt; &quot; and &amp; decoded
};

enum class HtTag
{
    Unsupported,
    Link,
    Font,
    Paragraph,
    Italic,
    Bold,
    Underline,
    Strike,
    Break,
    Code,
    Image,
    Effect,
    Spin,   // a block with lines of its own, which stands in a line like a picture
    Span,
    GameObject
};

class HtmlChunkTag final : public HtmlChunk
{
public:
    /// False for a tag that is cut off or unsupported; what was read of it stays consumed.
    bool ReadTag(Reader& reader);
    /// Warns when it isn't.
    bool IsTagSupported() const;
    /// Null when it is missing.
    const std::string* GetAttr(std::string_view name) const { return Attrs.Find(name); }
    const HtAttributes& GetAllAttributes() const { return Attrs; }
    const HtmlChunkTag* AsTag() const override { return this; }
    std::string ToString() const override;

    std::string Tag;   // as written
    HtTag Kind = HtTag::Unsupported;
    bool IsClosing = false;
    bool IsSingle = false;
    HtAttributes Attrs;

private:
    void ReadAttribute(Reader& reader);
    void OnRelease() override { Attrs.Clear(); }
};

/// The tokens of one text. The white space between them is dropped.
class HtmlChunkCollection final : public PList<Pooled<HtmlChunk>>
{
public:
    void Read(Reader& reader);
};

}   // namespace richtext
