#pragma once

#include <string>

namespace engine {

/// The window, of which there is one at most. What the player does in it goes to Input, its size to Screen, and closing
/// it asks the application to end.
class Window
{
public:
    /// Must come before anything is drawn. Raises when the system has no window to give.
    static void Open(const std::string& title, int width, int height);
    static bool IsOpen();
    /// Open, and not minimized: only then are frames drawn into it.
    static bool IsShown();
    /// Nothing can be drawn after that.
    static void Close();

    /// The player may do the same with the mouse.
    static void Resize(int width, int height);

private:
    friend void DescribeRender(class Registry& registry);

    static void TakeEvents();
    /// Shows what was drawn.
    static void Present();
};

}   // namespace engine
