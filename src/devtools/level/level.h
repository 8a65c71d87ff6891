#pragma once

namespace script {
class ScriptRegistry;
}

namespace devtools {

/// The classes of this folder, and "CreateNavSampler" of GameUtil.
void DescribeLevelTools(script::ScriptRegistry& r);

}   // namespace devtools
