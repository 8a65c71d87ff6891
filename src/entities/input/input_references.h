#pragma once

#include "engine/maths/hash.h"

#include <array>
#include <string>

// Names for the controls of a joystick. The client itself reads none of this.
namespace entities {

struct InputNameHash
{
    static constexpr int HorizontalJoystick = engine::HashText("HorizontalJoystick");
    static constexpr int VerticalJoystick = engine::HashText("VerticalJoystick");
    /// Of "Button0" to "Button9".
    static constexpr std::array<int, 10> Buttons = [] {
        std::array<int, 10> hashes{};
        char name[] = "Button0";
        for (int& hash : hashes) {
            hash = engine::HashText(name);
            ++name[6];
        }
        return hashes;
    }();
};

enum class InputType
{
    HorizontalAxis = 0,
    VerticalAxis = 1,
    Button = 2
};

struct InputReferences
{
    InputType inputType = InputType::HorizontalAxis;
    std::string inputButtonName;
    int ButtonHash = 0;

    InputReferences Clone() const { return *this; }
};

}   // namespace entities
