#pragma once

#include "script/lua_state.h"

#include <GLES3/gl3.h>
#include <dlfcn.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <utility>

// Splits the main thread's processor time between the client and those whom it calls: for the one source file of a
// benchmark. The functions that lead into Lua, the graphics driver and the sound library are replaced by ones that
// charge another account meanwhile.
namespace bench {

enum class Account
{
    Client,
    ClientForScripts,   // in the client's functions that a script has called
    Scripts,
    Driver,
    Mixing,   // has a thread of its own where there is a sound card
};

class Accounts
{
public:
    /// Seconds or counts, by Account.
    using Sums = std::array<double, 5>;

    /// Returns the account that was charged until now.
    static Account Charge(Account next)
    {
        double now = Now(), seconds = std::max(now - s_since - s_reading, 0.0);
        // The thread's own clock is too slow to read at every call. Only a long stretch can hold another thread's turn.
        if (seconds > 20e-6) {
            timespec time;
            clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
            now = Now();
            const double rested = now - (static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9);
            seconds = std::max(now - s_since - (rested - std::exchange(s_rested, rested)), 0.0);
        }
        s_sums[static_cast<std::size_t>(s_current)] += seconds;
        s_since = now;
        return std::exchange(s_current, next);
    }

    /// What was charged since the last call.
    static Sums Take()
    {
        Charge(s_current);
        return std::exchange(s_sums, {});
    }

    static void CountAllocation() { ++allocations[static_cast<std::size_t>(s_current)]; }
    /// By Account, on this thread, so far.
    inline static thread_local Sums allocations{};

private:
    static double Now()
    {
        return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    }

    /// The least that it takes to read the clock. Each stretch holds one reading, and a frame has thousands.
    static double TimeOfReading()
    {
        double least = 1;
        for (int turn = 0; turn < 100; ++turn) {
            const double start = Now();
            for (int i = 0; i < 99; ++i)
                Now();
            least = std::min(least, (Now() - start) / 100);
        }
        return least;
    }

    inline static const double s_reading = TimeOfReading();
    inline static thread_local Account s_current = Account::Client;
    inline static Sums s_sums{};
    inline static double s_since = 0;
    inline static double s_rested = 0;   // by how much the thread's clock is behind
};

/// Charges an account as long as it lives.
class Charged
{
public:
    explicit Charged(Account account) : m_before(Accounts::Charge(account)) {}
    Charged(const Charged&) = delete;
    ~Charged() { Accounts::Charge(m_before); }

private:
    Account m_before;
};

/// While it is false, draw calls are counted and dropped. A driver without a graphics card would work off their vertices
/// on this thread, and leave nothing of the client in the processor's caches.
inline bool isRasterizing = true;
inline std::size_t drawCalls = 0;

template <class Function, const char* name, Account account, bool draws>
struct Replacement;

template <class Result, class... Arguments, const char* name, Account account, bool draws>
struct Replacement<Result(Arguments...), name, account, draws>
{
    static Result Call(Arguments... arguments)
    {
        static const auto original = reinterpret_cast<Result (*)(Arguments...)>(dlsym(RTLD_NEXT, name));
        drawCalls += draws;
        if (draws && !isRasterizing)
            return Result();
        const Charged charged(account);
        return original(arguments...);
    }
};

}   // namespace bench

