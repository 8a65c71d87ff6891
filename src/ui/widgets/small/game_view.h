#pragma once

#include "engine/core/event_list.h"
#include "engine/core/scene/component.h"

// An example of a view that follows a model. The game makes none.
namespace ui {

using namespace engine;

class GameModel
{
public:
    const std::string& PlayerName() const { return m_playerName; }
    void SetPlayerName(std::string name);

    EventList<const std::string&> onPlayerNameChanged;

private:
    std::string m_playerName;
};

/// Opens the built-in template "MyUI": its "Text" shows the model's name, its "Button" blanks it.
class GameView final : public Component
{
public:
    static void Describe(ClassRecord<GameView>&) {}

private:
    void Created() override;

    GameModel m_model;
};

}   // namespace ui
