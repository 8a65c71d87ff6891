// A drama of 1,000 events, 10 of them running, and 100 moves on paths: a frame must not allocate.

#include "allocations.h"
#include "cutscenes/drama/dramas.h"
#include "cutscenes/drama/script_events.h"
#include "cutscenes/drama/w_event_move.h"
#include "engine/core/frame.h"
#include "script/engine/engine_classes.h"
#include "scripts.h"

using namespace cutscenes;

// Counts what 60 frames of a busy drama allocate, with nested events and moving objects under one
// drama object. The classes and the Lua functions come first, then the scene, then a run to warm
// up and the measured one.
int main()
{
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    DescribeDramas(r);
    bench::StartScripts();
    // The three functions do nothing, so no script work of their own adds to the count.
    script::wLua::L->DoString("function Drama_Init() end DramaEvent_Start, DramaEvent_Update = Drama_Init, Drama_Init");

    GameObject& drama = GameObject::Create("drama");
    drama.Add<CGLuaDrama>();
    // Ten chains of 100 nested steps make the 1,000 events.
    for (int chain = 0; chain < 10; ++chain) {
        GameObject* above = &drama;
        for (int step = 0; step < 100; ++step)
            above = &GameObject::Create("step", above).Add<CGLuaEventTrapTrigger>().Object();
    }

    GameObject& path = GameObject::Create("path");
    for (int i = 0; i < 20; ++i)
        GameObject::Create("point", &path).SetPosition({float(i), 0, float(i % 3)});
    path.Add<CGPath>();
    for (int i = 0; i < 100; ++i) {
        auto& move = GameObject::Create("move", &drama).Add<WEventMove>();
        move.mPath = &path.Transform();
        move.mDriverType = WEventMove::DRIVERTYPE::GAMEOBJECT;
        // Each move drives its own object along the one shared path.
        move.mDriver = &move.Transform();
    }

    auto frames = [] {
        for (int frame = 0; frame < 60; ++frame)
            Frame::Run(1.0 / 60);
    };
    frames();
    bench::ReportAllocations("drama of 1,000 events, 100 moves: allocations", frames);
}
