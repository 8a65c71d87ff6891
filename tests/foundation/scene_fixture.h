#pragma once

#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "foundation/foundation.h"

#include <gtest/gtest.h>

namespace foundation {

using namespace engine;

/// An empty scene in which this folder's components can live.
class SceneFixture : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        static bool described = false;
        if (std::exchange(described, true))
            return;
        DescribeCore(Registry::Instance());
        DescribeFoundation(script::ScriptRegistry::Instance());
    }
    void TearDown() override { Scene::Clear(); }
};

}   // namespace foundation
