/*
 * Ties a label and a button to a small model. The button changes only the model, which then calls
 * its listeners, and one of these rewrites the label. The closing call sets an empty name to fill
 * the label, so it has to follow the adding of the listener.
 */
#include "ui/widgets/small/game_view.h"

#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/canvas/controls/button.h"
#include "engine/canvas/graphics/text.h"
#include "foundation/scene/ec_ozmic_helper.h"

namespace ui {

void GameModel::SetPlayerName(std::string name)
{
    m_playerName = std::move(name);
    onPlayerNameChanged(m_playerName);
}

void GameView::Created()
{
    using foundation::ECOzmicHelper;
    const StoredObject stored = Resources::Load<Template>("MyUI");
    if (!stored)
        throw std::runtime_error("GameView: there is no built-in template MyUI");
    GameObject* view = &Instantiate(*stored);

    m_model.onPlayerNameChanged.Add(
        [text = Handle<Text>(&ECOzmicHelper::RequireChild<Text>(view, "Text"))](const std::string& name) {
            if (text)
                text->SetText("Name:" + name);
        });
    // The view isn't created below this object and may outlive it, hence the handle.
    ECOzmicHelper::RequireChild<Button>(view, "Button").onClick->Add([self = Handle<GameView>(this)] {
        if (self)
            self->m_model.SetPlayerName(" ");
    });
    m_model.SetPlayerName("");
}

}   // namespace ui
