#pragma once

#include "engine/core/jobs/job.h"

#include <string>

namespace startup {

/// The two questions about a new program, both of the template "ui/prefab/panel_updatechoose". Each job ends when a
/// button is pressed, and throws when the template is missing or lacks a child.
struct UpdateChooseBox
{
    enum class YYBUpdateStyle
    {
        None = 0,
        InGame = 1,   // the game downloads it
        PopYYB = 2    // the app store does
    };

    static engine::Job ChooseWhetherUpdate(std::string title, std::string content, bool& result);
    static engine::Job ChooseYYBUpdateStyle(YYBUpdateStyle& result);
};

}   // namespace startup
