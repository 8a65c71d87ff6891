/*
 * Keeps a counted list of wanted banks and makes the sound engine match it. LoadBank and
 * UnloadBank change the list under the mutex, and only the first and the last reference go on to
 * ApplyBank. That step moves to the main thread if needed, and then acts on the list as it is at
 * that time, not on the request that led to it. The bank "Init" stands apart: Initialize reads it
 * ahead of the others, and counting never unloads it.
 */
#include "sound/events/sound_bank_manager.h"

#include "engine/audio/events/sound_engine.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "script/entry_point_settings.h"

#include <algorithm>

namespace sound {

using namespace engine;

namespace {

constexpr const char* initBank = "Init";

struct BankHandle
{
    std::string name;
    int references = 0;
};

struct BankRegistry
{
    std::recursive_mutex mutex;        // scripts hear of a logged error, and may load a bank
    std::vector<BankHandle> handles;   // in the order of loading
    bool isInitialized = false;

    // The caller holds the mutex; adding or erasing a bank may make the iterator invalid.
    auto Find(const std::string& name) { return std::ranges::find(handles, name, &BankHandle::name); }
};

BankRegistry& Banks()
{
    // Never deleted, so that calls during the program's exit still find it.
    static auto& registry = *new BankRegistry;
    return registry;
}

void ReadBank(const std::string& name)
{
    if (!IsSafePath(name))
        return Log::Error("sound bank \"" + name + "\": a name within the asset folder expected");
    bool isThere = false;
    for (const std::string& folder : {script::EntryPointSettings::AssetsPath, SoundBasePathGetter::ShippedFolder()}) {
        const std::string path = folder + "/" + name + ".bnk";
        if (!File::Exists(path))
            continue;
        // Tells a damaged bank, whose error is logged below, from a missing one.
        isThere = true;
        try {
            return SoundEngine::LoadBank(name, File::ReadAll(path));
        } catch (const std::exception& error) {
            Log::Error("sound bank " + path + ": " + error.what());
        }
    }
    if (!isThere && name != initBank)
        Log::Error("sound bank \"" + name + "\": there is no file " + name + ".bnk");
}

/// Brings the engine in line with the registry.
void ApplyBank(const std::string& name)
{
    if (!MainThread::IsCurrent())
        return MainThread::Post([name] { ApplyBank(name); });
    SoundBankManager::Initialize();
    if (name == initBank)
        return;
    const std::lock_guard lock(Banks().mutex);
    // If another thread loads and unloads a bank before the main thread gets here, both posted
    // calls find no entry, and nothing is read.
    if (Banks().Find(name) == Banks().handles.end())
        SoundEngine::UnloadBank(name);
    else if (!SoundEngine::IsBankLoaded(name))
        ReadBank(name);
}

}   // namespace

std::string SoundBasePathGetter::ShippedFolder()
{
    return AppFolders::Instance().assets + "/Audio/GeneratedSoundBanks/" + GetPlatformName();
}

void SoundBankManager::Describe(ClassRecord<SoundBankManager>& c)
{
    c.Static("ReloadAllBanksAfterAudioUpdated", &ReloadAllBanksAfterAudioUpdated);
}

void SoundBankManager::Initialize()
{
    // Set before reading, so a failed "Init" isn't tried again at every post, and a script that
    // hears of a logged error can't start the reading a second time.
    if (!std::exchange(Banks().isInitialized, true))
        ReadBank(initBank);
}

void SoundBankManager::LoadBank(const std::string& name)
{
    const std::lock_guard lock(Banks().mutex);
    if (const auto handle = Banks().Find(name); handle != Banks().handles.end()) {
        ++handle->references;
        return;
    }
    // Listed first, since ApplyBank reads only banks that are listed.
    Banks().handles.push_back({name, 1});
    ApplyBank(name);
}

void SoundBankManager::UnloadBank(const std::string& name)
{
    const std::lock_guard lock(Banks().mutex);
    const auto handle = Banks().Find(name);
    // 2 references become 1 and the bank stays; 1 becomes 0 and it goes.
    if (handle == Banks().handles.end() || --handle->references > 0)
        return;
    Banks().handles.erase(handle);
    ApplyBank(name);
}

void SoundBankManager::ReloadAllBanksAfterAudioUpdated()
{
    const std::lock_guard lock(Banks().mutex);
    // A copy, as a script that hears of an error may change the list during the loops. ApplyBank
    // asks the real list, so a bank released meanwhile isn't read again.
    const std::vector<BankHandle> handles = Banks().handles;
    for (const BankHandle& handle : handles)
        SoundEngine::UnloadBank(handle.name);
    SoundEngine::UnloadBank(initBank);
    Banks().isInitialized = false;
    Initialize();
    for (const BankHandle& handle : handles)
        ApplyBank(handle.name);
}

}   // namespace sound
