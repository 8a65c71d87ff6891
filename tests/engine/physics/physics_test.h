/*
 * Gives physics tests a shared fixture: the engine's classes are described once, tests fill the
 * scene, and TearDown empties it, so that no object reaches the next test.
 */
#pragma once

#include "engine/assets/assets.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/core/scene/layers.h"
#include "engine/core/scene/scene.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/render.h"

#include <gmock/gmock.h>

namespace engine {

/// An empty scene with the engine's classes up to physics.
class PhysicsTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        // The local static runs its initializer once per process, though every suite built on this
        // fixture calls the function again.
        [[maybe_unused]] static const bool described = [] {
            Registry& registry = Registry::Instance();
            DescribeCore(registry);
            DescribeAssets(registry);
            DescribeRender(registry);
            DescribePhysics(registry);
            StartInput();
            return true;
        }();
    }
    void TearDown() override
    {
        // DestroyNow has to take the object out of Roots at once, or this loop wouldn't end.
        while (!Scene::Roots().empty())
            DestroyNow(&Scene::Roots().back()->Object());
        Frame::Run(0.01);
    }

    template <class T>
    static T& Place(const Vector3& position, std::string name = "thing")
    {
        GameObject& object = GameObject::Create(std::move(name));
        object.SetPosition(position);
        return object.Add<T>();
    }
};

}   // namespace engine
