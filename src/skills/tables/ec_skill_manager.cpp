/*
 * Reads the XML skill tables into maps of shared records and looks them up by id. Init runs the
 * three loads; each empties its maps and sends the records of its files through EachRecord to an
 * Add method, which builds a record from the attributes and enters it under its id. A false from
 * an Add method stops the load, while a malformed attribute throws past it. The Get methods end in
 * LookUp and hand out the shared record itself, so a change made by one holder is seen by the
 * others.
 */
#include "skills/tables/ec_skill_manager.h"

#include "engine/core/log.h"
#include "resources/afile_wrapper.h"
#include "script/lua_state.h"
#include "script/lua_static.h"
#include "skills/tables/attribute_reader.h"

#include <algorithm>

namespace skills {

namespace {

/// Every child element of the file's root is a record, whatever its tag.
template <class F>
bool EachRecord(const char* file, F add)
{
    // The root and the readers made from it point into this document, so it has to live until the
    // last record is added.
    pugi::xml_document document;
    pugi::xml_node root;
    try {
        root = ParseXml(document, resources::AFileWrapper::af_ReadAllText(file));
    } catch (const XmlError& error) {
        // Parse errors get the file's name here. Errors from AttributeReader carry it already,
        // which is why the walk stands outside the try block.
        throw XmlError(file + std::string(": ") + error.what(), error.isRootMissing);
    }
    return AttributeReader(file, root).EachChild(add);
}

// Returns false so that a caller can warn and fail in one return statement.
bool Refuse(const std::string& warning)
{
    Log::Warning(warning);
    return false;
}

template <class T>
std::shared_ptr<T> LookUp(const std::unordered_map<int, std::shared_ptr<T>>& map, int id, const char* warning,
                          bool withStack)
{
    if (const auto found = map.find(id); found != map.end())
        return found->second;
    std::string text = warning + ToText(id);
    // The traceback shows which script asked for the id. It needs a Lua state, so without one the
    // plain warning goes out.
    if (withStack && script::wLua::L)
        text += '\n' + script::LuaStatic::GetTraceBack(script::wLua::L->L(), "Lua traceback:");
    Log::Warning(text);
    return nullptr;
}

std::shared_ptr<ECPerform> ReadPerform(const AttributeReader& element)
{
    // One name for each effect slot. The loop below runs to FxIDNum, so a larger FxIDNum needs
    // more names in both arrays.
    static constexpr const char* gfxNames[] = {"SkillGfxID1", "SkillGfxID2", "SkillGfxID3", "SkillGfxID4"};
    static constexpr const char* sfxNames[] = {"SkillSfxID1", "SkillSfxID2", "SkillSfxID3", "SkillSfxID4"};
    auto perform = std::make_shared<ECPerform>();
    perform->ID = element.Integer("ID");
    perform->Type = element.Enumerator<e_Perform_Type>("Type");
    perform->Type2 = element.Enumerator<e_Perform_Type2>("PerformType");
    perform->TTL = element.Float("Time");
    perform->AnmName = element.String("AnmName");
    perform->CtrlType = element.Enumerator<e_Ctrl_Type>("CtrlType1");
    perform->CtrlArg = element.Enumerator<e_Ctrl_Arg>("CtrlType2");
    perform->Grab = element.Flag("IsGrab");
    perform->Weak = element.Flag("IsWeak");
    perform->AttackType = element.Enumerator<EXP_ATTACK_TYPE>("AttackType");
    perform->Att = element.Integer("Att");
    perform->HitGfxID = element.Integer("HitGfx");
    perform->HitSfxID = element.Integer("HitSfx");
    perform->ShoutOdds = element.Float("ShoutOdds");
    for (std::size_t i = 0; i < ECPerform::FxIDNum; ++i) {
        perform->SkillGfxIDs[i] = element.Integer(gfxNames[i]);
        perform->SkillSfxIDs[i] = element.Integer(sfxNames[i]);
    }
    return perform;
}

std::shared_ptr<ECPerform> ReadSubObjectPerform(const AttributeReader& element)
{
    auto perform = std::make_shared<ECPerform>();
    perform->Type = element.Enumerator<e_Perform_Type>("Type");
    perform->ID = element.Integer("ID");
    // A sub-object's perform has a single effect, which takes slot 0. The other slots stay 0, for
    // none, and TTL and the control fields keep their defaults too.
    perform->SkillGfxIDs[0] = element.Integer("GfxID");
    perform->HitGfxID = element.Integer("HitGfx");
    perform->HitSfxID = element.Integer("HitSfx");
    return perform;
}

void ReadChangeSelfPos(ECSkill& skill, const AttributeReader& element)
{
    skill.ChangeSelfPos = true;
    skill.ChangeSelfPosPerformIdx = element.Integer("PerformIdx");
    skill.ChangeSelfPosType = element.Enumerator<e_ChangeSelfPos_Type>("Type");
    skill.DistToDestRatio = element.Float("DistToDestRatio");
    // AddSkill has already filled these two fields from MinDistance and MaxDistance, and they are
    // overwritten here, with 0 for an absent attribute. With a MaxDistance of 10 and a MaxDisplace
    // of 6, the skill ends up with 6.
    skill.MinDisplace = element.Float("MinDisplace");
    skill.MaxDisplace = element.Float("MaxDisplace");
    // Only a 1 sets these three: a 2 reads as false here, though it would be true for IsGrab or
    // IsWeak of a perform.
    skill.Passable = element.StrictFlag("Pass");
    skill.ServerMove = element.StrictFlag("ServerMove");
    skill.MultiMove = element.StrictFlag("MultiMove");
}

std::shared_ptr<ECSkillMoveJumpInfo> ReadMoveJumpInfo(const AttributeReader& element)
{
    auto info = std::make_shared<ECSkillMoveJumpInfo>();
    info->Type = element.Enumerator<e_SkillMoveJumpInfo_Type>("Type");
    info->PerformIdx = element.Integer("PerformIdx");
    info->BeginTime = element.Float("BeginTime");
    info->EndTime = element.Float("EndTime");
    info->UpTimeRatio = element.Float("UpTimeRatio");
    // Attribute and field have different names; the number is taken over unchanged.
    info->UpDisplace = element.Float("UpAcceleration");
    return info;
}

}   // namespace

// Init is the only load registered for scripts, so they fill the tables as a whole. HasSkillGfx
// lets them test an id without the warning that GetSkillGfx logs.
void ECSkillManager::Describe(ClassRecord<ECSkillManager>& c)
{
    c.Constructor<>("Create");
    c.Method("Init", &ECSkillManager::Init);
    c.Method("GetSkill", &ECSkillManager::GetSkill);
    c.Method("GetPerform", &ECSkillManager::GetPerform);
    c.Method("GetSubObjectSkill", &ECSkillManager::GetSubObjectSkill);
    c.Method("GetSubObjectPerform", &ECSkillManager::GetSubObjectPerform);
    c.Method("GetSkillGfx", &ECSkillManager::GetSkillGfx);
    c.Method("HasSkillGfx", &ECSkillManager::HasSkillGfx);
}

// A refused record logs twice, once in the Add method and once here. An exception passes straight
// through, without the second warning.
bool ECSkillManager::Init()
{
    if (!LoadSkillData())
        return Refuse("Failed to load skill data");
    if (!LoadSkillGfxData())
        return Refuse("Failed to load skill gfx data");
    if (!LoadSubObjectSkillData())
        return Refuse("Failed to load subobject skill data");
    return true;
}

bool ECSkillManager::LoadSkillData()
{
    SkillMap.clear();
    // AddPerform reuses a perform whose id is in this map, so without the clearing a second load
    // would keep the old performs. Records that someone still holds live on through their shared
    // pointers.
    PerformMap.clear();
    auto add = std::bind_front(&ECSkillManager::AddSkill, this);
    // Both files fill the same maps, so a skill id that stands in both counts as a duplicate. The
    // second file is not read once the first has failed.
    return EachRecord("Configs/SkillData_1.xml", add) && EachRecord("Configs/SkillData_2.xml", add);
}

bool ECSkillManager::LoadSkillGfxData()
{
    SkillGfxMap.clear();
    return EachRecord("Configs/SkillGfxData.xml", std::bind_front(&ECSkillManager::AddSkillGfx, this));
}

bool ECSkillManager::LoadSubObjectSkillData()
{
    SubObjectSkillMap.clear();
    SubObjectPerformMap.clear();
    return EachRecord("Configs/SubObjectSkillData_1.xml", std::bind_front(&ECSkillManager::AddSubObjectSkill, this));
}

bool ECSkillManager::AddSkill(const AttributeReader& element)
{
    auto skill = std::make_shared<ECSkill>();
    skill->ID = element.Integer("ID");
    // Tested ahead of the children, so that the performs of a duplicate skill do not reach
    // PerformMap.
    if (SkillMap.contains(skill->ID))
        return Refuse("Failed to add skill, ID: " + ToText(skill->ID));
    skill->Type = element.Enumerator<e_Skill_Type>("Type");
    skill->Name = element.String("Name");
    skill->Rank = element.Integer("Rank");
    skill->CtrlRank = element.Integer("CtrlRank");
    skill->CanPushMove = element.FlagOrEmpty("Move");
    skill->CastInCtrl = element.FlagOrEmpty("CastInCtrl");
    skill->MinDisplace = element.Float("MinDistance");
    skill->MaxDisplace = element.Float("MaxDistance");
    // The map and the lambda below share this one record, so the children still complete it after
    // it is entered. If one of them throws, the skill stays in the map with the children read so
    // far.
    SkillMap.emplace(skill->ID, skill);

    return element.EachChild([&](const AttributeReader& child) {
        if (child.HasTag("Perform"))
            AddPerform(*skill, child);
        else if (child.HasTag("ChangeSelfPosInfo"))
            ReadChangeSelfPos(*skill, child);
        else if (child.HasTag("MoveJumpInfo"))
            skill->SkillMoveJumpInfoList.push_back(ReadMoveJumpInfo(child));
        // A child with any other tag is passed over, and the walk goes on.
        return true;
    });
}

// Appends a perform to the skill in the file's order. If the id is known already, the skill shares
// that record; only ID and Force are then read from this element, and its other attributes have no
// effect.
void ECSkillManager::AddPerform(ECSkill& skill, const AttributeReader& element)
{
    const int id = element.Integer("ID");
    // Read before anything is entered: an absent Force throws while the skill's list and
    // PerformMap are still without this perform.
    const std::string_view force = element.RequiredString("Force");
    auto entry = PerformMap.find(id);
    if (entry == PerformMap.end())
        entry = PerformMap.emplace(id, ReadPerform(element)).first;

    skill.PerformList.push_back(entry->second);
    skill.PerformCount = static_cast<int>(skill.PerformList.size());
    // A perform that is listed twice counts twice: times of 0.5, 0.5 and 1 make a TTL of 2.
    skill.TTL += entry->second->TTL;
    // In UTF-8 each byte after a character's first has 10 as its top two bits, so this counts
    // characters, not bytes. A text of one character is dropped, even if it takes two bytes, while
    // "12" counts 2 and is kept. ForceParams can therefore be shorter than PerformList, and an
    // index into one does not fit the other.
    auto beginsCharacter = [](char byte) { return (byte & 0xc0) != 0x80; };
    if (std::ranges::count_if(force, beginsCharacter) > 1)
        skill.ForceParams.emplace_back(force);
}

bool ECSkillManager::AddSkillGfx(const AttributeReader& element)
{
    auto gfx = std::make_shared<ECSkillGfx>();
    gfx->ID = element.Integer("ID");
    if (SkillGfxMap.contains(gfx->ID))
        return Refuse("Failed to add existed skill gfx");
    gfx->FilePath = element.String("FilePath");
    gfx->BornTime = element.Float("Time");
    gfx->RefBone = element.String("RefBone");
    gfx->Pos = {element.Float("Pos_x"), element.Float("Pos_y"), element.Float("Pos_z")};
    gfx->Rot = {element.Float("Rot_x"), element.Float("Rot_y"), element.Float("Rot_z")};
    // These three are words, unlike the numeric flags of the other records: a 1 here throws.
    gfx->AsChild = element.Boolean("AsChild");
    gfx->SkillTargetPos = element.Boolean("SkillTargetPos");
    gfx->AnmScope = element.Boolean("AnmScope");
    gfx->AutoPosRot = element.Enumerator<e_SkillGfxAutoPosRot>("AutoPosRot");
    // Entered last, so a record with a malformed attribute does not get into the map.
    SkillGfxMap.emplace(gfx->ID, gfx);
    return true;
}

bool ECSkillManager::AddSubObjectSkill(const AttributeReader& element)
{
    auto skill = std::make_shared<ECSubObjSkill>();
    skill->ID = element.Integer("ID");
    if (SubObjectSkillMap.contains(skill->ID))
        return Refuse("Failed to add subobject skill, ID: " + ToText(skill->ID));
    element.EachChild([&](const AttributeReader& child) {
        if (child.HasTag("Perform")) {
            const auto& perform = skill->PerformList.emplace_back(ReadSubObjectPerform(child));
            // A repeated id replaces the entry in this map, while the earlier skill keeps its own
            // record in its list.
            SubObjectPerformMap[perform->ID] = perform;
        }
        return true;
    });
    // Unlike in AddSkill, the skill is entered after its children. If one of them throws, the
    // performs read so far are in their map but the skill is not.
    SubObjectSkillMap.emplace(skill->ID, skill);
    return true;
}

std::shared_ptr<ECSkill> ECSkillManager::GetSkill(int iSkillID) const
{
    return LookUp(SkillMap, iSkillID, "Failed to get skill, ID: ", true);
}

std::shared_ptr<ECPerform> ECSkillManager::GetPerform(int iPerfromID) const
{
    return LookUp(PerformMap, iPerfromID, "Failed to get perform, ID: ", true);
}

std::shared_ptr<ECPerform> ECSkillManager::GetSubObjectPerform(int iPerfromID) const
{
    return LookUp(SubObjectPerformMap, iPerfromID, "Failed to get subobject perform, ID: ", true);
}

std::shared_ptr<ECSkillGfx> ECSkillManager::GetSkillGfx(int iGfxID) const
{
    // An unused effect slot of a perform holds 0, so a caller can pass its slots on as they are
    // without a warning for the empty ones.
    return iGfxID == 0 ? nullptr : LookUp(SkillGfxMap, iGfxID, "Failed to get skill gfx, ID: ", false);
}

std::shared_ptr<ECSubObjSkill> ECSkillManager::GetSubObjectSkill(int id) const
{
    return id == 0 ? nullptr : LookUp(SubObjectSkillMap, id, "Failed to get subobject skill, ID: ", false);
}

}   // namespace skills
