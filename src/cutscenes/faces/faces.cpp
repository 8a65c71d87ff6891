/*
 * Registers the face animations, presets and helper functions with the scripts, together with the
 * component that places dialogue models.
 */
#include "cutscenes/faces/faces.h"

#include "cutscenes/faces/player_face.h"
#include "cutscenes/faces/taking_model_setting.h"

namespace cutscenes {

void DescribeFaces(script::ScriptRegistry& r)
{
    r.Class<PlayerWink>().Class<PlayerSpeak>().Class<PlayerFaceData>().Class<PlayerFace>();
    r.Class<TakingModelSetting>();
}

}   // namespace cutscenes
