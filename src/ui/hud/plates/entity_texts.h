#pragma once

#include "engine/maths/vector.h"

#include <cstdint>
#include <string_view>

namespace entities {
class ECObjectComponent;
}

namespace ui {

using namespace engine;

/// The floating texts of entities. Each call adds its kind of PateText to the entity's object on first use.
struct EntityTexts
{
    /// Off: the calls do nothing.
    inline static bool EnableHudText = true;

    /// See ECPateTextComponent::SetHudTextString2.
    static void SetHudTextString(entities::ECObjectComponent& entity, std::string_view text, std::string_view fontName,
                                 int fontSize, float lifeTime, const Vector3& velocity, bool useGravity,
                                 bool canOverlapped);
    /// Shows nothing.
    static void SetHudTextString(entities::ECObjectComponent& entity, std::string_view content, std::uint32_t color,
                                 float delay);
    /// See QGUIPateTextComponent::SetHudTextString3.
    static void SetUHudTextString(entities::ECObjectComponent& entity, std::string_view text, std::string_view fontName,
                                  int fontSize, float lifeTime, std::string_view effectName, bool isCrit,
                                  const Vector3& velocity, bool useGravity, const Vector3& offset);
};

}   // namespace ui
