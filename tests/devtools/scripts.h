#pragma once

#include "script_chunks.h"

// The one script state of this program, with what each of its files has to describe.
namespace devtools {

using Describer = void (*)(script::ScriptRegistry&);

inline std::vector<Describer>& Describers()
{
    static std::vector<Describer> describers;
    return describers;
}

/// For the initialiser of a constant.
inline bool AddToScripts(Describer describe)
{
    Describers().push_back(describe);
    return true;
}

class WithScripts : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        if (script::wLua::L)
            return;
        script::StartScripts([](script::ScriptRegistry& r) {
            for (Describer describe : Describers())
                describe(r);
        });
    }
};

}   // namespace devtools
