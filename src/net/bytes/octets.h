#pragma once

#include "net/bytes/byte_array.h"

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
    /// Copies the content.
    Octets(const Octets& other) : Octets(other.View()) {}
    Octets& operator=(const Octets& other) { return replace(other.View()); }

    /// Takes the bytes over; they are content and storage.
    static Octets wrap(std::string bytes);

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

    /// The content as text, from UTF-8 and from UTF-16.
    std::string getString() const;
    std::string getStringUnicode() const;
    void setString(std::string_view text);
    void setStringUnicode(std::string_view text);

    /// By size, then by the first difference: negative, 0 or positive.
    int CompareTo(const Octets& other) const;
    friend bool operator==(const Octets& a, const Octets& b) { return a.View() == b.View(); }
    int GetHashCode() const;

protected:
    int count = 0;

private:
    char* Data() { return m_storage->data(); }
    void Grow(int size);

    std::shared_ptr<std::string> m_storage;   // never null; its length is the capacity
};

}   // namespace net
