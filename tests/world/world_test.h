/*
 * Shared base of the world tests, which registers the engine, resource and world classes before
 * the first fixture is built.
 */
#pragma once

#include "resources/resources.h"
#include "script/engine/engine_classes.h"
#include "world/world.h"

#include <gtest/gtest.h>

#include <utility>

namespace world {

/// This folder's classes are described, without scripts.
class WorldTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        // GoogleTest calls this for each derived suite, but the registry is shared by the whole
        // process, so the flag lets only the first call describe the classes.
        static bool isDescribed = false;
        if (std::exchange(isDescribed, true))
            return;
        script::DescribeEngine(script::ScriptRegistry::Instance());
        resources::DescribeResources(script::ScriptRegistry::Instance());
        DescribeWorld(script::ScriptRegistry::Instance());
    }
};

}   // namespace world
