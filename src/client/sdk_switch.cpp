/*
 * Gives the names of the outside SDKs by number and builds the path of their folder from the data
 * folder.
 */
#include "client/sdk_switch.h"

#include "engine/files/app_folders.h"

namespace client {

const std::map<int, std::string>& SDKSwitch::sdkPathDict()
{
    static const std::map<int, std::string> names{{0, "NoneSDK"}, {1, "ZevanoSDK"}};
    return names;
}

std::string SDKSwitch::SDKRootPath()
{
    return engine::AppFolders::Instance().data + "/../../android_sdk/";
}

}   // namespace client
