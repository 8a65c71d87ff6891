/*
 * Hands the texts of an entity to a text component on its object, which GetOrAdd creates at the
 * first call. EnableHudText is tested before that, so while it is off no component is added
 * either.
 */
#include "ui/hud/plates/entity_texts.h"

#include "entities/ec_object_component.h"
#include "ui/hud/plates/pate_text.h"

namespace ui {

void EntityTexts::SetHudTextString(entities::ECObjectComponent& entity, std::string_view text,
                                   std::string_view fontName, int fontSize, float lifeTime, const Vector3& velocity,
                                   bool useGravity, bool canOverlapped)
{
    if (!EnableHudText)
        return;
    auto& plate = entity.Object().GetOrAdd<ECPateTextComponent>();
    plate.SetHudTextString2(text, fontName, fontSize, lifeTime, velocity, useGravity, canOverlapped);
}

// The text, the colour and the delay are ignored; the one effect is that the object has its
// component afterwards.
void EntityTexts::SetHudTextString(entities::ECObjectComponent& entity, std::string_view, std::uint32_t, float)
{
    if (EnableHudText)
        entity.Object().GetOrAdd<ECPateTextComponent>();
}

// Uses another component than SetHudTextString, so an object can carry both kinds at once.
void EntityTexts::SetUHudTextString(entities::ECObjectComponent& entity, std::string_view text,
                                    std::string_view fontName, int fontSize, float lifeTime,
                                    std::string_view effectName, bool isCrit, const Vector3& velocity, bool useGravity,
                                    const Vector3& offset)
{
    if (!EnableHudText)
        return;
    auto& plate = entity.Object().GetOrAdd<QGUIPateTextComponent>();
    plate.SetHudTextString3(text, fontName, fontSize, lifeTime, effectName, isCrit, velocity, useGravity, offset);
}

}   // namespace ui
