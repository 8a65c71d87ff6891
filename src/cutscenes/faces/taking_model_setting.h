#pragma once

#include "engine/core/scene/game_object.h"

namespace cutscenes {

using namespace engine;

enum class ModelDirection
{
    LEFT = 0,
    MIDDLE = 1,
    RIGHT = 2
};

/// Where a talking model stands in a dialogue. The model hangs below one of three anchors, which this places in the
/// world: those beside the model's parent, else the first of the scene's active objects with their names. Every operation
/// does nothing until all three were found.
class TakingModelSetting final : public Component
{
public:
    static void Describe(ClassRecord<TakingModelSetting>& c);

    static constexpr const char *rootLeftName = "root_left", *rootMiddleName = "root_middle",
                                *rootRightName = "root_right";

    /// On an active object: finds the anchors, sets the model onto its parent, and takes `type` from that one's name.
    void Init();
    /// Places the side's anchor as stored.
    void ImportSetting();
    /// Stores the side's defaults, and places its anchor there.
    void DefaultSetting();
    void AllDefaultSetting();
    /// Shows the offsets.
    void UpdateInEditor();
    /// Stores the offsets, and the rotation that the side's anchor has now.
    void SaveSetting();

    // In the world; rotations in degrees.
    Vector3 LeftPosition{-0.9f, -1.35f, 6}, LeftRotation{0, 170, 0};
    Vector3 MiddlePosition{0, -1.35f, 6}, MiddleRotation{0, 180, 0};
    Vector3 RightPosition{0.9f, -1.35f, 6}, RightRotation{0, 190, 0};
    float offsetValueX = 0, offsetValueY = 0, offsetValueZ = 0;   // of the side's position, while it is edited
    ModelDirection type = ModelDirection::LEFT;

private:
    struct Side
    {
        Vector3& position;
        Vector3& rotation;
        engine::Transform& anchor;

        void Place(const Vector3& offset = {}) const;
    };

    bool HasAnchors() const { return LeftTrans && MiddleTrans && RightTrans; }
    Side SideOf(ModelDirection direction);
    void SetDefault(ModelDirection direction);
    Vector3 Offset() const { return {offsetValueX, offsetValueY, offsetValueZ}; }
    void ClearOffset() { offsetValueX = offsetValueY = offsetValueZ = 0; }

    Handle<engine::Transform> LeftTrans, MiddleTrans, RightTrans;
};

}   // namespace cutscenes
