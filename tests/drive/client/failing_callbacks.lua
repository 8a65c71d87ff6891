-- An error in a script's callback is logged once, the frame goes on, and the call isn't repeated. Global timers, loads,
-- web requests, behaviours, routers, sounds, chat hooks and the SDKs have this in their own tests.
local u, panels, cameras, dramas = require("units"), require("panels"), require("cameras"), require("dramas")
driver.step(u.dt)
local v, zero, near = u.v, u.v(0, 0, 0), u.v(1, 0, 0)
local assets = GameUtil.GetAssetsPath()

-- What a case makes ends with it.
local stage, screen
local function object(parent) return dramas.object("thing", parent or stage) end
local function component(class, parent) return object(parent):AddComponent(class) end
local function placed(position)
    local thing = object()
    thing.position = position
    return thing
end
local function entity(isHost)
    local unit, members = u.new(0, 0, 0, isHost)
    unit.parent = stage
    return unit, members
end
local function control(...) return panels.control(screen, "control", 500, 500, ...) end
local function tap() panels.tap(500, 500) end
local function drag()
    panels.press(500, 500)
    panels.move(600, 500)
    panels.move(700, 500)
    panels.release(700, 500)
end
local function pinch()
    for _, step in ipairs({ { "began", 50 }, { "moved", 100 }, { "ended", 100 } }) do
        driver.touch(1, step[1], 500 - step[2], 500)
        driver.touch(2, step[1], 500 + step[2], 500)
        driver.wait()
    end
end
local function passThrough(trap)
    GameUtil.AddRigidbody()
    trap:AddComponent("BoxCollider").isTrigger = true
    local walker = entity()
    walker.position = v(3, 0, 0)
    component("SphereCollider", walker).gameObject:AddComponent("Rigidbody").isKinematic = true
    GameUtil.AddClimbBehavior(walker, v(-3, 0, 0), 8)
end
local function playDrama()
    local drama = component("CGLuaDrama")
    local event = dramas.event(drama, "event", "CGLuaEventTrapTrigger")
    driver.wait(3)
    event:Finish()
    driver.wait(3)
    drama:ReleaseResource()
end
local function jump(register, fail)
    local motion = component("JumpMotion")
    motion[register](motion, fail)
    motion:StartMotion({ near }, { 0.25 })
end
local function link()
    local _, text = panels.box(screen, "bubble", 580, 420, 200, 200, "InlineText")
    text.fontSize, text.text = 40, "[1#2#3#4#5#link]"
    driver.wait(2)
    return text
end

