#include "engine/render/output/open_url.h"

#include "engine/core/log.h"
#include "engine/device/android.h"
#include "engine/files/text.h"
#include "engine/render/output/window.h"

#include <SDL.h>

namespace engine {

void OpenUrl(const std::string& url)
{
    if (url.empty() || Android::Call({"System", "OpenUrl", {url}}).Kind() != ValueKind::Nil)
        return;
    const std::string lowerCase = LowerCase(url);
    if (!lowerCase.starts_with("http://") && !lowerCase.starts_with("https://"))
        Log::Warning("only http and https addresses are opened, not " + url);
    else if (Window::IsOpen() && SDL_OpenURL(url.c_str()) != 0)
        Log::Warning("opening " + url + " failed: " + SDL_GetError());
}

}   // namespace engine
