/*
 * Reads the text list of sound banks and finds which entries of one list differ from another. A
 * line holds a name, a hash and perhaps a size, and the last line is the version. Entries are
 * views into the parsed text, also those that ChangedSince returns, so the caller must keep that
 * text alive and unchanged.
 */
#include "startup/bank_index.h"

#include "engine/files/text_pieces.h"
#include "engine/maths/numbers.h"

#include <stdexcept>
#include <utility>

namespace startup {

namespace {

[[noreturn]] void RefuseIndexLine(std::size_t line, const char* expected)
{
    throw std::runtime_error(std::string("sound bank index: ") + expected + " expected in line " +
                             std::to_string(line + 1));
}

std::optional<std::int64_t> ParseBankSize(std::string_view text)
{
    const auto size = engine::ParseDigits<std::int64_t>(engine::Trim(text));
    // An empty optional compares as less than 0, so text that is no number is refused here, too.
    return size >= 0 ? size : std::nullopt;
}

}   // namespace

BankIndex BankIndex::Parse(std::string_view text, Sizes sizes)
{
    text = engine::WithoutByteOrderMark(text);
    // Drops one line break at the end; otherwise the last line would be empty instead of the
    // version.
    if (text.ends_with('\n'))
        text.remove_suffix(1);
    const std::vector<std::string_view> lines = engine::SplitText(text, '\n');

    BankIndex index;
    const std::optional<int> version = engine::ParseInt(lines.back());
    if (!version)
        RefuseIndexLine(lines.size() - 1, "a version number");
    index.version = *version;

    index.entries.reserve(lines.size() - 1);
    for (std::size_t line = 0; line + 1 < lines.size(); ++line) {
        const std::vector<std::string_view> fields = engine::SplitText(lines[line], ',');
        if (fields.size() < 2)
            RefuseIndexLine(line, "a name and a hash");
        // Starts at 0 so that an entry passes the check below when sizes are ignored.
        std::optional<std::int64_t> size = 0;
        if (sizes == Sizes::Required)
            size = fields.size() > 2 ? ParseBankSize(fields[2]) : std::nullopt;
        if (!size)
            RefuseIndexLine(line, "a size as the third field");
        index.entries.push_back({fields[0], fields[1], *size});
    }
    return index;
}

std::vector<BankIndex::Entry> BankIndex::ChangedSince(const BankIndex& local) const
{
    // A hash table of the local places, in two flat lists. Each bucket's chain ascends, and its head moves on with the
    // cursor.
    const std::size_t none = local.entries.size();
    // The odd extra bucket keeps the modulo valid for an empty local index.
    std::vector<std::size_t> firstPlace(2 * local.entries.size() + 1, none);
    std::vector<std::size_t> nextPlace(local.entries.size());
    const auto headOf = [&](std::string_view name) -> std::size_t& {
        return firstPlace[std::hash<std::string_view>()(name) % firstPlace.size()];
    };
    // Filled from the back, so each chain begins with its lowest place.
    for (std::size_t place = local.entries.size(); place-- > 0;)
        nextPlace[place] = std::exchange(headOf(local.entries[place].name), place);

    std::vector<Entry> changed;
    std::size_t cursor = 0;
    for (const Entry& entry : entries) {
        std::size_t& head = headOf(entry.name);
        // Places before the cursor are given up for good, so a bank that moved forward past others
        // counts as changed. With a, b, c here and a, c, b on the server, c moves the cursor to 3,
        // and b is returned despite its equal hash. `none` is never below the cursor, which ends
        // this loop.
        while (head < cursor)
            head = nextPlace[head];
        std::size_t place = head;
        while (place != none && local.entries[place].name != entry.name)
            place = nextPlace[place];
        if (place != none)
            cursor = place + 1;
        if (place == none || local.entries[place].hash != entry.hash)
            changed.push_back(entry);
    }
    return changed;
}

}   // namespace startup
