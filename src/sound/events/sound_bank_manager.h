#pragma once

#include "engine/core/classes/class_record.h"

namespace sound {

struct SoundBasePathGetter
{
    /// The folder of this platform's banks below "Audio/GeneratedSoundBanks".
    static std::string GetPlatformName() { return "Android"; }
    /// Where the shipped banks lie.
    static std::string ShippedFolder();
};

/// Finds the files of sound banks, gives them to the sound engine, and counts who wants them.
///
/// Bank "x" is the file "x.bnk" in the writable asset folder, where updates put it; else, also when that one can't be
/// read, the shipped one. A bank that is missing or damaged logs an error, and is counted all the same.
/// Any thread may load and unload; the engine then hears of it in the next frame.
class SoundBankManager
{
public:
    static void Describe(engine::ClassRecord<SoundBankManager>& c);

    static void LoadBank(const std::string& name);
    /// The bank goes with its last reference. A name that isn't loaded does nothing.
    static void UnloadBank(const std::string& name);

    // Main thread only.

    /// Loads the initialisation bank, "Init", the first time; it may be missing. To be called before a post.
    static void Initialize();
    /// Reads all banks from their files again, which stops their sounds. The counts stay.
    static void ReloadAllBanksAfterAudioUpdated();
};

}   // namespace sound
