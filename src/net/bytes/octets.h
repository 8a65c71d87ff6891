#pragma once

#include "net/bytes/byte_array.h"

#include <atomic>
#include <cstdint>
#include <memory>

namespace net {

/// The growing byte buffer of the network layer. The storage is shared with the readers made from it: growing takes a new
/// one, so they keep theirs.
class Octets
{
public:
    static void Describe(ClassRecord<Octets>& c);

    static constexpr int DEFAULT_SIZE = 128;

    explicit Octets(int capacity = DEFAULT_SIZE);
    explicit Octets(std::string_view content);
    /// The text in the named encoding, see engine/files/text.h; `DefaultCharset()` is one.
    Octets(std::string_view text, const std::string& charset);
    /// Copies the content.
    Octets(const Octets& other) : Octets(other.View()) {}
    Octets& operator=(const Octets& other) { return replace(other.View()); }

    /// Takes the bytes over; they are content and storage.
    static Octets wrap(std::string bytes);
    static Octets wrap(std::string_view text, const std::string& charset);

    /// The encoding of texts where none is named, for all threads; UTF-8 at first. An unknown one throws.
    static void setDefaultCharset(const std::string& name);
    static const std::string& DefaultCharset();
    static bool IsDefaultCharsetUtf8() { return !DEFAULT_CHARSET.load(std::memory_order_relaxed); }

    int size() const { return count; }
    int capacity() const { return static_cast<int>(m_storage->size()); }
    std::string_view View() const { return {m_storage->data(), static_cast<std::size_t>(count)}; }
    /// All of the storage; what lies behind the content is of no meaning.
    std::string_view buffer() const { return *m_storage; }
    std::shared_ptr<const std::string> Storage() const { return m_storage; }

    /// Makes room for `size` bytes in all: a power of two, at least 16.
    void reserve(int size);
    /// What becomes content keeps what the storage held.
    void resize(int size);
    /// The same without growing: throws for a size beyond the capacity.
    void SetSize(int size);
    void clear() { count = 0; }
    /// Makes room for `size` bytes behind the content. What is written there becomes content with resize().
    char* Room(int size)
    {
        if (size > capacity() - count)
            Grow(size);
        return m_storage->data() + count;
    }
    void swap(Octets& other);

    // Positions are those of the content; one outside raises and changes nothing.
    Octets& replace(std::string_view bytes);
    void push_back(std::uint8_t byte);
    /// Not of this very buffer.
    void push_back(std::string_view bytes);
    void erase(int from, int to);
    void insert(int from, std::string_view bytes);

    /// A byte of the storage, content or not; a position outside the storage throws.
    std::uint8_t getByte(int pos) const
    {
        return static_cast<std::uint8_t>(m_storage->at(static_cast<std::size_t>(pos)));
    }
    void setByte(int pos, std::uint8_t byte) { m_storage->at(static_cast<std::size_t>(pos)) = static_cast<char>(byte); }

    /// The content, or a part of it, as text. An unknown encoding throws.
    std::string getString(const std::string& charset = DefaultCharset()) const;
    std::string getString(int pos, int len, const std::string& charset = DefaultCharset()) const;
    void setString(std::string_view text, const std::string& charset = DefaultCharset());
    std::string getStringUnicode() const { return getString("UTF-16LE"); }
    void setStringUnicode(std::string_view text) { setString(text, "UTF-16LE"); }

    /// Writes the content to the standard output as decimal numbers, for debugging.
    void dump() const;

    /// By size, then by the first difference: negative, 0 or positive.
    int CompareTo(const Octets& other) const;
    friend bool operator==(const Octets& a, const Octets& b) { return a.View() == b.View(); }
    int GetHashCode() const;

protected:
    int count = 0;

private:
    char* Data() { return m_storage->data(); }
    void Grow(int size);

    inline static std::atomic<const std::string*> DEFAULT_CHARSET = nullptr;   // null: UTF-8

    std::shared_ptr<std::string> m_storage;   // never null; its length is the capacity
};

}   // namespace net
