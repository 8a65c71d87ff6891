#pragma once

#include "engine/core/scene/game_object.h"

namespace grid {

using namespace engine;

/// A small piece of behaviour for the grid that a designer puts on an object. Snippets on one object wake each other.
class VMRSnippetBase : public Component
{
public:
    enum class ExecutionMode
    {
        OnlyInEditor,   // never, here
        Immediate       // whenever it is pinged
    };

    static void Describe(ClassRecord<VMRSnippetBase>& c);

    /// Sends "RunIfImmediate" to the components of its object.
    void PingSnippets() { Object().SendMessage("RunIfImmediate"); }
    void RunIfImmediate();

    ExecutionMode execute = ExecutionMode::Immediate;
    // For an editing tool.
    std::string instructions;
    bool hideOptions = false;

protected:
    /// Whenever it is enabled.
    virtual void Configure() {}
    virtual void Execute() {}

private:
    void Enabled() override { Configure(); }
};

/// Pings the snippets of its object when that has moved.
class VMRDetectMovement final : public VMRSnippetBase
{
public:
    static void Describe(ClassRecord<VMRDetectMovement>& c) { c.Parent<VMRSnippetBase>(); }

protected:
    void Configure() override;

private:
    void Late(float dt) override;

    Vector3 m_oldPosition;
};

}   // namespace grid
