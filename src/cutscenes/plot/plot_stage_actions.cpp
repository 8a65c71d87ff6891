/*
 * Puts two kinds of events on the stage: an effect attached to the character or the view, and a
 * side speech with name, text and model. PlotMgr drives both by time. Each keeps at most a handle
 * to one spawned object, which End destroys and which is replaced rather than added to. The effect
 * is posed for a given time instead of being left to run, so it follows scrubbing in both
 * directions, while the speech is set up once by Trigger.
 */
#include "cutscenes/plot/plot_stage_actions.h"

#include "cutscenes/plot/plot_mgr.h"
#include "effects/posing.h"
#include "engine/core/scene/subtree.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "ui/controls/models/qgui_model.h"

namespace cutscenes {

namespace {

// Shown as the name when the host speaks, and put in place of "%s" in a speech.
constexpr std::string_view HostNamePlaceholder = "主角名字占位";

}   // namespace

using foundation::ECOzmicHelper;

void PlotEffectAction::Describe(ClassRecord<PlotEffectAction>& c)
{
    c.Parent<PlotAction>();
    c.Field("effectPrefab", &PlotEffectAction::effectPrefab);
    c.Property("bindPoint", &PlotEffectAction::BindPoint, &PlotEffectAction::SetBindPoint);
    c.Field("onUi", &PlotEffectAction::onUi);
}

// The search runs below the player, so the player must be set first. The name is kept even if
// nothing is found, so saving doesn't lose it; the effect then has no bind transform and Attach
// gives it no parent.
void PlotEffectAction::SetBindPoint(std::string name)
{
    bindPoint = std::move(name);
    GameObject* found = m_player ? ECOzmicHelper::FindChildRecursively(m_player.Get(), bindPoint) : nullptr;
    m_bindTransform = found ? &found->Transform() : nullptr;
}

void PlotEffectAction::ReadData(const PlotEventData& record)
{
    PlotAction::ReadData(record);
    // A record of another type leaves the effect's own fields as they were.
    if (const auto* own = dynamic_cast<const PlotEffectActionData*>(&record)) {
        effectPrefab = AssetRef<Template>(PlotHelper::GetObjByResId(own->effectResId).As<Template>());
        SetBindPoint(own->bindPoint);
        onUi = own->onUi;
    }
}

std::shared_ptr<PlotEventData> PlotEffectAction::SaveData() const
{
    auto record = NewRecord<PlotEffectActionData>();
    record->effectResId = PlotHelper::ResIdToSave(effectPrefab.Get(), "需要添加特效资源到ResPathConfig.xls表,");
    record->bindPoint = bindPoint;
    record->onUi = onUi;
    return record;
}

void PlotEffectAction::End()
{
    PlotHelper::DestroyGo(std::exchange(m_instance, nullptr).Get());
}

void PlotEffectAction::UpdateTime(float time)
{
    // Besides the first use, this catches a prefab that was exchanged while its old instance is
    // still shown.
    if (effectPrefab && (!m_instance || m_source.Get() != effectPrefab.Get()))
        CreateEffectGo();
    if (!m_instance)
        return;
    // Repeated at each update, because the bind point and `onUi` can be edited while the effect is
    // visible.
    Attach();
    // Posing is skipped while the time stands still. A new instance has no posed time yet, so its
    // first update always poses it.
    if (std::exchange(m_posedTime, time) != time)
        effects::PoseEffect(m_particles, m_animations, time);
}

void PlotEffectAction::CreateEffectGo()
{
    // Removes the former instance, so two never show at once.
    End();
    m_source = effectPrefab.Get();
    GameObject& instance = Instantiate(*effectPrefab);
    m_instance = &instance;
    m_particles = HandlesBelow<ParticleSystem>(instance, false);
    m_animations = HandlesBelow<Animation>(instance, false);
    // Without this, an instance created at the same time as the last pose would stay unposed.
    m_posedTime.reset();
}

void PlotEffectAction::Attach()
{
    Transform& own = m_instance->Transform();
    // This test also guards the branch below, which reads the root's transform. Without a root the
    // effect keeps its present parent.
    if (onUi && !m_uiRoot)
        Log::Error("CreateEffectGo 没有找到ui跟节点");
    else if (Transform* parent = onUi ? &m_uiRoot->Transform() : m_bindTransform.Get(); parent != own.Parent())
        own.SetParent(parent, false);
    // With a neutral local transform the effect sits exactly on its parent and follows it.
    own.SetLocalPosition({});
    own.SetLocalRotation(Quaternion::Identity());
    own.SetLocalScale(Vector3::One());
}

void PlotSpeakOnSideAction::Describe(ClassRecord<PlotSpeakOnSideAction>& c)
{
    using Self = PlotSpeakOnSideAction;
    c.Parent<PlotAction>();
    c.Field("monsterData", &Self::monsterData);
    c.Field("contentId", &Self::contentId);
    c.Field("isHost", &Self::isHost);
    c.Field("animName", &Self::animName);
    c.Field("solo", &Self::solo);
    c.Field("insertHostName", &Self::insertHostName);
    c.Field("hideBlackMask", &Self::hideBlackMask);
}

PlotSpeakOnSideAction::PlotSpeakOnSideAction(PlotMgr& beat, GameObject* view) : m_beat(&beat), m_view(view)
{
    if (!view) {
        Log::Error("SpeakOnSide UIRoot is null!!!");
        return;
    }
    // Gives null if the child or its Text is missing. The users of m_text and m_name check for
    // that, so an incomplete view shows what it can.
    auto findText = [view](const char* name) {
        GameObject* found = ECOzmicHelper::FindChildRecursively(view, name);
        return found ? found->Get<Text>() : nullptr;
    };
    m_text = findText("descride_text");
    m_name = findText("name_text");
    m_modelElement = ECOzmicHelper::FindChildRecursively(view, "model_tips");
}

void PlotSpeakOnSideAction::ReadData(const PlotEventData& record)
{
    PlotAction::ReadData(record);
    const auto* own = dynamic_cast<const PlotSpeakOnSideActionData*>(&record);
    if (!own)
        return;
    // The id is stored besides the looked-up character, which is null for an unknown id or an
    // unfilled table.
    m_monsterId = own->monsterId;
    monsterData = PlotHelper::GetPlotCharacterDataById(m_monsterId);
    contentId = own->contentId;
    isHost = own->isHost;
    animName = own->animName;
    solo = own->solo;
    insertHostName = own->insertHostName;
    hideBlackMask = own->hideBlackMask;
    // Must follow the assignments of monsterData and isHost, from which the path is chosen.
    PickModel();
}

std::shared_ptr<PlotEventData> PlotSpeakOnSideAction::SaveData() const
{
    auto record = NewRecord<PlotSpeakOnSideActionData>();
    record->contentId = contentId;
    // A character picked later takes precedence. If the lookup of id 12 failed, 12 is written back
    // unchanged.
    record->monsterId = monsterData ? monsterData->monsterId : m_monsterId;
    record->isHost = isHost;
    record->animName = animName;
    record->solo = solo;
    record->insertHostName = insertHostName;
    record->hideBlackMask = hideBlackMask;
    return record;
}

void PlotSpeakOnSideAction::Trigger()
{
    if (!m_view)
        return;
    m_view->SetActive(true);
    if (m_name)
        m_name->SetText(isHost ? HostNamePlaceholder : monsterData ? std::string_view(monsterData->name) : "");
    // Chosen again here, because the public fields may have been edited since ReadData.
    PickModel();
    if (m_modelSource)
        ShowModel();
    if (const std::string speech = Speech(); m_text)
        m_text->SetText(speech);
    if (m_beat)
        m_beat->ShowDialog(!solo);
}

void PlotSpeakOnSideAction::End()
{
    if (m_view)
        m_view->SetActive(false);
    PlotHelper::DestroyGo(std::exchange(m_model, nullptr).Get());
}

void PlotSpeakOnSideAction::PickModel()
{
    // The host takes precedence over a character that is set as well.
    const std::string path = isHost ? PlotHelper::HOST_MODEL_PATH : monsterData ? monsterData->path : "";
    m_modelSource = AssetRef<Template>(PlotHelper::GetObjByResPath(path).As<Template>());
}

// Needs a non-null m_modelSource, which Trigger checks. The former model goes first, so repeated
// triggers without an End leave one model.
void PlotSpeakOnSideAction::ShowModel()
{
    PlotHelper::DestroyGo(m_model.Get());
    m_model = &Instantiate(*m_modelSource);
    if (auto* element = m_model && m_modelElement ? m_modelElement->Get<ui::QGUIModel>() : nullptr) {
        element->SetModel(&m_model->Transform());
        if (Camera* camera = element->ModelCamera())
            camera->depth = 8;
    }
    if (auto* actions = m_model ? m_model->Get<entities::ActionComponent>() : nullptr; actions && !animName.empty())
        actions->PlayAnimation(animName);
}

std::string PlotSpeakOnSideAction::Speech() const
{
    std::string text = PlotHelper::GetLanguageById(contentId);
    // The inserted text contains no "%s", so searching on from the same position ends. In "%s,
    // wait for %s" the first round replaces position 0, the second finds the later one, and the
    // third finds none. Without insertHostName the text stays as it is.
    for (std::size_t at = text.find("%s"); insertHostName && at != std::string::npos; at = text.find("%s", at))
        text.replace(at, 2, HostNamePlaceholder);
    return text;
}

}   // namespace cutscenes
