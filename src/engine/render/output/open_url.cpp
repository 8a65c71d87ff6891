#include "engine/render/output/open_url.h"

#include "engine/core/log.h"
#include "engine/device/android.h"
#include "engine/device/device.h"
#include "engine/files/text.h"
#include "engine/render/output/window.h"

#include <sys/wait.h>
#include <system_error>
#include <thread>

namespace engine {

namespace {

/// Not by SDL_OpenURL: that reports success where there is no opener, and leaves our descriptors open in the browser.
void OpenOnDesktop(const std::string& url)
{
    try {
        std::thread([opener = StartProgram({"xdg-open", url})] { waitpid(opener, nullptr, 0); }).detach();
    } catch (const std::system_error& error) {
        Log::Warning("opening " + url + " failed: " + error.what());
    }
}

}   // namespace

void OpenUrl(const std::string& url)
{
    if (url.empty() || Android::Call({"System", "OpenUrl", {url}}).Kind() != ValueKind::Nil)
        return;
    const std::string lowerCase = LowerCase(url);
    if (!lowerCase.starts_with("http://") && !lowerCase.starts_with("https://"))
        Log::Warning("only http and https addresses are opened, not " + url);
    else if (Window::IsOpen())
        OpenOnDesktop(url);
}

}   // namespace engine
