-- The on-screen controls, and the components that walk a character by them.
local t, u, panels = require("trials"), require("units"), require("panels")
local root, dt = GUIRoot.GetQGUIRootObj(), u.dt

local function control(class, x, y) return t.keep(panels.box(root, class, x, y, 200, 200, "Image", class)) end
local function sprite(size)
    local texture = Texture2D.Texture2D(size, size, TextureFormat.RGBA32, false, false)
    return Sprite.Create(texture, _RectCtor_(0, 0, size, size))
end
local function note(word)
    local noted = u.note(word)
    return function(x, y) if x then noted(("%.2f,%.2f"):format(x, y)) else noted() end end
end
local function mainCamera(pitch, yaw)
    local eye = t.object("eye", 5, 5, 5)
    eye.tag, eye.eulerAngles = "MainCamera", u.v(pitch, yaw, 0)
    eye:AddComponent("Camera")
    return eye
end
local function hold(frames, ...)
    for _, key in ipairs({ ... }) do driver.key(key, true) end
    driver.wait(frames)
    for _, key in ipairs({ ... }) do driver.key(key, false) end
    driver.wait()
end

-- Returns the doll, its user control and the joystick at 200, 200.
local function thirdPerson()
    t.floor()
    local _, stick = control("ScreenJoystick", 200, 200)
    local doll = t.keep(t.asset("doll"):Instantiate())
    doll:AddComponent("CharacterController").center = u.v(0, 1, 0)
    doll:AddComponent("ThirdPersonCharacterForTest")
    local user = doll:AddComponent("ThirdPersonUserControlForTest")
    user.m_InputManager = t.authored("InputManager", { Joystick = stick })
    driver.wait(2)
    return doll, user, stick
end

local function relay(object, target, methods)
    local component = object:AddComponent("SkillEventRelay")
    component.target = target
    for event, method in pairs(methods) do component[event] = method end
end

