/*
 * Passes log texts and exceptions to two registered functions; while one is null, its messages are
 * dropped. Both pointers are atomic, so one thread may register while others write.
 */
#include "native/log.h"

#include <atomic>

namespace native {
namespace {

std::atomic<void (*)(int, const char*)> logFunction = nullptr;
std::atomic<void (*)(const char*)> exceptionFunction = nullptr;

}   // namespace

void exp_init_OzmicLog(void (*log)(int kind, const char* text)) noexcept
{
    logFunction = log;
}

void exp_init_OzmicException(void (*exception)(const char* text)) noexcept
{
    exceptionFunction = exception;
}

void WriteLog(int kind, const std::string& text)
{
    // Loaded once, so the pointer tested is the one called.
    if (auto log = logFunction.load())
        log(kind, text.c_str());
}

void WriteException(const std::exception& exception)
{
    if (auto write = exceptionFunction.load())
        write(exception.what());
}

}   // namespace native
