/*
 * Registers the trial components with the script registry in one list. The call needs no state
 * besides the registry it is given. What scripts and scenes see of a class is set in that class's
 * own Describe, so this list only decides which classes are known.
 */
#include "devtools/trials/trials.h"

#include "devtools/trials/character_trials.h"
#include "devtools/trials/examples.h"
#include "devtools/trials/panel_trials.h"
#include "devtools/trials/render_trials.h"
#include "devtools/trials/screen_controls.h"
#include "devtools/trials/steering.h"

namespace devtools {

void DescribeTrials(script::ScriptRegistry& r)
{
    // Can't be created itself, since Released is pure, but the touch pad, joystick and button name
    // it as their parent.
    r.Class<ScreenControl>();
    r.Class<ScreenTouchPad>();
    r.Class<ScreenJoystick>();
    r.Class<ScreenButton>();
    r.Class<InputManager>();
    r.Class<ThirdPersonCharacterForTest>();
    r.Class<ThirdPersonUserControlForTest>();
    r.Class<Joysticks>();
    r.Class<ColliderTest>();
    r.Class<TestFireAnimator>();
    r.Class<TestShowXBC>();
    r.Class<RuntimeTest>();
    r.Class<test_Animation>();
    r.Class<test_shader_time>();
    r.Class<TestDepth>();
    r.Class<TestGrass>();
    r.Class<TestLayerDistance>();
    r.Class<TextAssetExample>();
    r.Class<ClickTest>();
    r.Class<TestTableView>();
    r.Class<ChatTest>();
    r.Class<ExampleClass>();
    r.Class<MyComponent>();
    r.Class<TestClass>();
    r.Class<TestCompression>();
    r.Class<LegacyTextGenerator>();
}

}   // namespace devtools