t.run({
    { "ScreenJoystick", function()
        local object, stick = control("ScreenJoystick", 200, 200)
        local knob, rectangle = panels.box(object, "knob", 100, 100, 50, 50)
        stick.knob = rectangle
        stick.onMove:AddListener(note("move"))
        stick.onMoveEnd:AddListener(note("end"))
        panels.press(250, 200)
        panels.tap(200, 250, 2)
        u.heard("move:0.50,0.00 move:0.50,0.00 move:0.50,0.00")
        panels.move(500, 600)
        u.near(knob.localPosition, 60, 80, 0)
        panels.release(500, 600)
        driver.wait()
        u.heard("move:0.60,0.80 end")
        u.near(knob.localPosition, 0, 0, 0)
        panels.press(200, 100.5)
        stick.enabled = false
        stick.enabled = true
        panels.release(200, 100.5)
        u.heard("move:0.00,-1.00 end")
    end },
    { "ScreenTouchPad", function()
        local _, pad = control("ScreenTouchPad", 200, 200)
        pad.onMove:AddListener(note("move"))
        pad.onMoveEnd:AddListener(note("end"))
        panels.press(200, 200)
        panels.move(202, 197)
        driver.wait()
        panels.move(602, 197)
        panels.release(602, 197)
        u.heard("move:2.00,-3.00 move:400.00,0.00 end")
    end },
    { "ScreenButton and InputManager", function()
        local object, button = control("ScreenButton", 200, 200)
        local image, _, other = object:GetComponent("Image"), control("ScreenButton", 600, 200)
        local function shown()
            image:SetNativeSize()
            return object:GetComponent("RectTransform").sizeDelta.x
        end
        button.normalSprite, button.pressedSprite = sprite(100), sprite(110)
        button.onPress:AddListener(note("press"))
        button.onRelease:AddListener(note("release"))
        panels.press(200, 200)
        assert(shown() == 110)
        panels.release(900, 900)
        assert(shown() == 100)
        u.heard("press release")

        t.authored("InputManager"):SetQTESprite(true)
        local manager = t.authored("InputManager", { Buttons = { other, other, other, other, button },
                                                     QTESprites = { sprite(120), sprite(130) } })
        assert(InputManager.get_Instance() == manager)
        for canQTE, size in pairs({ [false] = 120, [true] = 130 }) do
            manager:SetQTESprite(canQTE)
            assert(shown() == size and button.pressedSprite == button.normalSprite and other.normalSprite == nil)
        end
    end },
    { "the third person runs as the camera sees it", function()
        mainCamera(40, 90)
        local doll, user, stick = thirdPerson()
        local actions = doll:GetComponent("ActionComponent")
        user:Init()
        panels.press(200, 250)
        u.at(doll, 4 * dt, 0, 0)
        u.faces(doll, math.pi / 2 * 180 * dt)
        assert(actions:GetCurrActionName() == "@run01")
        driver.key("LeftShift", true)
        panels.move(900, 200)
        driver.key("LeftShift", false)
        u.at(doll, 4 * dt, 0, -4 * dt)
        driver.wait(20)
        u.faces(doll, 180)
        panels.release(900, 200)
        u.faces(doll, 180)
        assert(actions:GetCurrActionName() == "@idle")

        stick.onMoveEnd:AddListener(note("end"))
        user.enabled = false
        panels.tap(200, 250)
        u.at(doll, 4 * dt, 0, -164 * dt)
        u.heard("")
    end },
    { "the third person without a camera; a long move is faster but turns no faster", function()
        local doll, user = thirdPerson()
        assert(#t.log('^Warning: no main camera found%. .* tagged "MainCamera", for camera%-relative controls%.$') == 1)
        user:UpdateMove(3, 4)
        u.at(doll, 24 * dt, 0, 32 * dt)
        u.faces(doll, math.atan2(3, 4) * (180 + 180 * 0.8) * dt)
    end },
    { "Joysticks walks by keys and knob", function()
        t.floor()
        mainCamera(40, 90)
        local agent, body = t.authored("CharacterController", { center = u.v(0, 1, 0) })
        local knob = panels.control(t.keep(panels.box(root, "base", 300, 300, 100, 100)), "knob", 50, 50)
        local sticks = t.authored("Joysticks", { _agent = agent, _dirBtn = knob.transform, _speed = 8 })
        hold(2, "w", "a")
        u.at(body, 2, 0, 2)
        u.faces(body, 90)
        hold(2, "s", "d")
        u.at(body, 0, 0, 0)

        local rest = knob.position
        local event = PointerEventData.PointerEventData()
        event.position = { x = rest.x + 150, y = rest.y + 200 }
        sticks:OnDragDirBtnBegin()
        sticks:OnDragDirBtn(event)
        driver.wait()
        u.at(knob, rest.x + 60, rest.y + 80, 0, 0.01)
        u.at(body, 8 * dt, 0, -6 * dt)
        sticks:OnDragDirBtnEnd()
        driver.wait()
        u.near(knob.localPosition, 0, 0, 0)
        u.at(body, 8 * dt, 0, -6 * dt)
    end },
    { "Joysticks turns and locks the camera, and asks for scenes", function()
        local eye = mainCamera(0, 0)
        local rig = t.authored("PlayerCamController", { _target = t.object("target").transform })
        local sticks, camera = t.authored("Joysticks", { _camController = rig }), rig.cameraController
        relay(t.keep(panels.control(root, "view", 300, 300)), sticks, { onDrag = "OnDragCamDir" })
        function OnYawChanged() end
        for _, step in ipairs({ { "OnClick2dCamBtn", 0 }, { "OnClick3dCamBtn", 1 } }) do
            sticks[step[1]](sticks)
            local yaw, pitch = camera.targetYaw, camera.targetPitch
            panels.press(300, 300)
            panels.move(400, 350)
            panels.release(400, 350)
            t.near(camera.targetYaw, yaw - 10 * step[2])
            t.near(camera.targetPitch, pitch + 5 * step[2])
            assert(camera.lockZoom == (step[2] == 0))
        end

        -- The sample has none of these scenes, which is logged.
        local button = t.keep(panels.control(root, "button", 600, 300, "Button"))
        relay(button, sticks, { onClick = "OnClickLoadScene" })
        for _, case in ipairs({ { "Button_Other" }, { "Button_OriOne&LOD", "OriOne&LOD" },
                                { "Button_MutiScene", "MutiSceneLoader" } }) do
            u.at(eye, 5, 5, 5)
            button.name = case[1]
            panels.tap(600, 300)
            u.logged(case[2])
        end
        u.at(eye, 0, 0, 0)
    end },
})
