#pragma once

#include "engine/core/classes/class_record.h"

// A beat, one line of a dialogue, as it is stored: the described fields are the keys of its JSON, in their order.
namespace cutscenes {

using namespace engine;

enum class EPlotEventType
{
    Animation = 0,
    Eyes = 1,
    Mouth = 2,
    Face = 3,
    Effect = 4,
    FaceFromLib = 5,
    SpeakOnSide = 6
};

enum class EPlotLocationtType
{
    Left = 0,
    Right = 1,
    Middle = 2
};

enum class EPlotCharacterType
{
    Npc = 0,
    PangBai = 1,   // the narrator
    HostPlayer = 2
};

enum class EPlotClearType
{
    DontClear = 0,
    ClearAll = 1,
    ClearSome = 2
};

struct PlotEventData
{
    static void Describe(ClassRecord<PlotEventData>& c);
    virtual ~PlotEventData() = default;

    EPlotEventType type = EPlotEventType::Animation;
    float startTime = 0;   // seconds
};

struct PlotActionData : PlotEventData
{
    static void Describe(ClassRecord<PlotActionData>& c);

    float duration = 0;   // seconds
};

struct PlotAnimEventData final : PlotEventData
{
    static void Describe(ClassRecord<PlotAnimEventData>& c);
    PlotAnimEventData() { type = EPlotEventType::Animation; }

    std::vector<std::string> animations;   // actions, one after the other
};

struct PlotEyesActionData final : PlotActionData
{
    static void Describe(ClassRecord<PlotEyesActionData>& c);
    PlotEyesActionData() { type = EPlotEventType::Eyes; }

    float para = 0;   // the tile
};

struct PlotMouthActionData final : PlotActionData
{
    static void Describe(ClassRecord<PlotMouthActionData>& c);
    PlotMouthActionData() { type = EPlotEventType::Mouth; }

    float para = 0;   // the tile
};

struct PlotFaceActionData final : PlotActionData
{
    static void Describe(ClassRecord<PlotFaceActionData>& c);
    PlotFaceActionData() { type = EPlotEventType::Face; }

    int eyesPara = 0;
    int mouthPara = 0;
};

struct PlotEffectActionData final : PlotActionData
{
    static void Describe(ClassRecord<PlotEffectActionData>& c);
    PlotEffectActionData() { type = EPlotEventType::Effect; }

    int effectResId = 0;
    std::string bindPoint;
    bool onUi = false;
};

struct PlotFaceLibActionData final : PlotActionData
{
    static void Describe(ClassRecord<PlotFaceLibActionData>& c);
    PlotFaceLibActionData() { type = EPlotEventType::FaceFromLib; }

    std::string faceConfig;
};

struct PlotSpeakOnSideActionData final : PlotActionData
{
    static void Describe(ClassRecord<PlotSpeakOnSideActionData>& c);
    PlotSpeakOnSideActionData() { type = EPlotEventType::SpeakOnSide; }

    int contentId = 0;
    int monsterId = 0;
    bool isHost = false;
    std::string animName;
    bool solo = false;
    bool insertHostName = false;
    bool hideBlackMask = false;
};

/// The values that a beat's record and its player have in common.
struct PlotValues
{
    int id = 0;
    float stayTime = 5;        // seconds
    float speakDuration = 0;   // seconds that the mouth moves
    std::string content;       // not stored
    int contentId = 0;         // in the language table
    bool insertName = false;
    bool imageFullscreen = false;
    Vector2 imagePos;
    int monsterId = 0;
    EPlotLocationtType location = EPlotLocationtType::Left;
    float scale = 1;
    EPlotCharacterType characterType = EPlotCharacterType::Npc;
    EPlotClearType clearType = EPlotClearType::DontClear;
    std::vector<int> clearIds;
    bool introduce = false;
    int introduceName = 0;
    int introduceUnion = 0;
    int introduceProf = 0;
    Vector2 introducePos;
};

struct PlotData : PlotValues
{
    static void Describe(ClassRecord<PlotData>& c);

    const std::vector<std::shared_ptr<PlotEventData>>& GetEventsData() const { return eventsData; }
    /// Null is left out.
    void AddEventData(std::shared_ptr<PlotEventData> record);

    // In the table of resources; 0 for none.
    int soundResId = 0;
    int imageResId = 0;
    int extraUiResId = 0;
    std::string defaultAnim;

private:
    static void StoreEvents(PlotData& self);
    static void LoadEvents(PlotData& self);

    std::vector<std::shared_ptr<PlotEventData>> eventsData;
    std::vector<std::string> eventsJson;   // the stored form of eventsData
};

}   // namespace cutscenes
