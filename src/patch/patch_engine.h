#pragma once

#include "patch/version_info.h"

#include <optional>

// The patch engine: brings the writable asset folder to the server's version. docs/updates.md tells the whole way.
//
// The client registers its callbacks once and calls Patcher_init. Then it runs stages, one at a time, on a thread of
// its own, on which the callbacks are called too. Queries and Patcher_cancelOperation may come from any thread. A stage
// never throws: it returns Fail, and has set the error text.
namespace patch {

enum class ErrorCode : std::int32_t
{
    OK = 0,
    Fail = 1,
    Cancel = 2,
    Restart = 3   // run the stages again from the first
};

enum class UpdateStage : std::int32_t
{
    None = 0,
    CheckLocalVersion = 1,
    CheckServerVersion = 2,
    Update = 3,
    Defrag = 4
};

enum class MessageBoxType : std::int32_t
{
    None = 0,   // no button
    OK = 1,
    YES_NO = 2,
    OK_CANCEL = 3
};

enum class MessageBoxResult : std::int32_t
{
    None = 0,
    OK = 1,
    YES = 2,
    NO = 3,
    CANCEL = 4
};

struct PatcherConfig
{
    VersionInfo minimumVersion;          // the lowest that the program accepts; invalid when none is known
    VersionInfo resBaseVersion;          // of the shipped resources
    bool resBaseCanDowngrade = false;    // not used: shipped resources never replace newer ones
    std::string resBasePath;             // where they are copied to, unless it begins with "assets://"
    std::string resourcePath;            // the writable asset folder
    std::string previewPath;             // not used: there are no preview packs
    std::string cachePath;               // of the bundle cache
    std::string stringTableContent;      // a StringTable for the engine's status texts and questions
    std::string packext;                 // ending of the archives, with its dot
    std::string project;                 // index and archives must name it
    std::string address;                 // of the server
    std::string importantlist;           // not used
    std::string packdownloadurl;         // when set, stands for `address` where archives are fetched
    std::string newVersionFromDirInfo;   // the index, when the client has it already
    bool previewSwitch = false;          // not used
};

/// How a download tells the engine about itself, through the five functions below. Null members are skipped.
struct DownloadFileCallback
{
    enum Error_code
    {
        ERR_CREATE_FILE = 4,
        ERR_UNKNOWN = 7
    };

    void (*OnFileStart)(void* param, std::int64_t totalSize) = nullptr;   // -1 when the server doesn't tell
    void (*OnFileDone)(void* param) = nullptr;
    bool (*OnProgressChange)(void* param, std::int64_t finishedSize) = nullptr;   // false: stop
    void (*OnRetError)(void* param, int errorCode) = nullptr;                     // an Error_code
    void (*OnNetError)(void* param, int failure, int httpStatus) = nullptr;       // an engine::WebFailure
};

void Patcher_downloadFile_callOnFileStart(const DownloadFileCallback& callback, void* param, std::int64_t totalSize);
void Patcher_downloadFile_callOnFileDone(const DownloadFileCallback& callback, void* param);
bool Patcher_downloadFile_callOnProgressChange(const DownloadFileCallback& callback, void* param, std::int64_t size);
void Patcher_downloadFile_callOnRetError(const DownloadFileCallback& callback, void* param, int errorCode);
void Patcher_downloadFile_callOnNetError(const DownloadFileCallback& callback, void* param, int failure, int status);

using FileVisitor = void (*)(void* userdata, const std::string& path);
void Patcher_forEachFile_callCallback(FileVisitor pfunc, void* userdata, const std::string& path);

/// What the engine asks of the client. All must be set, and none may throw; startup::Patcher tells what each does.
struct PatcherCallbacks
{
    void (*setTotalProgress)(double progress);     // 0 to 1
    void (*setCurrentProgress)(double progress);   // 0 to 1, of the present download or installation
    void (*setStatusText)(const std::string& text);
    void (*setErrorText)(const std::string& text);
    void (*forEachFile)(const std::string& dir, void* userdata, FileVisitor pfunc);
    void (*deleteDirectory)(const std::string& dir);
    bool (*downloadFile)(const std::string& url, const std::string& localPath, int timeout, void* callbackParam,
                         DownloadFileCallback callback);
    bool (*downloadFileResumable)(const std::string& url, const std::string& localPath, const std::string& md5,
                                  void* callbackParam, DownloadFileCallback callback);
    bool (*checkDiskFreeSpace)(const std::string& path, std::uint64_t size);
    MessageBoxResult (*popMessageBox)(const std::string& message, MessageBoxType type);
    bool (*needConfirmWirelessDownloading)(bool& canDownload);
    void (*setConfirmWirelessDownloadingResult)(bool canDownload);
    bool (*clearInstalledExpansionPack)();
    bool (*copyResBaseFiles)();
};

// These three while no stage runs.
void Patcher_init_callbacks(const PatcherCallbacks& callbacks);
void Patcher_init(const PatcherConfig& config);
void Patcher_release();

/// Falls back to the shipped resources when the folder has no version, too old a one, or a damaged package.
ErrorCode Patcher_initresource();
/// Downloads and installs patches up to the server's version.
ErrorCode Patcher_autoupdate();
/// Installs one archive, which stays where it is: a patch, or with an id an expansion pack, which leaves the version.
/// `from` and `to` are its share of the total progress; 0 to 1 when they are no numbers.
ErrorCode Patcher_localupdate(const std::string& packPath, const std::optional<std::string>& packId, double from,
                              double to);
/// Checks the CRC of every patched file in the packages. Damage falls back to the shipped resources: Restart.
ErrorCode Patcher_fullcheck();

/// Stages end with Cancel from now on, until Patcher_clearCancel or Patcher_init.
void Patcher_cancelOperation();
void Patcher_clearCancel();
bool Patcher_isCanceled();

UpdateStage Patcher_getUpdateStage();
/// Bytes of all archives of the pending update.
std::int64_t Patcher_getUpdateTotalSize();
/// Invalid while it isn't known.
VersionInfo Patcher_getLocalVersion();
VersionInfo Patcher_getServerVersion();
/// Reads the version file again; without Patcher_init that of the writable package layer.
VersionInfo Patcher_loadLocalVersion();

/// There are no preview packs: both are empty.
std::string Patcher_loadPreviewPackMd5();
std::string Patcher_getServerPreviewPackMd5();

}   // namespace patch
