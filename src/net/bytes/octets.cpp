/*
 * Keeps the content, `count` bytes long, at the front of a storage that is often larger. Appending
 * goes through Room, which has Grow and reserve swap in a bigger storage when the spare part is
 * too short. Writes that fit change the shared storage in place, where its readers see them.
 * Pointers into the storage must therefore be taken after any growth, and appending raises `count`
 * last.
 */
#include "net/bytes/octets.h"

#include "engine/files/text.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <set>
#include <stdexcept>

namespace net {

namespace {

/// A size that a buffer can have, at most 1 GB.
int CheckSize(std::int64_t size)
{
    // The limit itself, 1073741824, is allowed. It is a power of two, so rounding up never leaves
    // the range of int.
    if (size < 0 || size > 1 << 30)
        throw std::length_error("a byte buffer can't hold " + std::to_string(size) + " bytes");
    return static_cast<int>(size);
}

int SizeOf(std::string_view bytes)
{
    return CheckSize(static_cast<std::int64_t>(bytes.size()));
}

std::size_t RoundUp(int size)
{
    // Sizes from 0 to 16 give 16, and 17 gives 32. A negative size must fail in CheckSize before
    // the cast makes it huge.
    return std::max<std::size_t>(16, std::bit_ceil(static_cast<std::size_t>(CheckSize(size))));
}

/// Raises unless 0 <= from <= to <= size.
void CheckRange(std::int64_t from, std::int64_t to, std::size_t size)
{
    if (from < 0 || to < from || static_cast<std::uint64_t>(to) > size)
        throw std::out_of_range("bytes " + std::to_string(from) + " to " + std::to_string(to) +
                                " lie outside a buffer of " + std::to_string(size));
}

}   // namespace

void Octets::Describe(ClassRecord<Octets>& c)
{
    c.Weight(&Octets::capacity);
    c.Constructor<>().Constructor<int>("Octets2");
    c.Static("fromString", [](std::string_view bytes) { return std::make_shared<Octets>(bytes); });
    c.Method("size", &Octets::size);
    c.Method("getBytes", &Octets::View, Self::Lookup);
    c.Method("buffer", &Octets::buffer, Self::Lookup);
    c.Method(
        "replace", [](Octets& self, Bytes bytes) -> Octets& { return self.replace(bytes.view); }, Self::Lookup);
    c.Method(
        "replaceByPos",
        [](Octets& self, Bytes bytes, int position, int size) -> Octets& {
            // The sum is made in 64 bits, so a large position and size can't overflow. A negative
            // size puts the end before the start and raises.
            CheckRange(position, std::int64_t(position) + size, bytes.view.size());
            return self.replace(bytes.view.substr(static_cast<std::size_t>(position), static_cast<std::size_t>(size)));
        },
        Self::Lookup);
    c.Method("getStringUnicode", &Octets::getStringUnicode);
    c.Method("setStringUnicode", &Octets::setStringUnicode);
}

Octets::Octets(int capacity) : m_storage(std::make_shared<std::string>(RoundUp(capacity), '\0')) {}

Octets::Octets(std::string_view content) : Octets(SizeOf(content))
{
    replace(content);
}

Octets::Octets(std::string_view text, const std::string& charset) : Octets(EncodeText(text, charset)) {}

Octets Octets::wrap(std::string_view text, const std::string& charset)
{
    return wrap(EncodeText(text, charset));
}

void Octets::setDefaultCharset(const std::string& name)
{
    EncodeText("a", name);   // throws for an unknown one
    // Other threads may still read an earlier name, so all stay.
    static std::mutex mutex;
    static auto& names = *new std::set<std::string>;
    std::lock_guard lock(mutex);
    // Elements of a set keep their address when others join, so the pointer holds; a repeated name
    // finds its first entry.
    DEFAULT_CHARSET = LowerCase(name) == "utf-8" ? nullptr : &*names.insert(name).first;
}

const std::string& Octets::DefaultCharset()
{
    static const std::string& utf8 = *new std::string("UTF-8");
    // Loaded once: a second load could find null after another thread went back to UTF-8.
    const std::string* name = DEFAULT_CHARSET;
    return name ? *name : utf8;
}

Octets Octets::wrap(std::string bytes)
{
    Octets octets(0);
    // Measured before the move takes the bytes away. The capacity becomes just this size, so the
    // next append grows.
    octets.count = SizeOf(bytes);
    octets.m_storage = std::make_shared<std::string>(std::move(bytes));
    return octets;
}

void Octets::reserve(int size)
{
    if (size <= capacity())
        return;
    auto grown = std::make_shared<std::string>(RoundUp(size), '\0');
    // Just the content moves over; what lay behind it is 0 in the new storage.
    std::memcpy(grown->data(), m_storage->data(), static_cast<std::size_t>(count));
    m_storage = std::move(grown);
}

void Octets::Grow(int size)
{
    // Added in 64 bits, so that two sizes near the limit reach CheckSize without overflowing.
    reserve(CheckSize(std::int64_t(count) + size));
}

void Octets::resize(int size)
{
    reserve(CheckSize(size));
    count = size;
}

void Octets::SetSize(int size)
{
    CheckRange(0, size, m_storage->size());
    count = size;
}

void Octets::swap(Octets& other)
{
    std::swap(count, other.count);
    m_storage.swap(other.m_storage);
}

Octets& Octets::replace(std::string_view bytes)
{
    // The bytes may be part of this very storage, which the reference keeps while it grows.
    std::shared_ptr<std::string> old = m_storage;
    reserve(SizeOf(bytes));
    std::memmove(Data(), bytes.data(), bytes.size());
    count = static_cast<int>(bytes.size());
    return *this;
}

void Octets::push_back(std::uint8_t byte)
{
    *Room(1) = static_cast<char>(byte);
    ++count;
}

void Octets::push_back(std::string_view bytes)
{
    const int size = SizeOf(bytes);
    std::memcpy(Room(size), bytes.data(), bytes.size());
    count += size;
}

void Octets::erase(int from, int to)
{
    CheckRange(from, to, static_cast<std::size_t>(count));
    // The byte at `to` stays. With 10 bytes, erasing from 2 to 5 moves the last 5 down to 2 and
    // leaves 7.
    std::memmove(Data() + from, Data() + to, static_cast<std::size_t>(count - to));
    count -= to - from;
}

void Octets::insert(int from, std::string_view bytes)
{
    CheckRange(from, count, static_cast<std::size_t>(count));
    std::string inserted(bytes);   // may be part of what moves
    // Must run before Data() is called, as it may change the storage. With 5 bytes and 3 inserted
    // at 2, the bytes at 2 to 4 move to 5 to 7, and the count becomes 8.
    Room(SizeOf(inserted));
    std::memmove(Data() + from + inserted.size(), Data() + from, static_cast<std::size_t>(count - from));
    std::memcpy(Data() + from, inserted.data(), inserted.size());
    count += static_cast<int>(inserted.size());
}

std::string Octets::getString(const std::string& charset) const
{
    return DecodeText(View(), charset);
}

std::string Octets::getString(int pos, int len, const std::string& charset) const
{
    CheckRange(pos, std::int64_t(pos) + len, static_cast<std::size_t>(count));
    return DecodeText(View().substr(static_cast<std::size_t>(pos), static_cast<std::size_t>(len)), charset);
}

void Octets::setString(std::string_view text, const std::string& charset)
{
    // Encoded before anything changes, so an unknown encoding leaves the content as it was.
    Octets encoded = wrap(text, charset);
    swap(encoded);
}

void Octets::dump() const
{
    for (char byte : View())
        std::printf("%d ", static_cast<std::uint8_t>(byte));
    std::printf("\n");
}

int Octets::CompareTo(const Octets& other) const
{
    // A shorter content comes first, whatever its bytes are.
    if (count != other.count)
        return count - other.count;
    return std::memcmp(m_storage->data(), other.m_storage->data(), static_cast<std::size_t>(count));
}

int Octets::GetHashCode() const
{
    // Unsigned, so that overflow wraps around. The bytes 1 and 2 give 32, then 994; no bytes give
    // 1.
    std::uint32_t hash = 1;
    for (char byte : View())
        hash = hash * 31 + static_cast<std::uint8_t>(byte);
    return static_cast<int>(hash);
}

}   // namespace net
