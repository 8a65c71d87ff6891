/*
 * Reads and writes sound banks as bytes, and works out a parameter's gain from its curve.
 * TransferMembers lists the members of each record once, and BankWriter and BankReader both go
 * through it, so reading and writing keep the same order. Their Transfer overloads handle numbers,
 * texts, clips and lists themselves and hand records back to TransferMembers. Parse then checks
 * clip numbers and curves, which the layout alone can't vouch for.
 */
#include "engine/audio/events/sound_bank.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {

// The format byte is part of the mark, so a bank of another format fails Parse's first check.
constexpr std::string_view bankMark("SNDBANK\1", 8);

// Ignores const, as the writer passes const records and the reader ones to fill.
template <class T, class Record>
concept IsRecord = std::same_as<std::remove_const_t<T>, Record>;

/// The file's layout, for reading and writing alike.
template <class File, class T>
void TransferMembers(File& file, T& r)
{
    // The comma fold runs from left to right, so the order of the arguments is the order in the
    // file.
    const auto members = [&](auto&... member) { (file.Transfer(member), ...); };
    if constexpr (IsRecord<T, SoundBank>)
        members(r.clips, r.events);
    else if constexpr (IsRecord<T, SoundBank::Event>)
        members(r.name, r.play, r.stop);
    else if constexpr (IsRecord<T, SoundBank::Play>)
        members(r.clip, r.loop, r.gain, r.spatial, r.minDistance, r.maxDistance, r.parameters);
    else if constexpr (IsRecord<T, SoundBank::Stop>)
        members(r.event, r.fade, r.everywhere);
    else if constexpr (IsRecord<T, SoundBank::Parameter>)
        members(r.name, r.gain);
    else
        members(r.x, r.y);
}

struct BankWriter
{
    template <class T>
    void Transfer(const T& value)
    {
        if constexpr (std::is_arithmetic_v<T>)
            bytes.append(reinterpret_cast<const char*>(&value), sizeof(value));
        else
            TransferMembers(*this, value);
    }
    void Transfer(const std::string& text)
    {
        // The cast fixes the count at 4 bytes, whatever the size of size_t.
        Transfer(static_cast<std::uint32_t>(text.size()));
        bytes += text;
    }
    void Transfer(const std::shared_ptr<SoundData>& clip) { Transfer(clip->File()); }
    template <class T>
    void Transfer(const std::vector<T>& list)
    {
        Transfer(static_cast<std::uint32_t>(list.size()));
        for (const T& element : list)
            Transfer(element);
    }

    std::string bytes{bankMark};
};

struct BankReader
{
    std::string_view Take(std::size_t size)
    {
        if (size > rest.size())
            throw std::runtime_error("the bank is cut short");
        // With 10 bytes left and a size of 4, the first 4 are returned and `rest` keeps the other
        // 6.
        return std::exchange(rest, rest.substr(size)).substr(0, size);
    }
    std::uint32_t Count()
    {
        std::uint32_t count = 0;
        Transfer(count);
        return count;
    }

    template <class T>
    void Transfer(T& value)
    {
        if constexpr (std::is_arithmetic_v<T>) {
            std::memcpy(&value, Take(sizeof(value)).data(), sizeof(value));
            if (!IsFinite(value))
                throw std::runtime_error("the bank holds a number that isn't finite");
        } else {
            TransferMembers(*this, value);
        }
    }
    // Has its own overload because copying a byte other than 0 or 1 into a bool would be
    // undefined.
    void Transfer(bool& flag) { flag = Take(1)[0] != 0; }
    void Transfer(std::string& text) { text = Take(Count()); }
    void Transfer(std::shared_ptr<SoundData>& clip) { clip = std::make_shared<SoundData>(std::string(Take(Count()))); }
    /// Grows by the elements that are really there, whatever the count says.
    template <class T>
    void Transfer(std::vector<T>& list)
    {
        for (std::uint32_t count = Count(); count > 0; --count)
            Transfer(list.emplace_back());
    }

    std::string_view rest;
};

void CheckEvent(const SoundBank::Event& event, std::size_t clipCount)
{
    for (const SoundBank::Play& play : event.play) {
        if (play.clip >= clipCount)
            throw std::runtime_error(event.name + ": the bank has no clip " + std::to_string(play.clip));
        for (const SoundBank::Parameter& parameter : play.parameters) {
            // GainAt relies on both: it reads a point without asking whether there is one, and its
            // search needs ascending values. Equal values pass and make a step.
            if (parameter.gain.empty() || !std::ranges::is_sorted(parameter.gain, {}, &Vector2::x))
                throw std::runtime_error(event.name + ": ascending points expected for " + parameter.name);
        }
    }
}

}   // namespace

float SoundBank::Parameter::GainAt(float value) const
{
    // Finds the first point beyond the value. With (0, 0) and (10, 1), 4 gives 0.4, while -1 gives
    // 0 and 12 gives 1.
    const auto after = std::ranges::upper_bound(gain, value, {}, &Vector2::x);
    if (after == gain.begin())
        return after->y;
    // Here before.x <= value < after.x, so the divisor isn't 0 even where points share a value.
    const Vector2 before = *(after - 1);
    return after == gain.end() ? before.y : Lerp(before.y, after->y, (value - before.x) / (after->x - before.x));
}

SoundBank SoundBank::Parse(std::string_view bytes)
{
    if (!bytes.starts_with(bankMark))
        throw std::runtime_error("the file is no sound bank");
    SoundBank bank;
    BankReader{bytes.substr(bankMark.size())}.Transfer(bank);
    for (const Event& event : bank.events)
        CheckEvent(event, bank.clips.size());
    return bank;
}

std::string SoundBank::Bytes() const
{
    BankWriter writer;
    writer.Transfer(*this);
    return std::move(writer.bytes);
}

}   // namespace engine
