/*
 * Registers the asset classes and gives two jobs their phase of the frame: finishing loads in
 * Messages, sweeping assets in Destroy.
 */
#include "engine/assets/assets.h"

#include "engine/assets/asset_library.h"
#include "engine/assets/bundle.h"
#include "engine/assets/template.h"
#include "engine/assets/text_asset.h"
#include "engine/core/frame.h"

namespace engine {

void DescribeAssets(Registry& registry)
{
    registry.Class<TextAsset>().Class<Template>();
    Frame::On(Phase::Messages, Bundle::RunLoads);
    Frame::On(Phase::Destroy, AssetLibrary::RunSweep);
}

}   // namespace engine
