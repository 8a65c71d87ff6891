/*
 * Creates the sandbox's actors, updates them once a frame and drops those that have ended.
 * SkillPlayScene drives it: Start brings the managers to life, and Update runs the actors and then
 * the skill conditions. Moves shift a model's parent, so monsters and summoned actors get a place
 * object of their own, while the player moves the shared "Player" object. The loops in Update
 * allow for lists that change while an actor runs.
 */
#include "skills/authoring/sandbox/skill_player_mgr.h"

#include "engine/core/scene/scene.h"
#include "engine/maths/random.h"
#include "foundation/movement/ec_utility.h"
#include "skills/authoring/sandbox/skill_play_data_mgr.h"
#include "skills/authoring/usable_numbers.h"

namespace skills::sandbox {

namespace {

// A handle whose object has ended counts as empty. The scene is searched before anything is made,
// so an existing object of that name is used and not doubled.
void FindOrCreate(Handle<GameObject>& parent, const char* name)
{
    if (!parent)
        parent = Scene::Find(name);
    if (!parent)
        parent = &GameObject::Create(name);
}

Vector3 TurnedAboutUp(const Vector3& way, float degrees)
{
    return Quaternion::AngleAxis(degrees, Vector3::Up()) * way;
}

// A scene position takes its height from the navigation mesh. Otherwise offsets count if at least
// one is above 0: z 3 and x -1 is 3 units ahead and 1 to the left. Failing that the spot is
// random: an angle of 30 and a radius of 5 give a point up to 5 units away, at most 30 degrees to
// either side.
Vector3 SummonedPosition(const Transform& caster, const SkillSummonedData& data)
{
    if (data.is_scene_pos)
        return {data.scene_x, foundation::ECUtility::GetNavMeshHeight({data.scene_x, 0, data.scene_z}), data.scene_z};
    if (data.offset_x > 0 || data.offset_z > 0)
        return caster.Position() + caster.Forward() * data.offset_z + caster.Right() * data.offset_x;
    const float angle = GlobalRandom().Float(-data.random_angle, data.random_angle);
    return caster.Position() + TurnedAboutUp(caster.Forward(), angle) * GlobalRandom().Float(0, data.random_r);
}

}   // namespace

void SkillPlayerMgr::Describe(ClassRecord<SkillPlayerMgr>& c)
{
    c.StaticProperty("Instance", [] { return Permanent(Instance()); });
    c.Method("GetPlayer", &SkillPlayerMgr::GetPlayer);
    c.Method("GetMonsters", &SkillPlayerMgr::GetMonsters);
    c.Method("CreatePlayer", &SkillPlayerMgr::CreatePlayer);
    c.Method("CreateMonster", &SkillPlayerMgr::CreateMonster);
    c.Method("CreateSummoned", &SkillPlayerMgr::CreateSummoned);
    c.Method("GetSummonedForward", &SkillPlayerMgr::GetSummonedForward);
    c.Method("Update", &SkillPlayerMgr::Update);
}

SkillPlayerMgr& SkillPlayerMgr::Instance()
{
    static SkillPlayerMgr& instance = *new SkillPlayerMgr;
    return instance;
}

void SkillPlayerMgr::FindParents()
{
    FindOrCreate(m_playerParent, "Player");
    FindOrCreate(m_monsterParent, "Monsters");
    FindOrCreate(m_summonedParent, "Sommoneds");
}

std::shared_ptr<SkillPlayer> SkillPlayerMgr::CreatePlayer(const std::shared_ptr<PlayerData>& data)
{
    // Checked before the old player goes, so null data leaves that one in place.
    RequirePlayerData(data);
    if (const auto before = std::exchange(m_player, nullptr))
        before->Destroy();
    // Repeated at each creation, because the parents may have ended with their scene since the
    // last one.
    FindParents();
    return m_player = std::make_shared<SkillPlayer>(data, &m_playerParent->Transform());
}

std::shared_ptr<SkillPlayer> SkillPlayerMgr::CreateMonster(const std::shared_ptr<PlayerData>& data)
{
    RequirePlayerData(data);
    FindParents();
    // With a shared parent, one monster's move would carry the others along.
    Transform& place = GameObject::Create("Monster", m_monsterParent.Get()).Transform();
    place.SetPositionAndRotation(m_player ? m_player->GetPos() : Vector3(), Quaternion::Identity());
    return m_monsters.emplace_back(std::make_shared<SkillPlayer>(data, &place));
}

void SkillPlayerMgr::CreateSummoned(const Transform& caster, const SkillSummonedData& data)
{
    // An unusable position, such as one from bad table values, is replaced by the caster's.
    // GetSummonedForward then finds no way to turn and takes the caster's forward axis.
    const Vector3 position = UsableOr(SummonedPosition(caster, data), caster.Position());
    const Vector3 forward = GetSummonedForward(caster, position, data.move_dir);
    FindParents();
    Transform& place = GameObject::Create("Summoned", m_summonedParent.Get()).Transform();
    place.SetPositionAndRotation(position, Quaternion::LookRotation(forward));
    const auto summoned = std::make_shared<SkillSummoned>(&place, forward, data);
    m_summoneds.push_back(summoned);
    summoned->Begin();
}

// The result isn't normalized: a destination 4 units away gives a vector of length 4, whatever the
// angle.
Vector3 SkillPlayerMgr::GetSummonedForward(const Transform& caster, const Vector3& destination, float angle) const
{
    const Vector3 way = destination - caster.Position();
    return way == Vector3() ? caster.Forward() : UsableOr(TurnedAboutUp(way, angle), caster.Forward());
}

void SkillPlayerMgr::Update()
{
    // Any actor may call scripts, which may create further ones.
    if (const auto player = GetPlayer())
        player->Update();
    // An index and a copied pointer, since a new monster may move the list's storage during the
    // call. Monsters added meanwhile get their update in this same frame.
    for (std::size_t i = 0; i < m_monsters.size(); ++i)
        std::shared_ptr(m_monsters[i])->Update();
    // Runs backwards, so that removing an entry skips none, and ones appended meanwhile wait for
    // the next frame. With three entries, removing the third leaves a size of 2 and goes on with
    // the second. The limit keeps the index valid if the list shrinks further.
    for (std::size_t i = m_summoneds.size(); i > 0; i = std::min(i - 1, m_summoneds.size())) {
        const auto summoned = m_summoneds[i - 1];
        summoned->Update();
        if (summoned->Finish || summoned->IsGone()) {
            std::erase(m_summoneds, summoned);
            summoned->Destroy();
        }
    }

    // What is left of an actor without a model are its sounds.
    for (const auto& monster : m_monsters) {
        if (monster->IsGone())
            monster->Destroy();
    }
    std::erase_if(m_monsters, [](const auto& monster) { return monster->IsGone(); });
    // Looks at the member itself, because GetPlayer already hides a player whose model is gone.
    if (m_player && m_player->IsGone())
        std::exchange(m_player, nullptr)->Destroy();
}

void SkillPlayScene::Start()
{
    Object().KeepOverSceneLoads();
    // Called for its constructor, which finds or makes the parent objects.
    SkillPlayerMgr::Instance();
    SkillPlayDataMgr::Instance().Load();
}

void SkillPlayScene::Update(float)
{
    // Actors go first, so conditions that their skills enter in this frame are there when the
    // conditions are updated.
    SkillPlayerMgr::Instance().Update();
    SkillConditionMgr::Instance().Update();
}

}   // namespace skills::sandbox