-- Each case: a name, and what makes the client call `fail`. With `global`, `fail` is the global of that name. `calls`
-- is how often it is called (once unless given; `any` where it is called frame after frame), `lines` how many errors each call logs.
local any = {}
local cases = {
    { "TickGame", function() end, global = true, calls = any },
    { "OnApplicationPause", function()
        driver.pause(true)
        driver.wait()
        driver.pause(false)
    end, global = true, calls = 2 },
    { "ToggleDebugConsole", function()
        driver.key("LeftShift", true)
        panels.type("BackQuote")
        driver.key("LeftShift", false)
    end, global = true },
    { "OnReturnFunction", function() component("ShowQuitTips") panels.type("Escape") end, global = true, calls = 2 },
    { "OnWheel", function()
        component("GMObserveInputHdl").notifyString = "OnWheel"
        driver.wheel(1)
    end, global = true },
    { "OnClickScreen", tap, global = true },
    { "OnTouchDown", tap, global = true },
    { "OnTouchUp", tap, global = true },
    { "OnTouchMoved", drag, global = true, calls = 3 },
    { "OnTouchDownInUI", function() control() driver.wait() drag() end, global = true },
    { "OnTouchZoom", pinch, global = true },
    { "OnKeyboard", function() panels.type("KeypadDivide") end, global = true },

    { "sweep", function(fail) GameUtil.UnloadUnusedAssets(fail) end },
    { "missing video", function(fail)
        DownLoadVideos.RegisterCall(nil, fail)
        DownLoadVideos.StartCheckFile("nowhere", assets .. "/none.mp4")
    end },
    { "directory", function(fail) GameUtil.RefreshDir(0, fail) end },

    -- The second line of these tells which function it was.
    { "entity's timer", function(fail) GameUtil.AddTimer(entity(), 0.25, true, fail) end, lines = 2 },
    { "drag", function(fail)
        GameUtil.AddDragListener(select(2, control("Dragable")), fail, nil, fail)
        driver.wait()
        drag()
    end, calls = 2, lines = 2 },

    { "region", function(fail)
        local unit, members = entity()
        members.OnChangeRegion = fail
        GameUtil.AddRegion(unit, 1, -1, -1, 1, 1)
    end },
    { "entity's __index", function(fail)
        local unit, members = entity()
        setmetatable(members, { __index = fail })
        unit:SendMessage("OnClick")
    end },
    { "entity's trigger", function(fail)
        local trap, members = entity()
        members.OnTriggerEnterOrExit = fail
        passThrough(trap)
    end, calls = 2 },
    { "trigger", function(fail)
        local events = component("ECVeroEventBehavor")
        events:SetCallBack(fail)
        passThrough(events.gameObject)
    end, calls = 2 },
    { "SendPlayerMove", function()
        GameUtil.AddHPMoveBehavior(entity(true), near, 2, false)
    end, global = true, calls = any },
    { "walk-in", function(fail) component("TavernEasyMoveComponent"):SwitchState(1, fail) end },
    { "clip's event", function(fail)
        local events = component("AnimEvent")
        events:SetMsgTable({ Event_Common = fail }, {})
        events:Event_Common("step")
    end },
    { "clip's __index", function(fail)
        local events = component("AnimEvent")
        events:SetMsgTable(setmetatable({}, { __index = fail }), {})
        events:Event_Common_Int(1)
    end },

    { "motor", function(fail) component("LinearMotor"):Fly(zero, near, 8, 1, 0.2, fail) end },
    { "jump's key", function(fail) jump("RegisterOnFallGround", fail) end },
    { "jump's end", function(fail) jump("RegisterOnMotionEnd", fail) end },
    { "homing", function(fail)
        local flight = component("FlyToTarget")
        flight:RegisterOnFlyToEnd(fail)
        flight:FlyTo(placed(near).transform, 2, 4, 2, 0.5, zero)
    end },
    { "arrow", function(fail)
        local arrow = component("SkillEasyBulletUpdater").gameObject
        GameUtil.BulletUpdater(arrow, near, zero, 1, 0, 0, 0, zero, 0, nil, false, fail)
    end },
    { "curved flight", function(fail) GameUtil.PlayFlyFx(object(), object(), placed(near), zero, {}, 0.25, 1, fail) end },
    { "line", function(fail) component("SkillLineFx"):Play(object(), placed(near), 0.25, zero, fail) end },
    { "beam", function(fail)
        local beam = object()
        GameUtil.SetBeamFxData(beam, object(), placed(near), "", "", zero, zero, fail)
        beam:GetComponent("SkillBeamFx"):Stop()
    end },
    { "cool-down", function(fail) QGUISkillCollDownLine.Play(control(), nil, 0.25, 1, fail) end },
    { "effect", function(fail)
        local effect = GameUtil.RequestFx("arts/none.prefab.z3kext"):GetComponent("FxOne")
        effect:SetEndLuaCallback(fail)
        effect:Play(0.25)
    end },

    { "OnYawChanged", drag, global = true, calls = any },
    { "lost boss", function(fail)
        local view, boss = cameras.rig.camBoss, placed(near)
        view.player, view.target = cameras.host.transform, boss.transform
        view:RegisterOnTargetDestroy(fail)
        cameras.rig.camMode = 2
        driver.wait()
        boss:DestroyImmediate()
        driver.wait()
        cameras.rig.camMode = 0
    end },
    { "flight to a boss", function(fail)
        local motion = component("BossCamMotion")
        motion:RegisterOnMotionEnd(fail)
        motion:StartMotion(placed(near).transform, zero, 4, 4, 0.5, 0, 0, 0)
    end },

    { "control's event", function(fail)
        select(2, control("Button")).onClick:AddListener(fail)
        driver.wait()
        tap()
    end },
    { "PlayUISound", function()
        select(2, control("Button", "QGUIPlaySound")).audioName = "click"
        driver.wait()
        tap()
    end, global = true },
    { "ShowCommonTips", function()
        select(2, control("Button", "CommonTips")).tips_string = "tip"
        screen:AddComponent("QGUIMsgHandler"):Touch(screen)
        driver.wait()
        tap()
    end, global = true },
    { "commit", function(fail)
        select(2, control("InputField", "InputFieldExtend")):RegisterCommitCallback(fail)
        driver.wait()
        tap()
        panels.type("Return")
    end },
    { "full bar", function(fail)
        local _, fill = control("Slider", "SliderAnimation")
        fill:SetSpeed(0.5)
        fill:SetMaxValue(100)
        fill:SetTotalValue(150)
        fill:SetOnFinish(fail)
    end, calls = any },
    { "link", function(fail) link():RegisterHrefClickEvent(fail) tap() end },
    { "screen shot", function(fail) GameUtil.ScreenShot(0, 0, 4, 4, 0, assets .. "/shot.png", fail) end },
    { "picture file", function(fail) GameUtil.LoadTexture(assets .. "/shot.png", fail) end },

    { "Drama_Init", playDrama, global = true },
    { "DramaEvent_Start", playDrama, global = true },
    { "DramaEvent_Update", playDrama, global = true, calls = any },
    { "DramaEvent_Release", playDrama, global = true },
    { "Drama_Finish", playDrama, global = true },
    { "camera path", function(fail)
        local paths = object()
        local path = dramas.object("path", paths)
        for x = 0, 1 do dramas.event(path, "point", "CGPathPoint").gameObject.position = v(x, 0, 0) end
        path:AddComponent("CGPath")
        local mover = component("CGCameraMove")
        mover:SetGameObject(paths)
        mover:MoveOnPath("path", fail)
    end },
}

local lateTicks = 0
function LateTickGame() lateTicks = lateTicks + 1 end

local function run(case)
    local name, calls = case[1], 0
    local function fail()
        calls = calls + 1
        error("failing on purpose")
    end
    local before = rawget(_G, name)
    if case.global then _G[name] = fail end
    stage, screen = GameObject.New("stage"), panels.panel("screen")
    local firstFrame = driver.frame()
    lateTicks = 0
    driver.log()

    case[2](fail)
    driver.wait(function() return calls > 0 end)
    driver.wait(12)
    _G[name] = before

    local lines = 0
    for _, line in ipairs(driver.log()) do
        if line.text:find("failing on purpose", 1, true) then
            assert(line.kind == "Error" and line.text:find("stack traceback", 1, true), line.text)
            lines = lines + 1
        else
            assert(line.kind ~= "Exception", line.text)
        end
    end
    assert(case.calls == any or calls == (case.calls or 1), calls .. " calls")
    assert(lines == calls * (case.lines or 1), lines .. " lines for " .. calls .. " calls")
    assert(lateTicks == driver.frame() - firstFrame, "a frame was cut short")
    stage:DestroyImmediate()
    screen:DestroyImmediate()
end

for _, case in ipairs(cases) do
    local ok, message = pcall(run, case)
    assert(ok, case[1] .. ": " .. tostring(message))
end
