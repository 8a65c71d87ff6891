#pragma once

#include "engine/maths/geometry.h"
#include "engine/render/cameras/draw_events.h"
#include "foundation/time/frame_rate.h"

#include <string>
#include <vector>

namespace client {

using namespace engine;

/// What the start-up object writes on top of the picture for developers and testers, once scripts want it.
class DebugOverlays : public DrawEvents
{
public:
    /// The frame rate is measured anew each time it is shown: a second passes before it is there.
    void ShowFPS(bool bShow);
    /// Texts of the scripts. Both ways the list is empty afterwards.
    void ShowStat(bool bShow);
    void AddStatInfo(const Rect& rc, std::string info) { m_StatInfoList.push_back({rc, std::move(info)}); }
    void RemoveAllStatInfo() { m_StatInfoList.clear(); }
    /// In the device's time zone.
    void ShowServerTime(bool show) { showServerTime = show; }

protected:
    void DrawGui() override;

private:
    struct Stat_Info
    {
        Rect rc;   // pixels from the upper left corner
        std::string info;
    };

    bool IsShowFPS = false;
    foundation::FrameRate m_shownRate;
    std::string curFPS;
    bool IsShowStat = false;
    std::vector<Stat_Info> m_StatInfoList;
    bool showServerTime = false;
};

}   // namespace client
