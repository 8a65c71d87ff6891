-- Both followers, and the talk bubble and the scrolling message.
local u, view = require("units"), require("hud_view")
local v = u.v

for class, ui in pairs({ HUDFollowTarget = { view.toolkit, GUIRoot.GetCamera() },
                         UHUDFollowTarget = { view.canvas, GUIRoot.GetQGUICamera() } }) do
    local root, shared = ui[1], _G[class]
    local target = GameObject.New("target")
    target.position = v(1.004, 1, 5.4)
    local plates = {}
    local function add()
        local plate = view.add("plate", root)
        view.add("content", plate):AddComponent("UITexture")
        local follower = plate:AddComponent(class)
        follower.target, follower.offset = target.transform, v(0, 1, 0)
        table.insert(plates, plate)
        return follower, plate
    end
    local function shownAfterAFrame()
        driver.wait()
        local count = 0
        for _, plate in ipairs(plates) do count = count + (plate:FindChild("content").activeSelf and 1 or 0) end
        return count
    end

    local follower, plate = add()
    shared.gameCamera = view.camera
    assert(shownAfterAFrame() == 0)
    u.logged("uiCamera is not set")
    shared.uiCamera = ui[2]
    for _ = 2, 5 do add() end
    for _, count in ipairs({ 2, 4, 5 }) do assert(shownAfterAFrame() == count, "two a frame") end
    u.near(view.place(plate, root), class == "HUDFollowTarget" and 100 or 100.4, 200, 0, 0.01)
    assert(driver.pixel(480 + 50, 270 + 100) == 255 and driver.pixel(480, 270) == 0)
    if class == "HUDFollowTarget" then
        assert(math.abs(plate.position.z - (1000.3 - 600 / 5.4) / 999.7) < 1e-3, "the depth after the division")
    end

    for i = 2, 5 do table.remove(plates):Destroy() end
    for i, case in ipairs({
        { 0, at = v(10, 0, 5.4) }, { 1, at = v(10, 0, 5.4), beyondEdges = true }, { 0, at = v(0, 4.5, 5.4) },
        { 0, at = v(0, 0, -5), beyondEdges = true }, { 1, at = v(0, 0, -5), orthographic = true },
        { 1, at = v(0, 0, 20), cull = 20 }, { 0, at = v(0, 0, 20.1), cull = 20 }, { 0, at = v(0, 0, 5), off = true },
        { 0, at = v(0, 0, 5), offset = v(0 / 0, 0, 0), beyondEdges = true }, { 1, at = v(0, 0, 5) },
    }) do
        target.position, follower.offset = case.at, case.offset or v(0, 1, 0)
        follower.disableIfInvisible, follower.enableAll = not case.beyondEdges, not case.off
        shared.cullDistance, view.camera.orthographic = case.cull or 0, case.orthographic or false
        assert(shownAfterAFrame() == case[1], class .. " " .. i)
    end

    -- The world's camera may end first, as at a change of the map.
    local eye, place = GameObject.New("eye"), plate.position
    shared.gameCamera = eye:AddComponent("Camera")
    eye:DestroyImmediate()
    assert(shownAfterAFrame() == 1)
    u.at(plate, place.x, place.y, place.z, 0)
    shared.gameCamera = view.camera

    target:Destroy()
    driver.wait(2)
    assert(plate.activeSelf == (class == "HUDFollowTarget"), "that of the canvas goes with its target")
    plate:Destroy()
    u.logged()
    local aimless = view.add("plate", root):AddComponent(class)
    driver.wait()
    u.logged("Expected to have 'target' set to a valid transform")
    assert(not aimless.enabled)
end

local bubble = view.add("bubble", view.canvas):AddComponent("RectTransform")
local words = view.add("words", bubble.gameObject):AddComponent("RectTransform")
words.gameObject:AddComponent("TopTalkSizeScale")
for _, case in ipairs({ { 19, 50 }, { 20, 70 }, { 76, 110 }, { 38, 70 }, { 80, 70 }, { 57, 90 } }) do
    words.sizeDelta = { x = 10, y = case[1] }
    driver.wait()
    assert(bubble.sizeDelta.x == 280 and bubble.sizeDelta.y == case[2], case[1])
end

local tween = bubble.gameObject:AddComponent("QGUITweenPosition")
tween.from, tween.to, tween.duration = v(0, 7, 0), v(-4000, 7, 0), 1
bubble.gameObject:AddComponent("BarrageResetTween")
driver.wait(3)
assert(tween.enabled and bubble.anchoredPosition.x < -900)
driver.wait(4)
assert(not tween.enabled and bubble.anchoredPosition.x == 0 and bubble.anchoredPosition.y == 0)
u.logged()
