/*
 * Runs one subcommand of a command-line tool. Each Command enters itself in a map under its name
 * when it is constructed. The words after the program's name go to Run, which finds the command,
 * checks the number of its arguments and calls it. A usage error ends with the help text and exit
 * code 2, another exception with 1.
 */
#include "command.h"

#include <cstdio>
#include <map>
#include <sstream>
#include <vector>

namespace {

std::map<std::string, const Command*>& Commands()
{
    // Made on first use, so that Command objects in other source files can enter themselves
    // whatever the order of static initialization.
    static std::map<std::string, const Command*> commands;
    return commands;
}

void PrintUsage(std::FILE* out)
{
    std::fputs("pack makes the client's content out of readable sources; docs/assets.md tells how to write them.\n",
               out);
    for (const auto& [name, command] : Commands()) {
        std::fprintf(out, "\n  pack %s %s\n", command->name, command->synopsis);
        std::istringstream help(command->help);
        for (std::string line; std::getline(help, line);)
            std::fprintf(out, "      %s\n", line.c_str());
    }
}

bool FitsSynopsis(const Command& command, std::size_t count)
{
    std::istringstream synopsis(command.synopsis);
    std::size_t needed = 0;
    bool repeats = false;
    // Stops at the first optional word: "A B [C]" needs two and lets any larger number through, so
    // a command with options must check the rest itself. Without brackets, "A B..." takes two or
    // more and "A B" exactly two.
    for (std::string word; synopsis >> word; ++needed) {
        if (word.starts_with('['))
            return count >= needed;
        repeats |= word.ends_with("...");
    }
    return repeats ? count >= needed : count == needed;
}

void Run(Command::Arguments words)
{
    if (words.empty())
        throw UsageError("a command expected");
    if (words[0] == "--help")
        return PrintUsage(stdout);
    const auto found = Commands().find(words[0]);
    if (found == Commands().end())
        throw UsageError("there is no command " + words[0]);
    const Command& command = *found->second;
    if (!FitsSynopsis(command, words.size() - 1))
        throw UsageError(words[0] + " takes " + (*command.synopsis ? command.synopsis : "no arguments"));
    command.run(words.subspan(1));
}

}   // namespace

Command::Command(const char* name, const char* synopsis, const char* help, void (*run)(Arguments))
    : name(name), synopsis(synopsis), help(help), run(run)
{
    Commands()[name] = this;
}

int main(int count, char** arguments)
{
    try {
        Run(std::vector<std::string>(arguments + 1, arguments + count));
        return 0;
    } catch (const UsageError& error) {
        std::fprintf(stderr, "pack: %s\n\n", error.what());
        PrintUsage(stderr);
        return 2;
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "pack: %s\n", exception.what());
        return 1;
    }
}
