#pragma once

#include <exception>
#include <string>

// What the native library tells of itself: faults that its answers alone don't explain.
namespace native {

/// Gives the library the functions that take its messages, from any thread; without them nothing is told. `kind` is a
/// number of the engine's log: 0 error, 1 assertion, 2 warning, 3 message, 4 exception.
void exp_init_OzmicLog(void (*log)(int kind, const char* text)) noexcept;
void exp_init_OzmicException(void (*exception)(const char* text)) noexcept;

/// For the library's own code.
void WriteLog(int kind, const std::string& text);
void WriteException(const std::exception& exception);

}   // namespace native
