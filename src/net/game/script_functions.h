#pragma once

#include "script/script_registry.h"

// What the scripts' table GameUtil offers of the network, beside the session hub. One source file each, of that name.
namespace net {

void DescribeGameData(script::ScriptRegistry& r);
void DescribeSelfDefinedData(script::ScriptRegistry& r);
void DescribeServerTime(script::ScriptRegistry& r);
void DescribeProtocolRecording(script::ScriptRegistry& r);

}   // namespace net
