#include "ui/routing/picture_functions.h"

#include "engine/assets/picture.h"
#include "engine/device/screen.h"
#include "engine/files/file.h"
#include "engine/render/output/display.h"
#include "engine/web/web_request.h"
#include "foundation/start_up_object.h"
#include "net/bytes/byte_array.h"
#include "script/lua_callback.h"

namespace ui {

using namespace engine;

namespace {

/// In pixels, from the lower left of the screen.
struct ScreenArea
{
    int left, top, width, height;
};

Picture ReadScreen(const ScreenArea& area)
{
    const AssetRef<Texture2D> texture = Make<Texture2D>(area.width, area.height, TextureFormat::RGB24);
    Display::Read(*texture, area.left, area.top);
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(texture->Bytes().data());
    return {area.width, area.height, 3, {bytes, bytes + texture->Bytes().size()}};
}

/// The two source pixels around a target pixel along one side, and the weight of the second.
struct Between
{
    Between(int target, double factor, int size)
        : first(std::min(size - 1, static_cast<int>(target / factor))), second(std::min(size - 1, first + 1)),
          weight(static_cast<float>(target / factor - first))
    {}
    int first;
    int second;
    float weight;
};

Picture ScaleTextureBilinear(const Picture& source, double factor)
{
    // A side that comes out whole must not gain a pixel by the factor's rounding.
    auto scaled = [factor](int side) { return static_cast<int>(std::ceil(side * factor - 1e-9)); };
    Picture target{scaled(source.width), scaled(source.height), source.bytesPerPixel, {}};
    target.pixels.reserve(static_cast<std::size_t>(target.width * target.height * target.bytesPerPixel));
    for (int row = 0; row < target.height; ++row) {
        const Between y(row, factor, source.height);
        for (int column = 0; column < target.width; ++column) {
            const Between x(column, factor, source.width);
            for (int channel = 0; channel < source.bytesPerPixel; ++channel) {
                auto along = [&](int line) {
                    const std::uint8_t* first = source.pixels.data() + line * source.width * source.bytesPerPixel;
                    return Lerp(first[x.first * source.bytesPerPixel + channel],
                                first[x.second * source.bytesPerPixel + channel], x.weight);
                };
                const float value = Lerp(along(y.first), along(y.second), y.weight);
                target.pixels.push_back(static_cast<std::uint8_t>(std::lround(value)));
            }
        }
    }
    return target;
}

Job TakeScreenShot(ScreenArea area, int limit, std::string path, script::LUACALLBACKFUNC callback)
{
    co_await EndOfFrame();
    Picture picture = ReadScreen(area);
    if (const int longest = std::max(area.width, area.height); limit > 0 && limit < longest)
        picture = ScaleTextureBilinear(picture, static_cast<double>(limit) / longest);
    try {
        File::Write(path, EncodePng(picture));
    } catch (const std::system_error& error) {
        Log::Error(std::string("ScreenShot: ") + error.what());
        co_return;
    }
    callback.CallOnce(true, path);
}

bool ScreenShot(int left, int top, int width, int height, int limit, std::optional<std::string> path,
                script::LUACALLBACKFUNC callback)
{
    if (left < 0 || left >= width || top < 0 || top >= height || width > Screen::Width() || height > Screen::Height())
        throw script::CheckError("ScreenShot: size params must valid number");
    if (!path)
        throw script::CheckError("ScreenShot: #6 param must be string");
    if (!callback)
        throw script::CheckError("ScreenShot: #7 param must be function");
    foundation::StartUpObject::Get().StartJob(
        TakeScreenShot({left, top, width, height}, limit, std::move(*path), std::move(callback)));
    return true;
}

Job LoadPictureFile(std::shared_ptr<WebRequest> request, std::string url, script::LUACALLBACKFUNC callback)
{
    co_await NextFrame();   // however fast the file is read, the callback comes after the call
    co_await Done(*request);
    std::shared_ptr<net::ByteArray> bytes;
    if (request->HasFailed())
        Log::Message("download error:True  " + request->Error());
    else
        bytes = std::make_shared<net::ByteArray>(net::ByteArray{request->Body()});
    callback.CallOnce(bytes != nullptr, url, bytes);
}

bool LoadTexture(std::string path, script::LUACALLBACKFUNC callback)
{
    const std::string url = "file://" + path;
    std::shared_ptr<WebRequest> request;
    try {
        request = WebRequest::Get(url);
    } catch (const std::invalid_argument& error) {
        Log::Warning(error.what());
        return false;
    }
    if (!callback)
        throw script::CheckError("LoadTexture: #2 param must be function");
    foundation::StartUpObject::Get().StartJob(LoadPictureFile(std::move(request), url, std::move(callback)));
    return true;
}

}   // namespace

void DescribePictureFunctions(script::FunctionTable& util)
{
    util.Function("ScreenShot", ScreenShot);
    util.Function("LoadTexture", LoadTexture, {"string"}, "LoadTexture: #{} param must be {word}");
}

}   // namespace ui
