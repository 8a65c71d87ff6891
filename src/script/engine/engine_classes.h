#pragma once

#include "script/script_registry.h"

// What scripts see of the engine beyond its class records, a file for each module: members that only they need, and the
// enumerations whose numbers scripts and files rely on. The module has described its classes before.
namespace script {

void DescribeMathsClasses(ScriptRegistry& r);
void DescribeCoreClasses(ScriptRegistry& r);
void DescribeAnimationClasses(ScriptRegistry& r);
void DescribeAssetClasses(ScriptRegistry& r);
void DescribeDeviceClasses(ScriptRegistry& r);
void DescribeInputClasses(ScriptRegistry& r);
void DescribeToolkitClasses(ScriptRegistry& r);
void DescribePhysicsClasses(ScriptRegistry& r);
void DescribeRenderClasses(ScriptRegistry& r);
void DescribeCanvasClasses(ScriptRegistry& r);

/// Describes all modules of the engine, and calls all of the above.
void DescribeEngine(ScriptRegistry& r);

}   // namespace script
