-- The small components of test scenes, each at its work.
local t, u, panels, paint = require("trials"), require("units"), require("panels"), require("paint")
local root = GUIRoot.GetQGUIRootObj()

local function cube(x, z)
    local object = t.keep(GameObject.CreatePrimitive(Primitive.Cube))
    object.position = u.v(x, 0, z)
    return object, paint(object, "Colored", 1, 0, 0)
end
local function size(object) return object:GetComponent("RectTransform").sizeDelta end

driver.wait(2)

t.run({
    { "without what they expect they are quiet", function()
        local classes = [[test_Animation test_shader_time ClickTest ColliderTest TestCompression LegacyTextGenerator
            TestDepth TestFireAnimator TestGrass TestLayerDistance TestShowXBC TestTableView TextAssetExample
            InputManager ChatTest ExampleClass Joysticks ThirdPersonCharacterForTest ScreenButton ScreenJoystick
            ScreenTouchPad]]
        for class in classes:gmatch("%S+") do
            local component = t.authored(class)
            driver.wait()
            if class == "ChatTest" then component:OnClickSend() end
            if class == "TestTableView" then assert(component:GetCellByIndex(0) == nil) end
        end
        panels.type("l")
        local logged = t.log()
        assert(#logged == 0, logged[1])
    end },
    { "test_Animation", function()
        local _, material = cube(0, 0)
        local component = t.authored("test_Animation", { Cz = material, propertiesName = "_Color" })
        for _, green in ipairs({ 0.25, 0.5 }) do
            component.propertiesset = { x = 0, y = green, z = 0, w = 1 }
            driver.wait()
            assert(material.color.g == green and material.color.r == 0)
        end
    end },
    { "test_shader_time", function()
        local _, shared = cube(0, 0)
        local skin, figure = t.authored("SkinnedMeshRenderer", { sharedMaterial = shared })
        local crowd = figure:AddComponent("AnimationInstancing")
        local component = t.authored("test_shader_time", { mesh = figure })
        local first = crowd._HitPower
        assert(first > 0 and skin.material:GetFloat("_StartTime") == first and shared:GetFloat("_StartTime") == 0)
        component.enabled = false
        driver.wait(8)
        component.enabled = true
        t.near(crowd._HitPower, first + 1)
        t.near(skin.material:GetFloat("_StartTime"), first + 1)
    end },
    { "TestLayerDistance", function()
        local eye = t.object("eye")
        eye:AddComponent("Camera").clear = 2
        cube(0, 20).layer = 22
        local component = t.authored("TestLayerDistance", { Layer21Sky = 10, Layer23Ground = 10 }, eye)
        for distance, red in pairs({ [0] = 255, [10] = 0, [30] = 255 }) do
            component.Layer22Grass = distance
            driver.wait()
            assert(driver.pixel(960, 540) == red, distance)
        end
        component.Layer0Default, component.Layer31Invisible = 1, 2
        driver.wait()
        local distances = eye:GetComponent("Camera").cullDistances
        assert(#distances == 32 and distances[1] == 1 and distances[32] == 2)
    end },
    { "ColliderTest", function()
        local target = t.object("target", 10, 0, 0)
        t.authored("SphereCollider", { radius = 5, center = u.v(0, 1, 0) }, target)
        target.localScale = u.v(2, 2, 2)
        local component, object = t.authored("ColliderTest", { target = target, fx = t.asset("gunner") })
        object.position = u.v(13, 9, 4)
        driver.wait(2)
        local first = t.keep(component.fx_ins)
        u.at(first, 13, 2, 4)
        object.position, component.fx = u.v(0, 0, 0), t.object("spark")
        driver.wait(2)
        u.at(t.keep(component.fx_ins), 5, 2, 0)
        u.at(first, 13, 2, 4)
        assert(driver.objects("Animator") == 2, "the template's and one copy's")
    end },
    { "TestFireAnimator", function()
        local component = t.authored("TestFireAnimator", { go = t.asset("gunner") }, t.object("here", 1, 2, 3))
        panels.type("l")
        local copy = t.keep(component.m_fire)
        u.at(copy, 1, 2, 3)
        local arm = copy:FindChild("arm")
        assert(arm.localPosition.x == 0)
        for _ = 1, 2 do
            panels.type("l")
            t.near(arm.localPosition.x, 1.2, 0.1)
            driver.wait(8)
        end
        assert(component.m_fire == copy)
    end },
    { "RuntimeTest", function()
        driver.step(0.07)
        local doll = t.keep(t.asset("doll"):Instantiate())
        local actions = doll:GetComponent("ActionComponent")
        driver.wait()
        actions:PlayAnimation("@idle")
        doll:AddComponent("RuntimeTest")
        driver.wait(71)
        local seconds = {}
        for i, text in ipairs(t.log("^haha !!!! ")) do seconds[i] = ("%.2f"):format(text:sub(11)) end
        local logged = table.concat(seconds, " "):gsub(" 0.10", "")   -- on the very edge
        assert(logged == "4.09 4.02 3.04 2.06 1.08 1.01 0.03", logged)
        assert(actions:GetCurrActionName() == "@idle")
        driver.wait(20)
        assert(actions:GetCurrActionName() == "wave" and doll:FindChild("arm").localPosition.x < 1.2, "begun anew")
        assert(#t.log("haha") == 0)
        driver.step(u.dt)
    end },
    { "TestShowXBC", function()
        t.keep(require("field"))
        local component, object = t.authored("TestShowXBC")
        for _, place in ipairs({ { 0, 0, 0, true }, { 20.5, 0, 0, false }, { -30, 5, 23, true } }) do
            object.position = u.v(unpack(place))
            driver.wait()
            assert(component.pointIsVoild == place[4], place[1])
            if place[4] then t.near(component.thisPointHeight, place[2], 0.3) end
        end
    end },
    { "ClickTest", function()
        local object, text = t.keep(panels.box(root, "link", 200, 500, 200, 200, "InlineText"))
        text.fontSize, text.text = 40, "[8#1#2#3#4#国国]"
        local component = object:AddComponent("ClickTest")
        driver.wait(2)
        for _, enabled in ipairs({ true, false, true }) do
            component.enabled = enabled
            panels.tap(130, 580)
            assert(table.concat(t.log("点击")) == (enabled and "点击了 国国" or ""))
        end
    end },
    { "TestTableView", function()
        local list = t.keep(t.asset("list"):Instantiate())
        list.transform:SetParent(root.transform, false)
        local component, content = list:GetComponent("TestTableView"), list:FindChild("content")
        local function shows(text)
            for i = 0, content.transform.childCount - 1 do
                local cell = content.transform:GetChild(i).gameObject
                if cell:FindChild("label"):GetComponent("Text").text == text then return true end
            end
        end
        driver.wait(2)
        assert(size(content).y == 100 * 50 and component:TotalCellCount() == 10)
        assert(shows("cell_0") and shows("cell_3") and not shows("cell_99"))
        content:GetComponent("RectTransform").anchoredPosition = { x = 0, y = 4800 }
        driver.wait(3)
        assert(shows("cell_99") and content.transform.childCount < 8, "cells are used again")
    end },
    { "ChatTest", function()
        local _, input = t.keep(panels.control(root, "input", 100, 100, "InputField"))
        local parent, content = t.keep(panels.box(root, "content", 600, 600, 400, 10))
        local chat = t.authored("ChatTest", { _InputText = input, _ChatItem = t.asset("bubble"), _ChatParent = parent,
                                              _ViewContent = content })
        chat:OnClickSend()
        assert(parent.transform.childCount == 0)
        local y = 0
        for index, message in ipairs({ ("国"):rep(5), ("国"):rep(20), ("国"):rep(5) }) do
            input.text = message
            chat:OnClickSend()
            local bubble = parent.transform:GetChild(index - 1).gameObject
            local text, background = bubble:FindChild("Text"):GetComponent("InlineText"), size(bubble:FindChild("BG"))
            assert(text.text == message)
            t.near(bubble:GetComponent("RectTransform").anchoredPosition.y, -y)
            t.near(background.x, index == 2 and 330 or 100.3)
            t.near(background.y, index == 2 and text.preferredHeight + 0.8 or 26)
            y = y + 20 + background.y
            t.near(content.sizeDelta.y, y)
        end
        assert(content.sizeDelta.x == 400)
    end },
    { "MyComponent and TestClass", function()
        MyComponent.set_componentID("mine")
        assert(MyComponent.get_componentID() == "mine" and MyComponent.get_componentName() == "")
        local component = t.authored("MyComponent")
        assert(component.componentName == "testComponent" and MyComponent.get_componentID() == "testID")
        assert(MyComponent.getLuaName() == "wLua" and MyComponent.getLuaID() == "wLuaID")
        assert(table.concat(TestClass.TestClass().myArray, " ") == "2 43 12")
    end },
    { "ExampleClass", function()
        local ears = require("ears")
        local _, object = t.authored("ExampleClass", { clips = { ears.clip("400.wav"), (ears.clip("800.wav")) } })
        driver.wait(36)
        ears.silence()
        driver.wait(4)
        ears.mono(400, 1)
        driver.wait(122)
        ears.silence()
        driver.wait(10)
        ears.mono(800, 1)
        local turns, times, clocks = "", {}, 0
        for _, text in ipairs(t.log()) do
            local source, time = text:match("^Scheduled source (%d) to start at time ([%d.]+)$")
            turns, times[#times + 1] = turns .. (source or ""), time
            clocks = clocks + (text:find("^%?%?[%d.]+$") and 1 or 0)
        end
        assert(turns == "01" and clocks == 184 and object.transform.childCount == 2 and object:FindChild("Player"))
        t.near(times[2] - times[1], 6.857)
    end },
})
