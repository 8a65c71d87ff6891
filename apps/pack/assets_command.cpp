/*
 * Packs each source asset into a bundle of its own by giving PackSources a callback that turns one
 * asset into the bytes of its file.
 */
#include "command.h"
#include "engine/assets/bundle_file.h"
#include "sources.h"

namespace {

void PackAssets(Command::Arguments arguments)
{
    // The last argument is OUT, and those before it are the folders.
    PackSources(arguments.first(arguments.size() - 1), arguments.back(), engine::BundleEnding,
                [](const SourceAsset& source) {
                    return engine::WriteBundle(source.path, {&source.asset, 1});
                });
}

const Command
    assets("assets", "FOLDER... OUT",
           "Built-in resources: every scene, template, material, mesh and picture below FOLDER becomes an\n"
           "asset at the same place below the folder OUT; other files are copied. Several folders count as one.",
           PackAssets);

}   // namespace
