#include "resources/resources.h"

#include "resources/streaming_asset_helper.h"

namespace resources {

void DescribeResources(client::ScriptRegistry& r)
{
    r.Class<StreamingAssetHelper>();
}

}   // namespace resources
