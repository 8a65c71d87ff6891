-- The four files of the skill tables: every attribute, the look-ups, and what is said of files that are wrong.
local files = {
    SkillData_1 = [[
        <Skill ID="1" Type="4" Name="Sweep" Rank="2" CtrlRank="3" Move="2" CastInCtrl="" MinDistance="1" MaxDistance="9">
            <Perform ID="10" Type="2" PerformType="41" Time="0.5" AnmName="cast" CtrlType1="6" CtrlType2="5" IsGrab="1"
                IsWeak="7" AttackType="12" Att="13" HitGfx="14" HitSfx="15" ShoutOdds="0.25" Force="up"
                SkillGfxID1="1" SkillGfxID2="2" SkillGfxID3="3" SkillGfxID4="4"
                SkillSfxID1="5" SkillSfxID2="6" SkillSfxID3="7" SkillSfxID4="8"/>
            <Perform ID="11" Time="0.25" AnmName="" Force="é"/> text <Other ID="x"/>
            <Perform ID="12" Time="2" Force=""/>
            <ChangeSelfPosInfo PerformIdx="1" Type="3" DistToDestRatio="0.5" MinDisplace="4" Pass="2" ServerMove="1" MultiMove="1"/>
            <MoveJumpInfo Type="2" PerformIdx="1" BeginTime="0.5" EndTime="1.5" UpTimeRatio="0.75" UpAcceleration="6"/>
        </Skill>]],
    SkillData_2 = [[<Any ID="2" Type="1" CastInCtrl="1" MinDistance="1" MaxDistance="9"><Perform ID="10" Time="x" Force="down"/></Any>]],
    SkillGfxData = [[<SkillGfx ID="1" FilePath="a.prefab" Time="0.5" RefBone="head" Pos_x="1" Pos_y="2" Pos_z="3"
        Rot_x="4" Rot_y="5" Rot_z="6" AsChild="TRUE" SkillTargetPos="false" AnmScope="True" AutoPosRot="3"/>]],
    SubObjectSkillData_1 = [[<S ID="5"><Perform ID="50" GfxID="9"/><Perform ID="50" Type="3" GfxID="1" HitGfx="2" HitSfx="3"/></S>]],
}
local manager = ECSkillManager.Create()
local function init(changed)
    for name, text in pairs(files) do
        require("write_file")(EntryPoint.AssetsPath .. "/configs/" .. name:lower() .. ".xml",
                              "<Root>" .. (changed[name] or text) .. "</Root>")
    end
    return manager:Init()
end
local function has(record, fields)
    for name, value in pairs(fields) do assert(record[name] == value, name .. ": " .. tostring(record[name])) end
end
local function text(...) return table.concat({ ... }, " ") end
local function logged()
    local texts = {}
    for i, line in ipairs(driver.log()) do texts[i] = line.kind .. ": " .. line.text:gsub("(Lua traceback:).*", "%1") end
    return table.concat(texts, " | ")
end

logged()
assert(init{} and logged() == "")
local skill, other = manager:GetSkill(1), manager:GetSkill(2)
has(skill, { ID = 1, Type = 4, Name = "Sweep", Rank = 2, CtrlRank = 3, CanPushMove = true, CastInCtrl = false,
    PerformCount = 3, TTL = 2.75, ChangeSelfPos = true, ChangeSelfPosPerformIdx = 1, ChangeSelfPosType = 3,
    DistToDestRatio = 0.5, MinDisplace = 4, MaxDisplace = 0, Passable = false, ServerMove = true, MultiMove = true,
    StartByClient = true, UpdateByClient = false })
has(other, { CastInCtrl = true, ChangeSelfPos = false, TTL = 0.5, StopByClient = true })
assert(other.Name == nil and text(other:GetDistanceRange()) == "1 9")
assert(text(skill:GetForceParams()) == "up" and text(other:GetForceParams()) == "down")
local perform = manager:GetPerform(10)
has(perform, { Type = 2, Type2 = 41, TTL = 0.5, AnmName = "cast", CtrlType = 6, CtrlArg = 5, Grab = true, Weak = true,
    AttackType = 12, Att = 13, HitGfxID = 14, HitSfxID = 15, ShoutOdds = 0.25, FxIDNum = 4 })
