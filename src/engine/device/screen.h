#pragma once

namespace engine {

/// The facts of the screen, set by the window or a test.
class Screen
{
public:
    /// In pixels.
    static int Width() { return m_width; }
    static int Height() { return m_height; }
    static void Resize(int width, int height)
    {
        m_width = width;
        m_height = height;
    }

    /// Of the whole display that the window is on, in pixels; without a window, the size above.
    static int DisplayWidth() { return m_displayWidth > 0 ? m_displayWidth : m_width; }
    static int DisplayHeight() { return m_displayHeight > 0 ? m_displayHeight : m_height; }
    static void SetDisplaySize(int width, int height)
    {
        m_displayWidth = width;
        m_displayHeight = height;
    }

    /// Dots per inch, never 0: moves are divided by it. A system that doesn't know it may say 0, which changes nothing.
    static float Density() { return m_density; }
    static void SetDensity(float density) { m_density = density > 0 ? density : m_density; }

    static constexpr int NeverSleeps = -1;
    static constexpr int SleepsAsTheSystemSays = -2;
    /// Seconds without a touch after which the screen goes dark, or one of the two above.
    static int SleepTimeout() { return m_sleepTimeout; }
    static void SetSleepTimeout(int seconds) { m_sleepTimeout = seconds; }

private:
    inline static int m_width = 1280;
    inline static int m_height = 720;
    inline static int m_displayWidth = 0;
    inline static int m_displayHeight = 0;
    inline static float m_density = 96;
    inline static int m_sleepTimeout = SleepsAsTheSystemSays;
};

}   // namespace engine