// The loader asks Resolve... for the function's address, which spares us its list of parameters.
#define REPLACE(function, account, draws)                                                                              \
    static constexpr char function##Name[] = #function;                                                                \
    extern "C" decltype(&function) Resolve_##function()                                                                \
    {                                                                                                                  \
        return bench::Replacement<decltype(function), function##Name, bench::Account::account, draws>::Call;           \
    }                                                                                                                  \
    extern "C" [[gnu::ifunc("Resolve_" #function)]] decltype(function) function;
#define CHARGE(function, account) REPLACE(function, account, false)

extern "C" void SDL_GL_SwapWindow(struct SDL_Window*);
extern "C" void alcRenderSamplesSOFT(struct ALCdevice*, void*, int);
extern "C" void alSourceQueueBuffers(unsigned, int, const unsigned*);

CHARGE(lua_call, Scripts)
CHARGE(lua_pcall, Scripts)
CHARGE(lua_gc, Scripts)
CHARGE(alcRenderSamplesSOFT, Mixing)
CHARGE(alSourceQueueBuffers, Mixing)   // allocates for each piece of a stream
CHARGE(SDL_GL_SwapWindow, Driver)
REPLACE(glDrawArrays, Driver, true)
REPLACE(glDrawElements, Driver, true)
REPLACE(glDrawElementsInstanced, Driver, true)
CHARGE(glActiveTexture, Driver)
CHARGE(glBeginQuery, Driver)
CHARGE(glBindBuffer, Driver)
CHARGE(glBindBufferBase, Driver)
CHARGE(glBindBufferRange, Driver)
CHARGE(glBindFramebuffer, Driver)
CHARGE(glBindTexture, Driver)
CHARGE(glBindVertexArray, Driver)
CHARGE(glBlendFunc, Driver)
CHARGE(glBlitFramebuffer, Driver)
CHARGE(glBufferData, Driver)
CHARGE(glBufferSubData, Driver)
CHARGE(glCheckFramebufferStatus, Driver)
CHARGE(glClear, Driver)
CHARGE(glColorMask, Driver)
CHARGE(glCompileShader, Driver)
CHARGE(glCullFace, Driver)
CHARGE(glDepthFunc, Driver)
CHARGE(glDepthMask, Driver)
CHARGE(glDisable, Driver)
CHARGE(glDisableVertexAttribArray, Driver)
CHARGE(glEnable, Driver)
CHARGE(glEnableVertexAttribArray, Driver)
CHARGE(glEndQuery, Driver)
CHARGE(glGenerateMipmap, Driver)
CHARGE(glGetQueryObjectuiv, Driver)
CHARGE(glLinkProgram, Driver)
CHARGE(glReadPixels, Driver)
CHARGE(glScissor, Driver)
CHARGE(glTexImage2D, Driver)
CHARGE(glTexParameteri, Driver)
CHARGE(glTexStorage2D, Driver)
CHARGE(glTexSubImage2D, Driver)
CHARGE(glUniform1f, Driver)
CHARGE(glUniform1i, Driver)
CHARGE(glUniform2f, Driver)
CHARGE(glUniform3f, Driver)
CHARGE(glUniform4f, Driver)
CHARGE(glUniformMatrix4fv, Driver)
CHARGE(glUseProgram, Driver)
CHARGE(glVertexAttrib4f, Driver)
CHARGE(glVertexAttrib4fv, Driver)
CHARGE(glVertexAttribDivisor, Driver)
CHARGE(glVertexAttribPointer, Driver)
CHARGE(glViewport, Driver)

// Every member of the client that scripts can call is one function, closed over the member's address.
extern "C" void lua_pushcclosure(lua_State* L, lua_CFunction function, int upvalues)
{
    static const auto push = reinterpret_cast<decltype(&lua_pushcclosure)>(dlsym(RTLD_NEXT, __func__));
    static lua_CFunction callMember;
    if (upvalues == 1 && lua_islightuserdata(L, -1)) {
        callMember = std::exchange(function, [](lua_State* state) {
            const bench::Charged charged(bench::Account::ClientForScripts);
            return callMember(state);
        });
    }
    push(L, function, upvalues);
}

// Below operator new, since libraries allocate too. Lua takes its memory with realloc.
extern "C" void* __libc_malloc(std::size_t size);
extern "C" void* malloc(std::size_t size) noexcept
{
    bench::Accounts::CountAllocation();
    return __libc_malloc(size);
}
extern "C" void* __libc_calloc(std::size_t count, std::size_t size);
extern "C" void* calloc(std::size_t count, std::size_t size) noexcept
{
    bench::Accounts::CountAllocation();
    return __libc_calloc(count, size);
}
extern "C" void* __libc_memalign(std::size_t alignment, std::size_t size);
extern "C" void* aligned_alloc(std::size_t alignment, std::size_t size) noexcept
{
    bench::Accounts::CountAllocation();
    return __libc_memalign(alignment, size);
}
