/*
 * Starts the scripts and the input once per process for the suites that share this fixture, and
 * empties the scene after each of their tests.
 */
#pragma once

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/input/input.h"
#include "entities/entities.h"
#include "foundation/foundation.h"
#include "script_chunks.h"
#include "skills/skills.h"
#include "world/world.h"

namespace entities {

using namespace engine;

/// An empty scene with this folder's classes, input and scripts, but without the start-up object.
class EntitiesTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        // Every derived suite comes through here, but the script state lives on, so an existing
        // one means that all of this is done.
        if (script::wLua::L)
            return;
        script::StartScripts([](script::ScriptRegistry& r) {
            foundation::DescribeFoundation(r);
            DescribeEntities(r);
            skills::DescribeSkills(r);
            world::DescribeWorld(r);
        });
        StartInput();
        script::RunChunk("function _Vector2Ctor_(x, y) return { x = x, y = y } end");
    }
    void TearDown() override { Scene::Clear(); }
};

}   // namespace entities
