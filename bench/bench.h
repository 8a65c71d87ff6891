#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <limits>
#include <string>

// Figures beside their baselines, each a line of the one table that bench/run prints:
//
//     const Times times = BestTimes([&] { ... }, [&] { ... });
//     Report("what is measured", times, "what the baseline is", {.times = 1.5});
namespace bench {

/// Keeps what the compiler could see to be unused.
template <class T>
void Use(const T& value)
{
    asm volatile("" : : "r"(&value) : "memory");
}

/// Seconds, of our work and of its baseline.
struct Times
{
    double ours = std::numeric_limits<double>::max();
    double baseline = std::numeric_limits<double>::max();

    /// Of one call, where a measured piece of work consists of so many.
    Times operator/(int calls) const { return {ours / calls, baseline / calls}; }
};

template <class Work>
double Seconds(Work&& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// The best of many turns. Both take turns, so that whatever else the machine does meets both. `between` runs after each
/// of ours, unmeasured.
template <class Ours, class Baseline, class Between = void (*)()>
Times BestTimes(
    Ours&& ours, Baseline&& baseline, double seconds = 1.5, Between between = [] {})
{
    Times times;
    for (double spent = 0; spent < seconds;) {
        spent += Seconds([&] {
            times.ours = std::min(times.ours, Seconds(ours));
            between();
            times.baseline = std::min(times.baseline, Seconds(baseline));
        });
    }
    return times;
}

/// What a figure may be at most: so many times its baseline, or an amount, whichever is more. An amount is meant for a
/// quiet machine of today; the multiple beside it says what it is of the baseline there, and holds on slower ones.
struct Limit
{
    double times = 0;
    double amount = 0;
};

enum class Unit
{
    Seconds,
    Megabytes,
    Instructions,
    Pieces
};

inline std::string ToText(double value, Unit unit)
{
    const char* name = unit == Unit::Megabytes ? " MB" : "";
    if (unit == Unit::Instructions) {
        value /= 1e9;
        name = " G";
    }
    if (unit == Unit::Seconds) {
        static constexpr const char* names[] = {" s", " ms", " us", " ns"};
        int step = 0;
        for (; step < 3 && value < 0.9995; ++step)
            value *= 1000;
        name = names[step];
    }
    char text[32];
    std::snprintf(text, sizeof(text), "%.3g%s", value, name);
    return text;
}

/// Prints a line of the table. `baseline` says what the baseline is; "" when there is none.
inline void Report(const std::string& what, const Times& figures, const std::string& baseline, Limit limit,
                   Unit unit = Unit::Seconds)
{
    std::string beside, ratio;
    double most = limit.amount;
    if (!baseline.empty()) {
        char text[16];
        std::snprintf(text, sizeof(text), "%.2f", figures.ours / figures.baseline);
        ratio = text;
        beside = ToText(figures.baseline, unit);
        most = std::max(most, limit.times * figures.baseline);
    }
    std::printf("%-50s %8s %8s %6s %8s  %-7s  %s\n", what.c_str(), ToText(figures.ours, unit).c_str(), beside.c_str(),
                ratio.c_str(), ToText(most, unit).c_str(), figures.ours <= most ? "reached" : "MISSED",
                baseline.c_str());
    std::fflush(stdout);
}

/// Of things that are counted, without a baseline.
inline void ReportCount(const std::string& what, std::size_t count, std::size_t most = 0)
{
    Report(what, {.ours = static_cast<double>(count)}, "", {.amount = static_cast<double>(most)}, Unit::Pieces);
}

}   // namespace bench
