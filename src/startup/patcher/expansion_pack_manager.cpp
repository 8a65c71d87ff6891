#include "startup/patcher/expansion_pack_manager.h"

#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "engine/maths/numbers.h"
#include "foundation/start_up_object.h"
#include "startup/patcher/patcher.h"

#include <algorithm>
#include <cassert>
#include <filesystem>

namespace startup {

using engine::File;
using engine::Log;
using resources::DownloadTaskInfo;
using resources::DownloadTaskStatus;

namespace {

std::mutex instanceLock;
auto& theManager = *new std::shared_ptr<ExpansionPackManager>;

}   // namespace

ExpansionPackManager& ExpansionPackManager::Instance()
{
    const std::lock_guard lock(instanceLock);
    if (!theManager) {
        assert(engine::MainThread::IsCurrent());
        theManager.reset(new ExpansionPackManager);
    }
    return *theManager;
}

void ExpansionPackManager::Release()
{
    const std::lock_guard lock(instanceLock);
    theManager.reset();
}

ExpansionPackManager::ExpansionPackManager()
    : m_assetsPath(foundation::EntryPointParam::AssetsPath()), m_downloadManager(GetDownloadTempDir())
{
    m_downloadManager.TaskEndEvent.Add([this](const DownloadTaskInfo& task) { OnDownloadTaskEnd(task); });
    for (const ExpansionPackInfo& pack : foundation::PlatformConfig::GetExpansionPackInfoList()) {
        if (engine::IsSafeName(pack.id) && engine::IsSafeName(pack.md5))
            m_allInfo.push_back(pack);
        else
            Log::Error("expansion pack \"" + pack.id + "\": its id and its MD5 must be file names");
    }
    LoadRecord();
    for (const ExpansionPackInfo& pack : m_allInfo) {
        if (!m_packRecordMap.contains(pack.id))
            m_downloadManager.AddTask(pack.md5, pack.url);
    }
}

const ExpansionPackInfo* ExpansionPackManager::FindPackInfo(const std::string& packId) const
{
    const auto found = std::ranges::find(m_allInfo, packId, &ExpansionPackInfo::id);
    return found == m_allInfo.end() ? nullptr : &*found;
}

ExpansionPackStateType ExpansionPackManager::GetPackStateType(const std::string& packId) const
{
    if (!FindPackInfo(packId))
        return ExpansionPackStateType::Missing;
    const std::lock_guard lock(m_lock);
    const auto record = m_packRecordMap.find(packId);
    if (record == m_packRecordMap.end())
        return ExpansionPackStateType::None;
    if (record->second == ExpansionPackRecordState::Downloaded)
        return ExpansionPackStateType::Downloaded;
    if (record->second == ExpansionPackRecordState::Installed)
        return ExpansionPackStateType::Installed;
    throw std::runtime_error("should not get here");
}

bool ExpansionPackManager::StartDownload(const std::string& packId)
{
    if (GetPackStateType(packId) != ExpansionPackStateType::None)
        return false;
    // A pack that has lost its record has no task, or a finished one.
    const ExpansionPackInfo& pack = *FindPackInfo(packId);
    if (m_downloadManager.AddTask(pack.md5, pack.url).status == DownloadTaskStatus::Finished) {
        m_downloadManager.RemoveTask(pack.md5);
        m_downloadManager.AddTask(pack.md5, pack.url);
    }
    const bool isStarted = m_downloadManager.StartTask(pack.md5);
    // Or that task had only just finished, and its file has arrived meanwhile.
    if (isStarted && GetPackStateType(packId) != ExpansionPackStateType::None)
        m_downloadManager.PauseTask(pack.md5);
    return isStarted;
}

bool ExpansionPackManager::StopDownload(const std::string& packId)
{
    const ExpansionPackInfo* pack = FindPackInfo(packId);
    return pack && m_downloadManager.PauseTask(pack->md5);
}

std::optional<DownloadTaskInfo> ExpansionPackManager::GetDownloadingInfo(const std::string& packId) const
{
    const ExpansionPackInfo* pack = FindPackInfo(packId);
    return pack ? m_downloadManager.FindTask(pack->md5) : std::nullopt;
}

void ExpansionPackManager::OnDownloadTaskEnd(const DownloadTaskInfo& task)
{
    const auto pack = std::ranges::find(m_allInfo, task.md5, &ExpansionPackInfo::md5);
    if (pack == m_allInfo.end())
        return;
    const bool success = task.status == DownloadTaskStatus::Finished && TakeDownloadedFile(pack->id, task.localPath);
    if (success) {
        m_downloadManager.PauseTask(task.md5);   // in case StartDownload came between the task's end and the record
        SaveRecord();
    }
    foundation::MainThreadTask::RunAsync([manager = weak_from_this(), end = DownloadEndEventArgs{pack->id, success}] {
        if (const auto self = manager.lock())
            self->DownloadEndEvent(end);
    });
}

bool ExpansionPackManager::TakeDownloadedFile(const std::string& packId, const std::string& path)
{
    try {
        const std::lock_guard lock(m_lock);
        CreateDirectoryForFile(MakePackFilePath(packId));
        std::filesystem::rename(path, MakePackFilePath(packId));
        m_packRecordMap[packId] = ExpansionPackRecordState::Downloaded;
        return true;
    } catch (const std::system_error& error) {
        Log::Exception(error);
        return false;
    }
}

void ExpansionPackManager::StartInstallPackInGame(const std::string& packId)
{
    if (script::EntryPointSettings::SepFile)
        return Log::Error("Cannot install expansion pack while SepFile option is on");
    if (GetInstallingPackid() || GetPackStateType(packId) != ExpansionPackStateType::Downloaded)
        return;
    const std::lock_guard lock(m_lock);
    m_installingPackId = packId;
    foundation::MainThreadTask::RunAsync(Patcher::installExpansionPackInGame(packId));
}

std::optional<std::string> ExpansionPackManager::GetInstallingPackid() const
{
    const std::lock_guard lock(m_lock);
    return m_installingPackId;
}

void ExpansionPackManager::EndInstallation(const std::string& packId)
{
    if (GetInstallingPackid().value_or(packId) != packId)
        Log::Error("OnInstallSucceeded get wrong packId: " + packId);
    const std::lock_guard lock(m_lock);
    m_installingPackId.reset();
}

void ExpansionPackManager::OnInstallSucceeded(const std::string& packId)
{
    EndInstallation(packId);
    {
        const std::lock_guard lock(m_lock);
        m_packRecordMap[packId] = ExpansionPackRecordState::Installed;
    }
    if (!SaveRecord() || !engine::Folder::Exists(GetDownloadedDir()))
        return;
    for (const std::string& file : engine::Folder::Files(GetDownloadedDir())) {
        const ExpansionPackStateType state = GetPackStateType(std::filesystem::path(file).filename());
        if (state == ExpansionPackStateType::Installed || state == ExpansionPackStateType::Missing)
            File::Delete(file);
    }
}

void ExpansionPackManager::DiscardDownloadedPack(const std::string& packId)
{
    if (GetPackStateType(packId) != ExpansionPackStateType::Downloaded)
        return;
    engine::RunLogged([&] { File::Delete(MakePackFilePath(packId)); });
    {
        const std::lock_guard lock(m_lock);
        m_packRecordMap.erase(packId);
    }
    SaveRecord();
}

bool ExpansionPackManager::ClearInstalledExpansionPack()
{
    {
        const std::lock_guard lock(m_lock);
        std::erase_if(m_packRecordMap,
                      [](const auto& record) { return record.second == ExpansionPackRecordState::Installed; });
    }
    return SaveRecord();
}

void ExpansionPackManager::CreateDirectoryForFile(const std::string& filePath)
{
    engine::Folder::Create(std::filesystem::path(filePath).parent_path());
}

bool ExpansionPackManager::LoadRecord()
{
    std::unique_lock lock(m_lock);
    m_packRecordMap.clear();
    if (!File::Exists(GetRecordFilePath()))
        return true;
    try {
        pugi::xml_document document;
        for (const pugi::xml_node item : engine::ParseXml(document, File::ReadAll(GetRecordFilePath())).children()) {
            if (item.type() != pugi::node_element)
                continue;
            const std::optional<int> state = engine::ParseInt(engine::RequireAttribute(item, "state"));
            if (!state)
                throw std::runtime_error("a number expected as the state of an item");
            m_packRecordMap[engine::RequireAttribute(item, "id")] = static_cast<ExpansionPackRecordState>(*state);
        }
        return true;
    } catch (const std::runtime_error& error) {
        m_packRecordMap.clear();
        lock.unlock();
        Log::Error(GetRecordFilePath() + ": " + error.what());
        return false;
    }
}

std::string ExpansionPackManager::RecordText() const
{
    const std::lock_guard lock(m_lock);
    if (m_packRecordMap.empty())
        return "<expansion_pack_record/>\n";
    std::string text = "<expansion_pack_record>\n";
    for (const auto& [id, state] : m_packRecordMap)
        text +=
            "<item id=\"" + engine::EscapeXml(id) + "\"\nstate=\"" + std::to_string(static_cast<int>(state)) + "\"/>\n";
    return text + "</expansion_pack_record>\n";
}

bool ExpansionPackManager::SaveRecord()
{
    try {
        const std::lock_guard lock(m_saveLock);   // or the older of two texts could be written last
        CreateDirectoryForFile(GetRecordFilePath());
        File::Write(GetRecordFilePath(), RecordText());
        return true;
    } catch (const std::system_error& error) {
        Log::Exception(error);
        return false;
    }
}

}   // namespace startup
