/*
 * Runs one table of texts through IsSafePath and the stricter IsSafeName, which also refuses
 * separators and a lone dot.
 */
#include "engine/files/safe_path.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(SafePath, OnlyNamesThatStayInTheirFolderPass)
{
    using namespace std::string_view_literals;
    // Both slashes separate parts, so ".." is refused beside either, while "a..b" and "..." are
    // ordinary names. The sv ending keeps the zero byte in the last text, which would otherwise be
    // just "..".
    const struct
    {
        std::string_view text;
        bool isPath;
        bool isName;
    } cases[] = {{"pack1", true, true},    {"a..b", true, true},      {"...", true, true},
                 {"模型.png", true, true}, {"ui/a.png", true, false}, {"ui\\a.png", true, false},
                 {".", true, false},       {"", false, false},        {"..", false, false},
                 {"../a", false, false},   {"a/../b", false, false},  {"a\\..\\b", false, false},
                 {"a/..", false, false},   {"/etc/a", false, false},  {"\\a", false, false},
                 {"c:/a", false, false},   {"a\nb", false, false},    {"..\0a"sv, false, false}};
    for (const auto& each : cases) {
        EXPECT_EQ(IsSafePath(each.text), each.isPath) << each.text;
        EXPECT_EQ(IsSafeName(each.text), each.isName) << each.text;
    }
}

}   // namespace
}   // namespace engine
