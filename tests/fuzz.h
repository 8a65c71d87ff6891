#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>
#include <string>

/// Random input for a test: short and the same in each run, unless FUZZ_SEED and FUZZ_ROUNDS in the environment say
/// otherwise. A failure names the seed. Driver scripts have the same in tests/drive/lua/fuzz.lua.
///
///     Fuzz fuzz(500);
///     while (fuzz.NextRound())
///         ReadOrRefuse(fuzz.Damaged(goodFile));
class Fuzz
{
public:
    explicit Fuzz(unsigned rounds)
        : m_seed(Setting("FUZZ_SEED", 1)), m_rounds(Setting("FUZZ_ROUNDS", rounds)), m_random(m_seed)
    {
        // Before anything can fail: a crash leaves no time for it. ctest shows the output of failed tests only.
        std::printf("FUZZ_SEED=%u FUZZ_ROUNDS=%u\n", m_seed, m_rounds);
        std::fflush(stdout);
    }

    /// False after the last round, or once the test has failed.
    bool NextRound() { return m_round++ < m_rounds && !testing::Test::HasFailure(); }

    std::mt19937& Random() { return m_random; }
    /// From 0 to below `limit`; 0 for a limit of 0.
    std::size_t Below(std::size_t limit) { return limit == 0 ? 0 : m_random() % limit; }

    std::string Bytes(std::size_t count)
    {
        std::string bytes(count, '\0');
        for (char& byte : bytes)
            byte = static_cast<char>(m_random());
        return bytes;
    }

    /// With up to four faults: cut off, a byte changed or put in, or four bytes made a hostile count.
    std::string Damaged(std::string bytes)
    {
        constexpr std::string_view counts[] = {"\xff\xff\xff\xff", "\xff\xff\xff\x7f", {"\0\0\0\x80", 4}, {"\0\0\0\0", 4}};
        for (std::size_t faults = 1 + Below(4); faults > 0; --faults) {
            const std::size_t place = Below(bytes.size());
            switch (Below(6)) {
            case 0:
                bytes.resize(place);
                break;
            case 1:
                bytes.insert(place, Bytes(1));
                break;
            case 2:
                bytes.replace(place, 4, counts[Below(std::size(counts))]);
                break;
            default:
                bytes.replace(place, 1, Bytes(1));
            }
        }
        return bytes;
    }

private:
    static unsigned Setting(const char* name, unsigned otherwise)
    {
        const char* text = std::getenv(name);
        return text ? static_cast<unsigned>(std::strtoul(text, nullptr, 10)) : otherwise;
    }

    unsigned m_seed;
    unsigned m_rounds;
    unsigned m_round = 0;
    std::mt19937 m_random;
};
