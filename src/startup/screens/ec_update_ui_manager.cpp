/*
 * Makes the update's dialogs from templates, stacks them by panel depth and ends them together.
 * The first dialog finds the toolkit's root and sets its camera's depth to 20, keeping the old
 * value; each new dialog then goes above m_topDepth. Destroy ends what is left, puts the camera's
 * depth back and clears the state, so a later dialog sets it all up again.
 */
#include "startup/screens/ec_update_ui_manager.h"

#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "ui/routing/gui_root.h"

namespace startup {

using ui::GUIRoot;

namespace {

constexpr float depthOverCanvases = 20;   // of a camera
constexpr int depthOverGamePanels = 10'000;

}   // namespace

ECUpdateUIManager& ECUpdateUIManagerInstance::Value()
{
    // Made on first use and never deleted, so it stays valid while other statics are destroyed at
    // exit.
    static ECUpdateUIManager& manager = *new ECUpdateUIManager;
    return manager;
}

void ECUpdateUIManager::CreateUIRoot()
{
    m_rootObject = &GUIRoot::GetUIRootObj();
    m_topDepth = depthOverGamePanels;
    if (Camera* camera = GUIRoot::GetCamera())
        m_cameraDepth = std::exchange(camera->depth, depthOverCanvases);
}

GameObject* ECUpdateUIManager::CreateDialog(std::string_view path)
{
    const AssetRef<Template> source = Resources::Load<Template>(path);
    // Tested before the root is set up, so a missing template leaves the camera and the list
    // untouched.
    if (!source || !source->Root())
        return nullptr;
    if (!m_rootObject)
        CreateUIRoot();
    GameObject& dialog = UITools::AddChild(*m_rootObject, *source->Root());
    m_topDepth = UITools::BringPanelsAbove(dialog, m_topDepth);
    std::erase_if(m_dialogSet, [](const Handle<GameObject>& each) { return !each; });   // boxes close themselves
    m_dialogSet.emplace_back(&dialog);
    return &dialog;
}

GameObject& ECUpdateUIManager::RequireDialog(std::string_view path)
{
    if (GameObject* dialog = CreateDialog(path))
        return *dialog;
    throw std::runtime_error("the template of an update dialog is missing: " + std::string(path));
}

void ECUpdateUIManager::DestroyDialog(GameObject& dialog)
{
    std::erase_if(m_dialogSet, [&](const Handle<GameObject>& each) { return each.Get() == &dialog; });
    engine::Destroy(&dialog);
}

void ECUpdateUIManager::Destroy()
{
    // The loop walks a list taken out of the member, so a change to m_dialogSet meanwhile can't
    // upset it.
    for (const Handle<GameObject>& dialog : std::exchange(m_dialogSet, {}))
        engine::Destroy(dialog.Get());
    if (m_rootObject && m_cameraDepth && GUIRoot::GetCamera())
        GUIRoot::GetCamera()->depth = *m_cameraDepth;
    *this = {};
}

}   // namespace startup
