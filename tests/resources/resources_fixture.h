/*
 * Base for tests that need game files, engine frames and the log. The constructor points the
 * engine at a temporary folder and empties the log. Put, PutText and Packaged make the files,
 * RunFrames and RunUntil let the engine work, and Logged hands over what was said meanwhile. The
 * log belongs to the whole process and is guarded by a lock, since other threads write to it too.
 */
#pragma once

#include "engine/assets/bundle_writer.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "resources/afile_wrapper.h"
#include "resources/packaged/ec_asset_bundle_header.h"
#include "resources/resources.h"
#include "script/engine/engine_classes.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <mutex>
#include <thread>

namespace resources {

using namespace engine;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

/// Frames in real time, a folder of game files, and the log of all threads.
class ResourcesFixture : public testing::Test
{
protected:
    ResourcesFixture()
    {
        // A static initialiser runs once however many tests the process holds, so the classes are
        // described a single time and the recorder stays in place.
        [[maybe_unused]] static const bool described = [] {
            script::DescribeEngine(script::ScriptRegistry::Instance());
            DescribeResources(script::ScriptRegistry::Instance());
            Log::SetEcho(false);
            Log::SetRecorder([](LogKind, std::string_view text) {
                std::lock_guard lock(m_logLock);
                m_log.append(text).append("\n");
            });
            return true;
        }();
        // Drops what an earlier test left, which would otherwise show up in this one.
        Logged();
        AppFolders::Instance().persistent = folder;
        Folder::Create(folder);
        AFileWrapper::af_SetBaseDir(folder);
    }
    ~ResourcesFixture() override
    {
        // The readers have to end before the folder goes, as they may still be at work on its
        // files.
        if (GameObject* readers = Scene::Find("FileLoader"))
            DestroyNow(readers);   // waits for them
        Folder::Delete(folder);
    }

    static void RunFrames(int count)
    {
        for (; count > 0; --count)
            Frame::Run(1.0 / 60);
    }
    static void RunUntil(const std::function<bool()>& isDone)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        // The condition is tested before the first frame, so nothing runs if it holds already.
        // After 60 seconds the exception ends a test that would otherwise hang.
        while (!isDone()) {
            if (std::chrono::steady_clock::now() > end)
                throw std::runtime_error("it doesn't end");
            RunFrames(1);
            std::this_thread::yield();
        }
    }
    /// Since the last call.
    static std::string Logged()
    {
        std::lock_guard lock(m_logLock);
        return std::exchange(m_log, {});
    }

    /// A packaged asset file.
    static std::string Packaged(const std::string& path, const ECAssetBundleHeader& header,
                                const std::vector<PlainAsset>& assets)
    {
        std::string file;
        header.Save(file);
        return file + WriteBundle(path, assets);
    }
    void Put(const std::string& path, const std::string& bytes) const
    {
        // Makes the parent folders first, so a test can name a nested path such as
        // in/Maps/Floor.bytes at once.
        Folder::Create(std::filesystem::path(folder + "/" + path).parent_path());
        File::Write(folder + "/" + path, bytes);
    }
    /// A TextAsset that holds its own path.
    void PutText(const std::string& path, const std::vector<std::string>& dependencies = {},
                 BundleOption option = {}) const
    {
        ECAssetBundleHeader header{.option = static_cast<int>(option)};
        // The empty name marks a plain dependency, unlike the named textures of a material.
        for (const std::string& dependency : dependencies)
            header.deps.push_back({"", dependency});
        Put(path, Packaged(path, header, {{"text", "TextAsset", {{"text", path}}}}));
    }

    /// The same all through a process, like the bundle cache in it.
    const std::string folder = testing::TempDir() + "resources-" + std::to_string(getpid());

private:
    inline static std::mutex m_logLock;
    inline static std::string& m_log = *new std::string;   // readers may log while the program ends
};

}   // namespace resources
