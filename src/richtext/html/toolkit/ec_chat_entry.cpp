/*
 * Connects the HTML engine to its surroundings through HtEngine's static members: the logger, the
 * device that draws, the settings of links and the resource loader. Once m_loadRes is set, the
 * device loads fonts and image atlases through it instead of Resources::Load.
 */
#include "richtext/html/toolkit/ec_chat_entry.h"

#include "engine/core/log.h"
#include "resources/loading/resource_manager.h"
#include "richtext/html/ht_engine.h"
#include "richtext/html/toolkit/kgui_device.h"

namespace richtext {

namespace {

class ECOzmicLogger final : public HtLogger
{
    void Log(HtLogLevel level, const std::string& message) override
    {
        switch (level) {
        case HtLogLevel::Debug:
            return engine::Log::Message("[DEBUG]" + message);
        case HtLogLevel::Info:
            return engine::Log::Message("[INFO]" + message);
        case HtLogLevel::Warning:
            return engine::Log::Warning("[WARN]" + message);
        case HtLogLevel::Error:
            return engine::Log::Error("[ERROR]" + message);
        }
    }
};

}   // namespace

void ECChatEntry::Init()
{
    HtEngine::RegisterLogger(std::make_shared<ECOzmicLogger>());
    HtEngine::RegisterDevice(std::make_shared<KGUIDevice>());
    HtEngine::LinkHoverColor = HtColor::Parse("#FF4444");
    // Multiplies the red, green and blue of a pressed link, so 0.8 becomes 0.4; alpha stays.
    HtEngine::LinkPressedFactor = 0.5f;
    HtEngine::LinkFunctionName = "onLinkClicked";
    HtEngine::m_loadRes = [](const std::string& path) { return resources::ResourceManager::LoadResource(path); };
}

}   // namespace richtext
