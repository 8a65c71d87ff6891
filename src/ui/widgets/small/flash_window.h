#pragma once

namespace ui {

/// Draws the player's attention to the client's window. Each operation returns whether it did.
class FlashWindow
{
public:
    static FlashWindow& Service()
    {
        static FlashWindow service;
        return service;
    }

    // A phone has one window, and it is in front.
    bool Flash() { return false; }
    bool Flash(int /*count*/) { return false; }
    bool Start() { return false; }
    bool Stop() { return false; }
    bool ForeGround() { return false; }
};

}   // namespace ui
