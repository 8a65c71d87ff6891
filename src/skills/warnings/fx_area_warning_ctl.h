#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/shaders/material.h"

namespace skills {

using namespace engine;

/// A warning of flat meshes below a child "root": a sector of "base" with the edges "base_l" and "base_r", or a box of
/// "base" and "head". The pieces are found at the first call, and get materials of their own.
///
/// When one is missing, every call but SetCircleRadius does nothing. So does a call for the other shape, and one that
/// would put what isn't finite into a transform.
class FxAreaWarningCtl final : public Component
{
public:
    enum class eShapeType
    {
        Box = 0,
        Circle = 1
    };

    static void Describe(ClassRecord<FxAreaWarningCtl>& c);

    /// Position and yaw (degrees) of "root".
    void SetPosOffset(const Vector3& posOffset);
    void SetFaceOffset(float faceOffset);
    /// Of the base, and of a box's head.
    void SetColor(const Color& color);
    void SetBaseTexture(AssetRef<Texture> tex);

    /// The opening in degrees; from 360 on the edges are hidden.
    void SetCircleAngle(float angle);
    /// Scales the whole object, of either shape.
    void SetCircleRadius(float radius);
    void SetCircleLTexture(AssetRef<Texture> tex);
    void SetCircleRTexture(AssetRef<Texture> tex);

    /// A negative size keeps the present one. The head follows the base's end.
    void SetBoxBaseSize(float width, float height);
    void SetBoxHeadSize(float width, float height);
    /// The gap between base and head.
    void SetBoxHeadHeightOffset(float heightOffset);
    void SetBoxHeadTexture(AssetRef<Texture> tex);

    eShapeType shapeType = eShapeType::Circle;
    float m_fHeadHeightOffset = 0;   // units

private:
    enum class eInitStatus
    {
        NotInit = 0,
        InitFail = 1,
        InitOK = 2
    };
    /// Empty for the pieces of the other shape.
    struct Piece
    {
        /// False when the object or its material is missing.
        bool Find(const GameObject& root, std::string_view name);
        void SetTexture(AssetRef<Texture> texture) const;
        void SetSize(float width, float height) const;

        Handle<GameObject> object;
        AssetRef<Material> material;
    };

    /// Finds the pieces when it hasn't tried yet.
    bool IsReady();
    void PlaceHead();

    Handle<GameObject> m_stRooGo;
    Piece m_circleBase, m_circleL, m_circleR;
    Piece m_boxBase, m_boxHead;
    eInitStatus m_eInitStatus = eInitStatus::NotInit;
};

}   // namespace skills
