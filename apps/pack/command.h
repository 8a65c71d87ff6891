#pragma once

#include <span>
#include <stdexcept>
#include <string>

/// One command of the tool. A constant of this class in any file of the folder adds it:
///
///     const Command empty("empty", "FILE", "a package with no file in it.", [](Command::Arguments a) { ... });
struct Command
{
    /// What follows the command's name. There is one for each word of the synopsis, one or more for a word that
    /// ends with "...", and from a "[" on any number.
    using Arguments = std::span<const std::string>;

    /// `run` throws when it fails; the tool prints the reason and ends with 1, or with 2 after a UsageError.
    Command(const char* name, const char* synopsis, const char* help, void (*run)(Arguments));

    const char* name;
    const char* synopsis;
    const char* help;   // lines of at most 110 characters
    void (*run)(Arguments);
};

/// The arguments are not those of the synopsis.
struct UsageError : std::invalid_argument
{
    using std::invalid_argument::invalid_argument;
};
