/*
 * Registers this folder's classes for scripts, then has three functions add to the GameUtil table,
 * one each for loading, content and memory.
 */
#include "resources/resources.h"

#include "resources/download_videos.h"
#include "resources/export_data.h"
#include "resources/loading/file_loader.h"
#include "resources/script_functions.h"
#include "resources/task_queue.h"

namespace resources {

void DescribeResources(script::ScriptRegistry& r)
{
    // Classes are registered before the functions are described.
    r.Class<TaskQueueBehaviour>().Class<FileLoader>().Class<DownLoadVideos>();
    r.Class<TextureSizeData>().Class<TextureSizeExportData>().Class<PrefabABPath>();
    DescribeLoadingFunctions(r.Table("GameUtil"));
    DescribeContentFunctions(r.Table("GameUtil"));
    DescribeMemoryFunctions(r.Table("GameUtil"));
}

}   // namespace resources
