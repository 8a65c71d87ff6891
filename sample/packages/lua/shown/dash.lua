-- The space bar makes the host dash ahead, under a radial blur.
local panel = require("panel")
local walker = require("shown.walker")

local dash = {}

local distance, seconds = 6, 0.35
local watchers = {}
local view, blur
local rest = 0   -- seconds until the next one

-- `onDash(host, seconds)` is called at the start of every dash from now on.
function dash.Watch(onDash)
    table.insert(watchers, onDash)
end

-- Returns false while the host rests, is busy, is steered or plays in a drama.
function dash.Begin()
    local host = walker.host
    if rest > 0 or not host or host.figure.isBusy or not GameUtil.GetMainCamera().enabled then return false end
    if not walker.GoTo(host.object.position + host.object.forward * distance, distance / seconds) then return false end
    rest = 1
    blur = blur or view:AddComponent("ImageEffectRadialBlur")
    blur:PlayRadialBlurExr(seconds, 0.012, 0.06)
    blur.Sharpness = 20   -- the host stays sharp
    for _, onDash in ipairs(watchers) do onDash(host, seconds) end
    return true
end

function dash.Start()
    view = Scene.FindWithTag("MainCamera")
end

function dash.Tick(dt)
    rest = rest - dt
    if Input.KeyWentDown(Key.Space) and view.activeSelf and not panel.IsTyping() then dash.Begin() end
end

return dash
