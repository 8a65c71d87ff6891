// Comes before every source file that clang compiles.
//
// In libstdc++ 12, std::stable_sort calls a function that the library itself has deprecated, and clang warns of that in
// every file that sorts. The warning is switched off for the text of that header only: our own uses of anything
// deprecated are still reported.
#pragma once

#include <version>

#if defined(_GLIBCXX_RELEASE) && _GLIBCXX_RELEASE <= 12
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wdeprecated-declarations"
#include <algorithm>
#pragma clang diagnostic pop
#endif
