#include "foundation/log/common_ftp.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/files/text.h"

namespace foundation {

using namespace engine;

namespace {

void MakeDir(const FtpServer& server, const std::string& dir)
{
    Log::Message("create dir:" + dir);
    try {
        MakeFtpFolder(server, dir);
    } catch (const std::exception&) {
        // It is there since the first upload. Where something else is wrong, the upload tells.
    }
}

}   // namespace

bool CommonFTP::UploadFile(const FtpServer& server, const std::string& localPath, const std::string& guid,
                           const std::string& accountHash)
{
    const std::string deviceDir = "client/logs/" + guid;
    const std::string dir = deviceDir + "/" + accountHash;
    MakeDir(server, deviceDir);
    MakeDir(server, dir);
    Log::Message("UploadFiles " + localPath);
    // Minutes and seconds come twice, at last without their zeros: the server's tools read it so.
    const std::string path = dir + "/" + Time::LocalText("%Y%m%d%H%M%S%-M%-S") + ".log";
    Log::Message("UploadFiles uri = ftp://" + server.host + "/" + path);
    try {
        StoreFtpFile(server, path, localPath);
        File::Delete(localPath);
        return true;
    } catch (const std::exception& exception) {
        Log::Warning(std::string("UploadFiles failed: ") + exception.what());
        return false;
    }
}

std::string CommonFTP::AccountHash(const std::string& account)
{
    const std::string units = EncodeText(account, "UTF-16LE");
    auto byte = [&](std::size_t i) { return std::uint32_t{static_cast<std::uint8_t>(units[i])}; };
    std::uint32_t sums[] = {5381, 5381};   // of every other unit
    for (std::size_t i = 0; i < units.size(); i += 2) {
        const std::uint32_t unit = byte(i) | byte(i + 1) << 8;
        if (unit == 0)
            break;
        std::uint32_t& sum = sums[i / 2 % 2];
        sum = sum * 33 ^ unit;
    }
    return "hc" + std::to_string(static_cast<std::int32_t>(sums[0] + sums[1] * 1566083941));
}

}   // namespace foundation
