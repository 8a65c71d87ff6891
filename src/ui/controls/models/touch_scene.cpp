/*
 * Plays an act when a part of a model's body is clicked. LoadPlayer builds the actor, notes which
 * of the listed parts it has colliders for and fetches the acts given to that model earlier.
 * SetTouchAction changes one of them, and Update turns a click into a ray whose hit collider's
 * name picks the act. The map from parts to acts is one object shared by the component and its
 * store by model, so an edit survives loading another model. RTT is separate: it only hands a
 * texture to a widget.
 */
#include "ui/controls/models/touch_scene.h"

#include "engine/core/scene/scene.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "skills/authoring/player_entity.h"
#include "skills/authoring/skill_helper.h"

namespace ui {

namespace {

constexpr const char* touchableParts[] = {"ui_head", "ui_chest", "ui_hand",  "ui_Hip",   "ui_leg",
                                          "ui_foot", "ui_add01", "ui_add02", "ui_add03", "ui_add04"};

/// Sorted, without folder and ending.
std::vector<std::string> NamesBelowData(const std::string& folder, std::string_view ending)
{
    std::vector<std::string> names;
    for (const std::string& path : Folder::Files(AppFolders::Instance().data + folder, true)) {
        // Without a slash, rfind gives npos, and adding 1 wraps that to 0, so the whole path
        // counts as the name. For "a/b/hero.prefab" the start is 4 and the length 15 - 7 - 4 = 4,
        // which leaves "hero".
        const std::size_t start = path.rfind('/') + 1;
        if (path.ends_with(ending))
            names.push_back(path.substr(start, path.size() - ending.size() - start));
    }
    std::ranges::sort(names);
    return names;
}

}   // namespace

void TouchScene::Describe(ClassRecord<TouchScene>& c)
{
    c.Field("PlayerParent", &TouchScene::PlayerParent);
    c.Field("Camera", &TouchScene::Camera);
    c.Field("PlayerIndex", &TouchScene::PlayerIndex);
    c.Field("PlayerName", &TouchScene::PlayerName);
    c.Property("Players", &TouchScene::Players);
    c.Property("Acts", &TouchScene::Acts);
    c.Property("ActSelects", &TouchScene::ActSelects);
    c.Property("TouchAction", &TouchScene::TouchAction);
    c.Method("SetTouchAction", &TouchScene::SetTouchAction);
    c.Method("LoadPlayer", &TouchScene::LoadPlayer);
    c.Method("RefreshActs", &TouchScene::RefreshActs);
}

void TouchScene::Created()
{
    Players = NamesBelowData("/arts/avatar/prefab", ".prefab");
}

void TouchScene::Destroyed()
{
    if (const auto player = std::exchange(m_player, nullptr))
        player->Destroy();
}

void TouchScene::Update(float)
{
    if (!m_player)
        return;
    m_player->Update();
    // Asked again, since m_player is a member that may have been emptied while the actor updated.
    if (m_player && Input::WentDown(MouseButton::Left))
        PlayActAt(Input::MousePosition());
}

void TouchScene::PlayActAt(Vector2 screenPoint)
{
    if (!Camera)
        throw std::logic_error("TouchScene has no Camera");
    const Ray ray = Camera->ScreenRay(screenPoint);
    const auto hit = Physics::Raycast(ray.origin, ray.direction, 1000, LayerMask(Layers::UI_Forever));
    // A miss and a collider that is no listed part both give end(), so one test covers them.
    const auto part = hit ? m_touchAction->find(hit->collider->Object().Name()) : m_touchAction->end();
    if (part == m_touchAction->end() || part->second.empty())
        return;
    // This copy keeps the actor alive through both calls, even if the member is replaced
    // meanwhile.
    const auto player = m_player;
    player->SetCurSkillAct(skills::SkillHelper::LoadFileFormDefaultPath(part->second).get());
    player->PlayCurSkill(0, 3);
}

void TouchScene::SetTouchAction(const std::string& part, const std::string& act)
{
    if (!m_touchAction->contains(part))
        throw std::invalid_argument("TouchScene: the model has no part " + part);
    (*m_touchAction)[part] = act;
    RefreshActs();
}

void TouchScene::LoadPlayer()
{
    if (m_player)
        m_player->Destroy();
    m_player = std::make_shared<skills::PlayerEntity>(PlayerName);
    // A new map, not a cleared one: the old map still belongs to the former model's entry in
    // m_touchDatas, and clearing it would lose those acts.
    m_touchAction = std::make_shared<PartActs>();
    if (GameObject* model = m_player->Model()) {
        for (const char* part : touchableParts) {
            if (skills::SkillHelper::GetComponentInChildren<Collider>(*model, part))
                m_touchAction->emplace(part, "");
        }
        model->Transform().SetParent(PlayerParent.Get(), false);
    }
    // Before RefreshActs, which looks up the place of each restored act.
    RestoreTouchAction();
    RefreshActs();
}

void TouchScene::RestoreTouchAction()
{
    const auto known = m_touchDatas.find(PlayerName);
    if (known != m_touchDatas.end()) {
        for (auto& [part, act] : *m_touchAction)
            act = (*known->second.TouchAction)[part];
        // The stored entry now shares the new map, so later calls of SetTouchAction reach it
        // without a further step.
        known->second.TouchAction = m_touchAction;
    } else if (!m_touchAction->empty()) {
        // Counted before the entry is added: the first model gets 1, the second 2.
        const int id = static_cast<int>(m_touchDatas.size()) + 1;
        m_touchDatas[PlayerName] = {id, PlayerName, m_touchAction};
    }
}

void TouchScene::RefreshActs()
{
    Acts = NamesBelowData("/SkillConfig", ".txt");
    // Plain containment: for the model hero1, the acts of hero10 stay too.
    std::erase_if(Acts, [&](const std::string& act) { return act.find(PlayerName) == std::string::npos; });
    ActSelects.clear();
    // Goes through the array, not the map, so that the rows keep the array's order instead of the
    // alphabet's.
    for (const char* part : touchableParts) {
        if (!m_touchAction->contains(part))
            continue;
        const auto act = std::ranges::find(Acts, m_touchAction->at(part));
        ActSelects.push_back({part, act == Acts.end() ? -1 : static_cast<int>(act - Acts.begin())});
    }
}

void RTT::Describe(ClassRecord<RTT>& c)
{
    c.Field("pic", &RTT::pic);
}

void RTT::Start()
{
    GameObject* root = Scene::Find("UI Root(2D)");
    foundation::ECOzmicHelper::RequireChild<UITexture>(root, {"Charactor", "SubPanel_Char", "Img_Char"})
        .SetMainTexture(pic);
}

}   // namespace ui
