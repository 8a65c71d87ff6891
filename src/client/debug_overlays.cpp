/*
 * Draws up to four texts in a fixed order, each behind its own flag: frame rate, script texts,
 * server time and debug string. The Show functions only set flags and clear old content; DrawGui
 * does the rest anew each time it is called.
 */
#include "client/debug_overlays.h"

#include "client/ec_game.h"
#include "engine/core/frame.h"
#include "engine/maths/numbers.h"
#include "engine/text/gui.h"
#include "resources/loading/resource_manager.h"
#include "script/entry_point_settings.h"

namespace client {

namespace {

/// Later labels of the frame, also those of others, keep the size and the colour.
void Write(const Rect& area, std::string_view text, float fontSize)
{
    Gui::SetFontSize(fontSize);
    Gui::SetColor(Color::White());
    Gui::Label(area, text);
}

}   // namespace

void DebugOverlays::ShowFPS(bool bShow)
{
    IsShowFPS = bShow;
    // Restarted together with the text, so that no rate from an earlier showing appears.
    m_shownRate.Restart();
    curFPS.clear();
}

void DebugOverlays::ShowStat(bool bShow)
{
    IsShowStat = bShow;
    m_StatInfoList.clear();
}

void DebugOverlays::DrawGui()
{
    if (IsShowFPS) {
        // Without a new value the last text is drawn again.
        if (m_shownRate.Update())
            curFPS = FormatNumber(m_shownRate.Value(), ".00");
        Write({480, 10, 150, 100}, curFPS, 50);
    }
    if (IsShowStat) {
        for (const Stat_Info& stat : m_StatInfoList)
            Gui::Label(stat.rc, stat.info, 40);
    }
    if (showServerTime) {
        const std::int64_t seconds = ECGame::Instance().TimeMgr.GetServerGMTTime();
        // The clock gives seconds and LocalText takes milliseconds: 90 becomes 90000.
        Write({400, 40, 500, 200}, Time::LocalText("%Y/%m/%d %H:%M:%S", seconds * 1000), 50);
    }
    if (script::EntryPointSettings::DebugFlag)
        Write({100, 200, 1080, 600}, resources::ResourceManager::DebugString, 100);
}

}   // namespace client
