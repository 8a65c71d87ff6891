#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/renderer.h"
#include "ui/hud/instanced/instance_batches.h"

#include <unordered_map>

namespace ui {

/// One HP bar.
struct BillboardData
{
    float matIndex = 0;   // the style
    float hp = 0;         // a share of all its stacked bars; not clamped
    float shield = 0;     // a share of the width
    float scale = 0;      // 0 counts as 1
    int barNum = 1;       // stacked bars; below 1 counts as 1
    Handle<GameObject> obj;
    float offsetH = 0;   // units above the usual height
};

/// Draws the HP bars over world objects, 1023 in a draw call, with the mesh and the material of the (disabled) renderer
/// on its own object. A bar follows its object; that of a destroyed one stays where it was until it is removed.
///
/// Switching it off drops all bars. hp_bars.glsl is a shader for it.
class BillboardLogic final : public Component
{
public:
    static void Describe(ClassRecord<BillboardLogic>& c);

    /// Also for an object that has a bar already. Ignored between ReleaseData and InitData.
    void Add(float matIndex, float hp, float shield, float scale, float offsety, GameObject* obj, int level);
    /// Of every bar of the object.
    void ChangeHp(GameObject* obj, float hp, float shield);
    /// Every bar of the object. Null: all bars whose objects are gone. A script can't pass an object that it has
    /// destroyed itself, that is an error.
    void Remove(GameObject* obj);

    /// Reads `meshRenderer`, `meshFilter` and `mesh` from its own object.
    void SetMesh();
    void SetShowLevel(bool isShow) { isShowLevel = isShow; }
    /// Chooses `imageOffset` by the sign of the follow camera's yaw.
    void UpdateOffset();
    /// Begins anew without bars.
    void InitData();
    /// Drops the bars, the mesh and the renderers.
    void ReleaseData();

    Handle<MeshRenderer> meshRenderer;
    Handle<MeshRenderer> meshFilter;   // the same: a renderer holds its mesh
    AssetRef<Mesh> mesh;
    Vector3 offset;   // of the bar that was placed last, from its object

    // Kept for scripts; they don't change the picture.
    bool isShowLevel = false;
    Vector3 leftDirection;
    Handle<GameObject> imageObject;
    Handle<MeshRenderer> imageMeshRenderer;
    Handle<MeshRenderer> imageMeshFilter;
    AssetRef<Mesh> imageMesh;
    Vector3 imageOffset{-2.5f, 0, 2.5f};

private:
    using Rows = InstanceBatches<6>;

    void Created() override;
    void Enabled() override;
    void Late(float dt) override;
    void Disabled() override;

    void ReadImageObject();
    void RemoveRow(const BillboardData& bar);

    std::unordered_multimap<std::uint32_t, BillboardData> m_bars;   // by the instance id of their object
    std::vector<std::vector<const BillboardData*>> m_dataList;      // by batch and row
    Rows m_rows;
    bool m_isReleased = false;
};

}   // namespace ui
