#pragma once

#include "engine/toolkit/widgets/ui_atlas.h"
#include "richtext/html/ht_device.h"

#include <map>

namespace richtext {

/// Draws HTML with the widget toolkit: a label for each text, a sprite for each picture and strike line. They become
/// children of the `userData`, a Handle<Transform>, and take their settings from KGUIHTML::current.
///
/// A face other than "default" is the path of a template with a UIFont. A picture's source is "ATLAS:SPRITE", the path
/// of a template with a UIAtlas and a name in it, or "#time" for the time of day. Both are kept for the device's life:
/// the first request for a source fixes its fps and snapping, and the first "default" font serves every text.
class KGUIDevice final : public HtDevice
{
public:
    HtFontRef LoadFont(const HtFontStyle& style) override;
    std::shared_ptr<HtImage> LoadImageEx(std::string_view src, int fps, bool snap, int width, int height) override;
    std::shared_ptr<HtGameObject> MakeGameObject(std::string_view command, bool hasBoxCollider,
                                                 std::string_view componentName, std::string_view param) override;
    void FillRect(const HtRect& rect, HtColor color, const std::any& userData) override;
    void OnRelease() override {}

private:
    std::map<HtFontStyle, HtFontRef> fonts;
    std::map<std::string, std::shared_ptr<HtImage>, std::less<>> images;
    engine::KeptComponent<engine::UIAtlas> m_whiteAtlas;   // for strike lines
    bool m_isWhiteMissing = false;                         // and logged
};

}   // namespace richtext
