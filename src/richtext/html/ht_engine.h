#pragma once

#include "engine/core/asset.h"
#include "richtext/html/ht_device.h"

#include <functional>
#include <span>

namespace richtext {

class HtCompiler;
struct Disposer;

enum class HtLogLevel
{
    Debug,
    Info,
    Warning,
    Error
};

class HtLogger
{
public:
    virtual ~HtLogger() = default;
    virtual void Log(HtLogLevel level, const std::string& message) = 0;
};

/// Puts the texts in place of "{0}", "{1}", ...
std::string HtFormatTexts(std::string_view format, std::span<const std::string> texts);
/// The same for texts, whole numbers, and what has a ToString.
template <class... A>
std::string HtFormat(std::string_view format, const A&... arguments)
{
    [[maybe_unused]] auto toText = []<class T>(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            return std::string(value ? "True" : "False");
        else if constexpr (std::is_integral_v<T>)
            return std::to_string(value);
        else if constexpr (std::is_constructible_v<std::string, T>)
            return std::string(value);
        else
            return value.ToString();
    };
    return HtFormatTexts(format, std::vector<std::string>{toText(arguments)...});
}

/// The settings of the HTML engine. Main thread only.
///
/// Until others are registered, the logger writes to the console, and so does the device, whose characters are half as
/// wide as high and whose pictures are 32 x 32.
struct HtEngine
{
    /// Out of its pool, see ht_compiler.h.
    static std::unique_ptr<HtCompiler, Disposer> GetCompiler();

    static HtDevice& Device();
    /// Tells the present one OnRelease. Null stands for a new default device.
    static void RegisterDevice(std::shared_ptr<HtDevice> device);
    /// Null stands for the console.
    static void RegisterLogger(std::shared_ptr<HtLogger> logger);

    template <class... A>
    static void Log(HtLogLevel level, std::string_view format, const A&... arguments)
    {
        Logger().Log(level, HtFormat(format, arguments...));
    }
    static HtLogger& Logger();

    inline static HtColor DefaultColor = HtColor::RGBA(255, 255, 255);
    inline static HtColor LinkHoverColor = HtColor::RGBA(0, 0, 255);
    inline static float LinkPressedFactor = 0.6f;                   // times a link's colour
    inline static std::string LinkFunctionName = "onLinkClicked";   // the message that a clicked link sends
    inline static std::string DefaultFontFace = "default";
    inline static int DefaultFontSize = 16;
    /// For the device: loads the template of a font or an atlas. Without it they are built-in resources.
    inline static std::function<engine::AssetRef<engine::Asset>(const std::string& path)> m_loadRes;
};

}   // namespace richtext