assert(text(perform:get_skill_gfx_ids()) == "1 2 3 4" and text(unpack(perform.SkillSfxIDs)) == "5 6 7 8")
assert(text(perform:get_type()) == "2 41" and perform:get_anm_name() == "cast" and other:GetPerform(0) == perform)
assert(text(skill:GetMoveJumpInfo(1)) == "2 0.5 1.5 0.75 6" and skill:GetMoveJumpInfo(0) == nil)
local gfx = manager:GetSkillGfx(1)
has(gfx, { FilePath = "a.prefab", BornTime = 0.5, RefBone = "head", AsChild = true })
assert(text(gfx.Pos.x, gfx.Pos.y, gfx.Pos.z, gfx.Rot.x, gfx.Rot.y, gfx.Rot.z) == "1 2 3 4 5 6")
local last = manager:GetSubObjectPerform(50)
has(last, { Type = 3, HitGfxID = 2, HitSfxID = 3 })
assert(last.SkillGfxIDs[1] == 1 and manager:GetSubObjectSkill(5).PerformList[2] == last)
assert(text(skill:GetGfxAddonDelayTime(0), skill:GetGfxAddonDelayTime(1), skill:GetGfxAddonDelayTime(2)) == "0 0.5 0.75")
assert(skill:GetNextPerform(10).ID == 11 and skill:ContainsPerform(12) and not other:ContainsPerform(12))

for expected, miss in pairs{
    ["Warning: Failed to get skill, ID: 7\nLua traceback:"] = function() return manager:GetSkill(7) end,
    ["Warning: Failed to get perform, ID: 0\nLua traceback:"] = function() return manager:GetPerform(nil) end,
    ["Warning: Failed to get subobject perform, ID: 7\nLua traceback:"] = function() return manager:GetSubObjectPerform(7) end,
    ["Warning: Failed to get skill gfx, ID: 7"] = function() return manager:GetSkillGfx(7) end,
    ["Warning: Failed to get subobject skill, ID: 7"] = function() return manager:GetSubObjectSkill(7) end,
    ["Message: Failed to get perform, skill ID: 1, perform index: 3"] = function() return skill:GetNextPerform(12) end,
    [""] = function() return manager:HasSkillGfx(7) or manager:GetSkillGfx(0) or manager:GetSubObjectSkill(0) end,
} do
    assert(miss() == nil and logged() == expected, expected)
end

-- Gaps that scripts leave in the lists are skipped.
skill.PerformList = { perform, nil, manager:GetPerform(12) }
assert(skill:GetLifeTime() == 2.5 and skill:GetNextPerform(10).ID == 12 and skill:GetGfxAddonDelayTime(2) == 0.5)
assert(logged() == "Warning: Can not find perform of index 1 in Skill 1" and not pcall(skill.GetGfxAddonDelayTime, skill, 1))

for name, expected in pairs{
    SkillData_1 = "Warning: Failed to add skill, ID: 1 | Warning: Failed to load skill data",
    SkillGfxData = "Warning: Failed to add existed skill gfx | Warning: Failed to load skill gfx data",
    SubObjectSkillData_1 = "Warning: Failed to add subobject skill, ID: 5 | Warning: Failed to load subobject skill data",
} do
    assert(init{ [name] = files[name]:rep(2) } == false and logged() == expected, name)
end

for wrong, expected in pairs{
    ['<Skill ID="2" Rank="1x"/>'] = 'an integer expected in attribute "Rank" of <Skill ID="2">, found "1x"',
    ['<Skill ID="2147483648"/>'] = 'an integer expected in attribute "ID"',
    ['<Skill MinDistance=""/>'] = 'a number expected in attribute "MinDistance" of <Skill>, found ""',
    ['<Skill><Perform ID="3"/></Skill>'] = 'a text expected in attribute "Force" of <Perform ID="3">, found none',
    ["<Skill>"] = "XML: ",
} do
    local ok, message = pcall(init, { SkillData_2 = wrong })
    assert(not ok and message:find("Configs/SkillData_2.xml: " .. expected, 1, true), message)
    assert(manager:GetSkill(1).Name == "Sweep")
end
