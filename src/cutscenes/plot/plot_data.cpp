/*
 * Describes the stored form of a dialogue's beat and of the events in it, and converts those
 * events to and from JSON. The events are of different classes, so PlotData keeps them as objects
 * in eventsData and stores them as one JSON text each in eventsJson. StoreEvents fills the texts
 * before a beat is stored, and LoadEvents rebuilds the objects after it is loaded. Both go through
 * the list of PlotRecordKinds, which ties a type number to a class.
 */
#include "cutscenes/plot/plot_data.h"

#include "engine/assets/json.h"

namespace cutscenes {

namespace {

// What is needed to handle a record whose class is known only at run time: its description for the
// JSON, its type for recognising an object, and a function that makes an empty one.
struct PlotRecordKind
{
    template <class T>
    static PlotRecordKind Of()
    {
        // The lambda captures nothing, so it converts to the plain function pointer in make.
        return {&ClassOf<T>(), typeid(T), []() -> std::shared_ptr<PlotEventData> { return std::make_shared<T>(); }};
    }

    const ClassInfo* info;
    std::type_index type;
    std::shared_ptr<PlotEventData> (*make)();
};

/// By their type numbers.
const std::vector<PlotRecordKind>& PlotRecordKinds()
{
    // The position is the type number, so the order has to follow EPlotEventType: Face is 3, and
    // PlotFaceActionData stands at index 3. A new kind goes at the end, with the next number;
    // moving one would make stored texts load as another class.
    static const std::vector<PlotRecordKind> kinds = {
        PlotRecordKind::Of<PlotAnimEventData>(),        PlotRecordKind::Of<PlotEyesActionData>(),
        PlotRecordKind::Of<PlotMouthActionData>(),      PlotRecordKind::Of<PlotFaceActionData>(),
        PlotRecordKind::Of<PlotEffectActionData>(),     PlotRecordKind::Of<PlotFaceLibActionData>(),
        PlotRecordKind::Of<PlotSpeakOnSideActionData>()};
    return kinds;
}

}   // namespace

void PlotEventData::Describe(ClassRecord<PlotEventData>& c)
{
    // LoadEvents searches the stored text for this key by name, so renaming it takes a change
    // there too.
    c.Field("type", &PlotEventData::type);
    c.Field("startTime", &PlotEventData::startTime);
}

void PlotActionData::Describe(ClassRecord<PlotActionData>& c)
{
    // Brings in type and startTime. Like its parent, this class names no constructor; the concrete
    // records do.
    c.Parent<PlotEventData>();
    c.Field("duration", &PlotActionData::duration);
}

void PlotAnimEventData::Describe(ClassRecord<PlotAnimEventData>& c)
{
    c.Parent<PlotEventData>().Constructor<>();
    c.Field("animations", &PlotAnimEventData::animations);
}

void PlotEyesActionData::Describe(ClassRecord<PlotEyesActionData>& c)
{
    c.Parent<PlotActionData>().Constructor<>();
    c.Field("para", &PlotEyesActionData::para);
}

void PlotMouthActionData::Describe(ClassRecord<PlotMouthActionData>& c)
{
    c.Parent<PlotActionData>().Constructor<>();
    c.Field("para", &PlotMouthActionData::para);
}

void PlotFaceActionData::Describe(ClassRecord<PlotFaceActionData>& c)
{
    c.Parent<PlotActionData>().Constructor<>();
    c.Field("eyesPara", &PlotFaceActionData::eyesPara);
    c.Field("mouthPara", &PlotFaceActionData::mouthPara);
}

void PlotEffectActionData::Describe(ClassRecord<PlotEffectActionData>& c)
{
    c.Parent<PlotActionData>().Constructor<>();
    c.Field("effectResId", &PlotEffectActionData::effectResId);
    c.Field("bindPoint", &PlotEffectActionData::bindPoint);
    c.Field("onUi", &PlotEffectActionData::onUi);
}

void PlotFaceLibActionData::Describe(ClassRecord<PlotFaceLibActionData>& c)
{
    c.Parent<PlotActionData>().Constructor<>();
    c.Field("faceConfig", &PlotFaceLibActionData::faceConfig);
}

void PlotSpeakOnSideActionData::Describe(ClassRecord<PlotSpeakOnSideActionData>& c)
{
    c.Parent<PlotActionData>().Constructor<>();
    c.Field("contentId", &PlotSpeakOnSideActionData::contentId);
    c.Field("monsterId", &PlotSpeakOnSideActionData::monsterId);
    c.Field("isHost", &PlotSpeakOnSideActionData::isHost);
    c.Field("animName", &PlotSpeakOnSideActionData::animName);
    c.Field("solo", &PlotSpeakOnSideActionData::solo);
    c.Field("insertHostName", &PlotSpeakOnSideActionData::insertHostName);
    c.Field("hideBlackMask", &PlotSpeakOnSideActionData::hideBlackMask);
}

void PlotData::Describe(ClassRecord<PlotData>& c)
{
    // eventsData isn't a described field; these hooks carry it through eventsJson.
    c.Constructor<>().BeforeStore(StoreEvents).AfterLoad(LoadEvents);
    c.Field("id", &PlotData::id);
    c.Field("stayTime", &PlotData::stayTime);
    c.Field("speakDuration", &PlotData::speakDuration);
    c.Field("contentId", &PlotData::contentId);
    c.Field("insertName", &PlotData::insertName);
    c.Field("soundResId", &PlotData::soundResId);
    c.Field("imageResId", &PlotData::imageResId);
    c.Field("imageFullscreen", &PlotData::imageFullscreen);
    c.Field("imagePos", &PlotData::imagePos);
    c.Field("extraUiResId", &PlotData::extraUiResId);
    c.Field("monsterId", &PlotData::monsterId);
    c.Field("location", &PlotData::location);
    c.Field("scale", &PlotData::scale);
    c.Field("characterType", &PlotData::characterType);
    c.Field("defaultAnim", &PlotData::defaultAnim);
    c.Field("eventsJson", &PlotData::eventsJson);
    c.Field("clearType", &PlotData::clearType);
    c.Field("clearIds", &PlotData::clearIds);
    c.Field("introduce", &PlotData::introduce);
    c.Field("introduceName", &PlotData::introduceName);
    c.Field("introduceUnion", &PlotData::introduceUnion);
    c.Field("introduceProf", &PlotData::introduceProf);
    c.Field("introducePos", &PlotData::introducePos);
    // Computed instead of a field: scripts can read and set the text, while the stored beat holds
    // contentId.
    c.Computed(
        "content", [](PlotData& self) { return self.content; },
        [](PlotData& self, std::string text) { self.content = std::move(text); });
    c.Method("GetEventsData", &PlotData::GetEventsData);
    c.Method("AddEventData", &PlotData::AddEventData);
}

void PlotData::AddEventData(std::shared_ptr<PlotEventData> record)
{
    // StoreEvents dereferences each entry without a test, so null must not get in.
    if (record)
        eventsData.push_back(std::move(record));
}

// Rebuilds the texts from the objects, so whatever eventsJson held before is lost.
void PlotData::StoreEvents(PlotData& self)
{
    self.eventsJson.clear();
    for (const std::shared_ptr<PlotEventData>& event : self.eventsData) {
        PlotEventData& record = *event;
        for (const PlotRecordKind& kind : PlotRecordKinds()) {
            // A reference to a polymorphic object gives its dynamic type here, and the match is
            // exact. A record of a class that isn't in the list leaves no text.
            if (kind.type == typeid(record))
                self.eventsJson.push_back(RecordToJson(*kind.info, &record));
        }
    }
}

// Replaces the events by those in the texts, keeping their order. A text in which no listed number
// is found adds no event.
void PlotData::LoadEvents(PlotData& self)
{
    self.eventsData.clear();
    const std::vector<PlotRecordKind>& kinds = PlotRecordKinds();
    for (const std::string& text : self.eventsJson) {
        for (std::size_t number = 0; number < kinds.size(); ++number) {
            // Looks for the key and number without a space between them. For a text with "type":4,
            // numbers 0 to 3 are passed over, and index 4 makes a PlotEffectActionData.
            if (text.find("\"type\":" + std::to_string(number)) == std::string::npos)
                continue;
            // The record is appended empty and then filled in place through the list's pointer.
            self.eventsData.push_back(kinds[number].make());
            RecordFromJson(*kinds[number].info, self.eventsData.back().get(), text);
            // One text gives at most one record.
            break;
        }
    }
}

}   // namespace cutscenes
