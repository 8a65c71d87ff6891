/*
 * Gathers what the device tells about itself and hands it to scripts through the table in
 * Describe. Some answers come straight back from the Android side or the engine, each Android
 * question with a fallback for when nothing is told. The battery level arrives by a message that
 * fills a field, and UpdateBattery returns that field. Notch data can come either way, and both
 * ways end in TakeNotch, which writes the static fields shared by all instances. The outside
 * address is read from a web page while the caller waits.
 */
#include "foundation/platform/system_info_bridge.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/device/android.h"
#include "engine/device/network.h"
#include "engine/web/web_stream.h"
#include "script/entry_point_settings.h"

#include <chrono>

namespace foundation {

namespace {

constexpr int IPv4Family = 2;
// Checked before each read of at most 1024 bytes, so the text can pass it by less than one buffer.
// It ends the reading of a page that goes on without a closing bracket.
constexpr std::size_t longestAddressPage = 64 * 1024;

/// `answered` begins the line of the log.
void TakeNotch(const std::string& text, const char* answered)
{
    // "1_80" gives separator 1 and the pieces "1" and "80". Without a "_" the separator is the
    // text's length: npos itself would wrap to 0 when 1 is added, and the height would be read
    // from the start. The second clamp keeps substr from starting beyond the end, where it throws.
    const std::size_t separator = std::min(text.find('_'), text.size());
    const std::optional<int> flag = ParseInt(text.substr(0, separator));
    const std::optional<int> height = ParseInt(text.substr(std::min(separator + 1, text.size())));
    // Both numbers are checked before either static field is written, so a malformed text leaves
    // the former values in place.
    if (!flag || !height)
        throw std::invalid_argument("a notch such as 1_80 expected, came \"" + text + '"');
    SystemInfoBridge::HASNOTCH = *flag == 1;
    SystemInfoBridge::NOTCH_HEIGHT = *height;
    Log::Message(answered + std::to_string(*flag) + " " + std::to_string(*height));
}

/// The page's text up to its first closing bracket; "" without one. The game stands still meanwhile, so the whole page
/// has the time that a stream gives to its headers only.
std::string ReadAddressPage()
{
    constexpr int milliseconds = 5000;
    // One deadline is fixed before the page is opened and covers all reads together. Time used up
    // by one read is missing for the next.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
    WebStream page(script::EntryPointSettings::externalAddressPage,
                   {.timeout = milliseconds, .isCanceled = [=] { return std::chrono::steady_clock::now() >= deadline; }});
    std::string text;
    char buffer[1024];
    while (text.size() < longestAddressPage) {
        const std::size_t count = page.Read(buffer, sizeof(buffer));
        text.append(buffer, count);
        // Searched before the end of the page is considered, so a bracket in the last piece still
        // counts. The opening bracket stays in the result; GetExtenalIpAddress_0 cuts it off.
        const std::size_t end = text.find(']');
        if (end != std::string::npos)
            return text.substr(0, end);
        if (count == 0)
            break;
    }
    return {};
}

}   // namespace

void SystemInfoBridge::Describe(ClassRecord<SystemInfoBridge>& c)
{
    c.Field("timestamp", &SystemInfoBridge::timestamp).Field("battery", &SystemInfoBridge::battery);
    c.Field("netStatus", &SystemInfoBridge::netStatus);
    c.Field("ANDROID_VERSION", &SystemInfoBridge::ANDROID_VERSION).Field("IOS_VERSION", &SystemInfoBridge::IOS_VERSION);
    c.StaticField("HASNOTCH", &HASNOTCH).StaticField("NOTCH_HEIGHT", &NOTCH_HEIGHT);

    c.Method("UpdateTime", &SystemInfoBridge::UpdateTime).Method("UpdateBattery", &SystemInfoBridge::UpdateBattery);
    c.Method("UpdateNetwork", &SystemInfoBridge::UpdateNetwork);
    c.Method("GetSystemVersion", &SystemInfoBridge::GetSystemVersion);
    c.Method("OnGetBattery", &SystemInfoBridge::OnGetBattery).Method("OnCheckNotch", &SystemInfoBridge::OnCheckNotch);
    c.Static("GetNotchInfo", &GetNotchInfo).Static("GetHostIp", &GetHostIp).Static("GetChannelId", &GetChannelId);
    c.Static("GetIPv6", &GetIPv6).Static("getIPType", &getIPType);
    c.Static("GetExtenalIpAddress_0", &GetExtenalIpAddress_0);
}

double SystemInfoBridge::UpdateTime()
{
    timestamp = static_cast<double>(Time::WallClock());
    return timestamp;
}

int SystemInfoBridge::UpdateBattery()
{
    // Only asks. The level returned below is the one that OnGetBattery stored last, or 100 as long
    // as no answer has come.
    Android::Call({.name = "getBatteryLevel"});
    return battery;
}

void SystemInfoBridge::OnGetBattery(const std::string& param)
{
    // A text that is no number sets the level to 0 and doesn't keep the former one.
    battery = ParseInt(param).value_or(0);
}

int SystemInfoBridge::UpdateNetwork()
{
    netStatus = static_cast<int>(FindNetworkReach());
    return netStatus;
}

int SystemInfoBridge::GetSystemVersion()
{
    return Android::Ask({.name = "getSystemVersion"}, 1);
}

void SystemInfoBridge::GetNotchInfo()
{
    const std::string answer = Android::Ask({.name = "HasNotch"}, std::string());
    // An empty answer leaves HASNOTCH and NOTCH_HEIGHT as they are. A malformed one throws out of
    // this method to the caller.
    if (!answer.empty())
        TakeNotch(answer, "GetNotchInfo with return :");
}

void SystemInfoBridge::OnCheckNotch(const std::string& param)
{
    TakeNotch(param, "on check notch :");
}

std::string SystemInfoBridge::GetHostIp()
{
    return Android::Ask({.name = "getIPAddress"}, std::string("0.0.0.0"));
}

std::string SystemInfoBridge::GetChannelId()
{
    const std::string id = Android::Ask({.name = "getChannelId"}, std::string());
    if (id.empty())
        return "100001";
    Log::Message("GetChannelId :" + id);
    return id;
}

std::string SystemInfoBridge::GetIPv6(std::string_view mHost, std::string_view /*mPort*/)
{
    return std::string(mHost) + "&&ipv4";   // no server is reached in another way
}

std::tuple<std::string, int> SystemInfoBridge::getIPType(const std::string& serverIp,
                                                         const std::string& /*serverPorts*/)
{
    return {serverIp, IPv4Family};
}

std::string SystemInfoBridge::GetExtenalIpAddress_0()
{
    // The caller gets a text in every one of these cases: a stream that throws a standard
    // exception and a page without brackets both end in a warning and the fixed text at the end.
    try {
        const std::string text = ReadAddressPage();
        const std::size_t start = text.find('[');
        if (start != std::string::npos)
            return text.substr(start + 1);
        Log::Warning("the page with the external address shows none");
    } catch (const std::exception& error) {
        Log::Warning(std::string("the page with the external address: ") + error.what());
    }
    return "未获取到外网ip";
}

}   // namespace foundation
