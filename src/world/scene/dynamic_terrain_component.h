#pragma once

#include "engine/core/scene/component.h"
#include "engine/maths/vector.h"

namespace world {

using namespace engine;

/// Marks a piece of ground that moves: an entity whose first child has one is not kept above the floor in a forced
/// move.
class DynamicTerrainComponent final : public Component
{
public:
    static void Describe(ClassRecord<DynamicTerrainComponent>& c);

    /// Does nothing; scripts call it.
    void Build() {}
    /// Removes its special area, when it has one.
    void Release();

    Vector3 leftButtom;
    Vector3 leftTop;
    Vector3 rightTop;
    Vector3 rightButtom;
    int m_iRectID = -1;   // of its area in `SceneTerrainHeightMgr`

private:
    /// From the object's own horizontal axes into the world's.
    Vector3 WorldOffset(const Vector3& p) const;
};

}   // namespace world
