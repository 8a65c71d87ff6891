#pragma once

#include "client/lua/script_registry.h"

// What the scripts' table GameUtil offers of the network, beside the session hub. One source file each, of that name.
namespace net {

void DescribeGameData(client::ScriptRegistry& r);
void DescribeSelfDefinedData(client::ScriptRegistry& r);
void DescribeServerTime(client::ScriptRegistry& r);
void DescribeProtocolRecording(client::ScriptRegistry& r);

}   // namespace net
