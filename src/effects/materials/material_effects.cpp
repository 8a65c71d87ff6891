/*
 * Makes the material effects known to scripts: it registers their components and data types, and
 * adds one function to the table "GameUtil".
 */
#include "effects/materials/material_effects.h"

#include "effects/materials/effect_tweens.h"
#include "effects/materials/material_color_setter.h"
#include "effects/materials/material_fx.h"
#include "effects/materials/player_material_animation.h"
#include "effects/materials/tween_shader_effect.h"
#include "script/known_object.h"

namespace effects {

namespace {

// Does nothing when the first argument yields no object. Calling it again for the same object adds
// no second component, and the script gets no result back.
void AddTweenShaderEffect(Arguments& in, Results&)
{
    if (GameObject* object = script::KnownObject<GameObject>(in, 1))
        object->GetOrAdd<TweenShaderEffect>();
}

}   // namespace

void DescribeMaterialEffects(script::ScriptRegistry& r)
{
    r.Class<MaterialParameters>().Class<MaterialFxV2>().Class<MaterialFx>().Class<MaterialFxPlayer>();
    r.Class<TweenShaderEffect>().Class<ECTweenBeHurtEffect>().Class<ECTweenBlurEffect>().Class<ECTweenFastVignette>();
    r.Class<PlayerMaterialAnimation>().Class<MonsterColorData>().Class<MaterialColorSetter>();

    r.Table("GameUtil").Function("AddTweenShaderEffect", AddTweenShaderEffect);
}

}   // namespace effects
