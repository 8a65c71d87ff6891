#pragma once

#include "engine/core/scene/game_object.h"

#include <optional>

namespace startup {

using namespace engine;

/// Makes the dialogs of the update out of built-in templates, below the toolkit's root, and ends them all. From the
/// first dialog until Destroy the toolkit is drawn over the canvases, where the update's background lies.
class ECUpdateUIManager
{
public:
    /// A new dialog lies above the older ones. Null when there is no such template.
    GameObject* CreateDialog(std::string_view path);
    /// Null too when the dialog has no such component.
    template <class T>
    T* CreateDialog(std::string_view path)
    {
        GameObject* dialog = CreateDialog(path);
        return dialog ? dialog->Get<T>() : nullptr;
    }
    /// Throws an error that names a missing template.
    GameObject& RequireDialog(std::string_view path);

    void DestroyDialog(GameObject& dialog);
    void DestroyDialog(Component& component) { DestroyDialog(component.Object()); }
    /// Ends all dialogs. New ones can still be made.
    void Destroy();

private:
    void CreateUIRoot();

    Handle<GameObject> m_rootObject;
    std::vector<Handle<GameObject>> m_dialogSet;
    int m_topDepth = 0;                   // of their panels
    std::optional<float> m_cameraDepth;   // the toolkit's own, while its camera is raised
};

struct ECUpdateUIManagerInstance
{
    static ECUpdateUIManager& Value();
};

}   // namespace startup
