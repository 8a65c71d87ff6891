/*
 * Registers functions for files, folders and meshes in a table for scripts, most of them thin
 * adapters over other classes.
 */
#include "engine/files/file.h"
#include "engine/render/meshes/combine.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "resources/afile_wrapper.h"
#include "resources/script_functions.h"

#include <filesystem>

namespace resources {

using namespace script;

namespace {

void CreateDirectoryForFile(std::string_view path)
{
    std::error_code ignored;
    // For "a/b/c.txt" this creates "a/b" with missing parents. Errors are dropped, so the caller
    // isn't told that a folder couldn't be made.
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
}

bool HasDebugPath()
{
    return Folder::Exists(AFileWrapper::PckDebugDir) || Folder::Exists(foundation::StreamingAssetHelper::DebugDir());
}

void CombineIntoMesh(Arguments& in, Results&)
{
    // A missing argument and an object that As doesn't give as a Mesh end in the same error,
    // before the parts are read.
    const ObjectRef* object = in.Find(1);
    Mesh* target = object ? object->As<Mesh>() : nullptr;
    if (!target)
        throw std::invalid_argument("nullobj call");
    CombineMeshes(in.Read<std::vector<MeshPart>>(2), *target);
}

}   // namespace

void DescribeContentFunctions(FunctionTable& gameUtil)
{
    // Functions that report failure by an empty optional, such as ReadFileAllContent, don't raise
    // for an unreadable file.
    gameUtil
        .Function("ReadFileAllContent", &AFileWrapper::af_ReadFileAllBytes, {"string"},
                  "ReadFileAllContent: #{} param must be {word}")
        .Function("DeleteFile", &File::Delete, {"string"})
        .Function("CreateDirectoryForFile", CreateDirectoryForFile, {"string"})
        .Function("HasDebugPath", HasDebugPath)
        .Function("gifConvertPng", &AFileWrapper::gifConvertPng)
        .Function("CombineMeshes", CombineIntoMesh)
        .Function("StaticBatching", &foundation::ECOzmicHelper::StaticBatching);
}

}   // namespace resources
