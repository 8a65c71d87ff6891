#pragma once

#include "cutscenes/plot/plot_helper.h"
#include "entities/animation/animation_blend.h"

#include <limits>

namespace cutscenes {

/// Something that happens in a beat. It doesn't know whether it has started: PlotMgr tells it how the time has moved.
class PlotEvent
{
public:
    static void Describe(ClassRecord<PlotEvent>& c);
    virtual ~PlotEvent() = default;

    /// The beat's character. Null is logged, and changes nothing.
    virtual void SetPlayer(GameObject* player);
    /// Of a record of another kind, it takes what the two have in common.
    virtual void ReadData(const PlotEventData& record) { startTime = record.startTime; }
    virtual std::shared_ptr<PlotEventData> SaveData() const = 0;
    /// After it has got a player.
    virtual void Initialize() {}

    /// Entered from before its start, and left past its end.
    virtual void Trigger() = 0;
    virtual void End() = 0;
    /// Inside it; `time`: seconds since its start.
    virtual void UpdateTime(float /*time*/) {}
    /// Left before its start, and entered from past its end.
    virtual void ReverseTrigger() {}
    virtual void ReverseEnd() {}

    virtual float EndTime() const { return std::numeric_limits<float>::max(); }

    float startTime = 0;   // seconds

protected:
    Handle<GameObject> m_player;
};

/// An event with an end.
class PlotAction : public PlotEvent
{
public:
    static void Describe(ClassRecord<PlotAction>& c);

    void ReadData(const PlotEventData& record) override;
    void ReverseTrigger() override { End(); }
    float EndTime() const override { return startTime + duration; }

    float duration = 5;   // seconds

protected:
    /// A record with its times.
    template <class Record>
    std::shared_ptr<Record> NewRecord() const
    {
        auto record = std::make_shared<Record>();
        record->startTime = startTime;
        record->duration = duration;
        return record;
    }
};

/// Plays actions of the character one after the other; while the beat is scrubbed, poses it.
class PlotAnimEvent final : public PlotEvent
{
public:
    static void Describe(ClassRecord<PlotAnimEvent>& c);

    const std::vector<std::string>& AnimList() const { return m_animList; }
    void SetAnimList(std::vector<std::string> actions);
    /// Seconds; an action that the character lacks counts as -1.
    float GetLengthSum() const;

    void ReadData(const PlotEventData& record) override;
    std::shared_ptr<PlotEventData> SaveData() const override;
    /// Also empties the list.
    void Initialize() override;
    void Trigger() override;
    void End() override {}
    void UpdateTime(float time) override;

private:
    void Show(const std::string& action, float normalizedTime);

    Handle<entities::ActionComponent> ac;
    Handle<entities::AnimationBlendSetting> abs;
    std::vector<std::string> m_animList;
    std::vector<float> m_ainmLength;
    std::string m_curPlayAnim;
};

/// Holds one animation of the face on a tile.
class PlotPlayerMeterialAction : public PlotAction
{
public:
    static void Describe(ClassRecord<PlotPlayerMeterialAction>& c);

    void Trigger() override { PlayerFace::Hold(m_pma.Get(), para); }
    void End() override { PlayerFace::Release(m_pma.Get()); }
    void UpdateTime(float) override { Trigger(); }

    float para = 0;   // the tile

protected:
    Handle<effects::PlayerMaterialAnimation> m_pma;
};

/// The same, for a class of animation and of record.
template <class Animation, class Record>
class PlotTileAction : public PlotPlayerMeterialAction
{
public:
    void ReadData(const PlotEventData& record) override
    {
        PlotAction::ReadData(record);
        if (const auto* own = dynamic_cast<const Record*>(&record))
            para = own->para;
    }
    std::shared_ptr<PlotEventData> SaveData() const override
    {
        auto record = NewRecord<Record>();
        record->para = para;
        return record;
    }
    void Initialize() override { m_pma = m_player ? PlayerFace::AnimationOf<Animation>(*m_player) : nullptr; }
};

class PlotEyesAction final : public PlotTileAction<PlayerWink, PlotEyesActionData>
{
public:
    static void Describe(ClassRecord<PlotEyesAction>& c) { c.Parent<PlotPlayerMeterialAction>(); }
};

class PlotMouthAction final : public PlotTileAction<PlayerSpeak, PlotMouthActionData>
{
public:
    static void Describe(ClassRecord<PlotMouthAction>& c) { c.Parent<PlotPlayerMeterialAction>(); }
};

/// Holds both eyes and mouth on a tile.
class PlotFaceAction final : public PlotAction
{
public:
    static void Describe(ClassRecord<PlotFaceAction>& c);

    void ReadData(const PlotEventData& record) override;
    std::shared_ptr<PlotEventData> SaveData() const override;
    void Initialize() override;
    void Trigger() override;
    void End() override;
    void UpdateTime(float) override { Trigger(); }

    int eyesPara = 0;
    int mouthPara = 0;

private:
    Handle<effects::PlayerMaterialAnimation> m_eyes, m_mouth;
};

/// Holds a face preset.
class PlotFaceLibAction final : public PlotAction
{
public:
    static void Describe(ClassRecord<PlotFaceLibAction>& c);

    void ReadData(const PlotEventData& record) override;
    std::shared_ptr<PlotEventData> SaveData() const override;
    void Trigger() override { PlayerFace::MakeFace(m_player.Get(), faceConfig); }
    void End() override { PlayerFace::MakeFaceNormal(m_player.Get()); }
    void ReverseEnd() override { Trigger(); }

    std::string faceConfig;   // the preset's name
};

}   // namespace cutscenes
