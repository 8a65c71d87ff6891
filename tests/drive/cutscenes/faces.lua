-- Face presets, the anchors of talking models, and a beat that is played, scrubbed, saved and read.
local d, u, write = require("dramas"), require("units"), require("write_file")
local hero = d.load("hero.prefab"):Instantiate()
local tiles = {}
for _, name in ipairs({ "eye", "mouth" }) do
    local part = d.load("quad.prefab"):InstantiateWithParent(hero.transform)
    part.name = name
    tiles[name] = function() return part:GetComponent("MeshRenderer").material:GetFloat("_Tile") end
end
-- The eye's sheet has eight tiles in a row, of which only the last is white.
local view, eye = require("flat_view"), hero:FindChild("eye")
local sheet = Texture2D.Texture2D(8, 1, TextureFormat.RGBA32, false, false)
for x = 0, 7 do sheet:SetPixel(x, 0, x == 7 and Color.Color(1, 1, 1, 1) or Color.Color(0, 0, 0, 1)) end
sheet:Apply()
local skin = require("paint")(eye, "Lumen Crest/Character", 1, 1, 1)
skin:SetTexture("_MainTex", sheet)
skin:SetVector("_TileGrid", { x = 8, y = 1, z = 0, w = 0 })
eye.position = u.v(1, 0, 0)

local function highest(name, frames)
    local most = 0
    for _ = 1, frames do
        driver.wait()
        most = math.max(most, tiles[name]())
    end
    return most
end

local preset = PlayerFaceData.PlayerFaceData()
preset.eyes, preset.mouth, preset.controlMouth = 7, 8, false
function MakeFace(model, name)
    assert(name == "angry", "no such face")
    PlayerFace.MakeFace(model, preset)
end
PlayerFace.MakeFace(hero, "angry")
assert(highest("mouth", 30) == 0 and tiles.eye() == 7)
assert(view.at(1, 0) > 50)
PlayerFace.MakeFaceNormal(hero)
driver.wait()
view.shows(1, 0, view.black)
assert(highest("eye", 40) == 2, "it blinks again")
PlayerFace.MakeFace(hero, "other")
u.logged("failed to call MakeFace: ")

local right = d.object("root_right")
local setting = d.event(right, "talker", "TakingModelSetting")
setting:DefaultSetting()
u.at(right, 0, 0, 0)   -- two anchors are missing
local left = d.object("root_left"), d.object("root_middle")
setting:DefaultSetting()
u.at(right, 0.9, -1.35, 6)
u.faces(right, 190)
u.at(left, 0, 0, 0)
setting.offsetValueX, right.eulerAngles = 0.1, u.v(0, 90, 0)
setting:SaveSetting()
setting:ImportSetting()
u.at(right, 1, -1.35, 6)
u.faces(right, 90)

-- The beat: "@raise" for 2 s, then "@stand"; a face from 1 to 3; an effect and a side speech from 0.5 to 1.75.
PlotHelper.ReadAllExcelData()
local ui, side = d.object("ui"), d.object("side")
local dialog = d.object("dialog", ui)
local function stage()
    local beat = d.event(nil, "beat", "PlotMgr")
    beat:SetPlayer(hero)
    beat:SetUi(ui)
    beat:SetspeakOther(side)
    return beat
end
local function add(beat, kind, fields)
    local event = beat:AddEventItem(kind)
    for key, value in pairs(fields) do event[key] = value end
    return event
end
local spark = d.event(nil, "spark", "ParticleSystem", { playOnEnable = false }).gameObject
local beat = stage()
beat.id, beat.speakDuration, beat.defaultAnim, beat.content = 12, 0, "@stand", "not stored"
add(beat, 0, { AnimList = { "@raise" } })
add(beat, 3, { startTime = 1, duration = 2, eyesPara = 5, mouthPara = 6 })
add(beat, 4, { startTime = 0.5, duration = 1.25, effectPrefab = spark })
add(beat, 6, { startTime = 0.5, duration = 1.25, solo = true })
assert(beat:AddEventItem(0) and #beat.events == 4)

local function look()
    return ("%.1f %d %s %s"):format(hero:FindChild("arm").localPosition.y, tiles.mouth(), tostring(side.activeSelf),
        tostring(hero:FindChild("spark") ~= nil))
end
local function scrub(on, ...)
    for _, time in ipairs({ ... }) do on:SetRunningTime(time) end
    driver.wait(2)
    return look()
end
beat:Play()
driver.wait(12)
assert(not dialog.activeSelf)
local played = hero:FindChild("arm").localPosition.y
d.near(played, 15, 1.3)   -- the animator is up to a frame ahead
assert(look():find(" 6 true true"), look())
beat:Stop()
assert(scrub(beat, 1.25, 1.5) == "15.0 6 true true", look())
assert(scrub(beat, 3.25, 3.5) == "-1.5 0 false false", look())
assert(scrub(beat, 1.6, 1.5) == "15.0 6 true true", look())
local function sparks() return hero:FindChild("spark"):GetComponent("ParticleSystem").particleCount end
local many = sparks()
scrub(beat, 1)
assert(sparks() > 0 and math.abs(2 * sparks() - many) <= 2, "the effect stands at its own time")
assert(scrub(beat, 0.25) == "2.5 0 false false", look())
beat:Play()
driver.wait(12)
d.near(hero:FindChild("arm").localPosition.y, played)   -- scrubbing has left nothing standing still
beat:Stop()
u.logged()

local record = beat:SavePlotData()
u.logged("需要添加特效资源到ResPathConfig.xls表,spark")
local folder = PlotHelper.GetLuaConfigExportPath()
local data = folder:match("(.-)/%.%./")
os.execute("rm -rf '" .. folder .. "'")
write(data .. "/Tools/PlotEditor/Script/Lua/plotDataConvert.lua", [[
    function plotDataExport(json, path)
        print("to", 1)
        assert(io.open(path, "w")):write(("return %q"):format(json))
    end
    function plotDataImport(path) return dofile(path) end
]])
write(folder .. "notes.txt", "")
PlotHelper.ExportPlotData(record)
local log = driver.log()
assert(log[1].text:find([[导出Json格式:{"id":12,"stayTime":100]], 1, true) and log[2].text == "LUA:to\t1", log[1].text)
assert(table.concat(PlotHelper.GetAllLuaConfig()) == "12")

local again = stage()
again:ReadPlotData(PlotHelper.ImportPlotData("12"))
assert(again.content == "" and #again.events == 4)
assert(scrub(again, 1.25, 1.5) == "15.0 6 true false", look())
assert(not pcall(PlotHelper.ImportPlotData, "13"))
u.raises("inside the folder", PlotHelper.ImportPlayerFaceData, "../12")
