/*
 * Draws status bars over objects as instanced rows. Add stores a bar under its object's instance
 * id and gives it a row; ChangeHp alters the stored bar, and Late rewrites the rows from the bars
 * and their objects' present places, then draws them. A bar's position in its batch list is also
 * its row number, so both must grow and shrink together. Disabling drops the bars and mesh
 * references, and enabling fetches the references again.
 */
#include "ui/hud/instanced/billboard_logic.h"

#include "engine/maths/limits.h"
#include "world/camera/main_camera.h"

namespace ui {

namespace {

constexpr float usualBarHeight = 2.5f;   // units above the object

}   // namespace

void BillboardLogic::Describe(ClassRecord<BillboardLogic>& c)
{
    c.Field("meshRenderer", &BillboardLogic::meshRenderer);
    c.Field("meshFilter", &BillboardLogic::meshFilter);
    c.Field("mesh", &BillboardLogic::mesh);
    c.Field("isShowLevel", &BillboardLogic::isShowLevel);
    c.Field("leftDirection", &BillboardLogic::leftDirection);
    c.Field("imageObject", &BillboardLogic::imageObject);
    c.Field("imageMeshRenderer", &BillboardLogic::imageMeshRenderer);
    c.Field("imageMeshFilter", &BillboardLogic::imageMeshFilter);
    c.Field("imageMesh", &BillboardLogic::imageMesh);
    c.Property("imageOffset", &BillboardLogic::imageOffset);
    c.Field("offset", &BillboardLogic::offset);
    c.Method("Add", &BillboardLogic::Add);
    c.Method("ChangeHp", &BillboardLogic::ChangeHp);
    c.Method("Remove", &BillboardLogic::Remove);
    // Scripts pass an object, which is ignored: the mesh comes from the component's own object.
    c.Method("SetMesh", [](BillboardLogic& self, GameObject* /*obj*/) { self.SetMesh(); });
    c.Method("SetShowLevel", &BillboardLogic::SetShowLevel);
    c.Method("UpdateOffset", &BillboardLogic::UpdateOffset);
    c.Method("InitData", &BillboardLogic::InitData);
    c.Method("ReleaseData", &BillboardLogic::ReleaseData);
    c.Order(Step::Late, 100);   // after whatever moves the objects
}

void BillboardLogic::Created()
{
    SetMesh();
    ReadImageObject();
    isShowLevel = false;
}

void BillboardLogic::Enabled()
{
    // ReleaseData clears these references, so they are empty after a disabling.
    if (!meshRenderer)
        SetMesh();
    if (!imageMeshRenderer)
        ReadImageObject();
    m_isReleased = false;
}

void BillboardLogic::Late(float)
{
    Material* material = meshRenderer ? meshRenderer->SharedMaterial() : nullptr;
    if (m_bars.empty() || !mesh || !material || !material->instancing)
        return;
    for (std::size_t batch = 0; batch < m_dataList.size(); ++batch) {
        Rows::Batch& rows = m_rows[batch];
        for (std::size_t row = 0; row < m_dataList[batch].size(); ++row) {
            const BillboardData& bar = *m_dataList[batch][row];
            const GameObject* object = bar.obj.Get();
            if (!object)
                continue;
            const engine::Transform& place = object->Transform();
            // At least 1, because it is a divisor below.
            const auto count = static_cast<float>(std::max(bar.barNum, 1));
            offset = {0, bar.offsetH + usualBarHeight, 0};
            // The third value is the health rounded down to whole segments: 0.55 with 4 segments
            // gives floor(2.2) / 4 = 0.5. A scale of 0 counts as 1.
            rows.Set(row, Matrix::TRS(place.Position() + offset, place.Rotation(), place.LocalScale()),
                     {bar.matIndex, bar.hp, std::floor(bar.hp * count) / count, count, bar.shield,
                      bar.scale != 0 ? bar.scale : 1});
        }
    }
    // Same order as the values set above.
    static const Rows::Names names = {"_Index", "_Hp", "_HpFloor", "_HpBarNum", "_Shield", "_Scale"};
    m_rows.Draw(*mesh, *material, names);
}

void BillboardLogic::Disabled()
{
    ReleaseData();
}

void BillboardLogic::Add(float matIndex, float hp, float shield, float scale, float offsety, GameObject* obj, int level)
{
    if (m_isReleased)
        return;
    const BillboardData bar{.matIndex = FiniteOrZero(matIndex),
                            .hp = FiniteOrZero(hp),
                            .shield = FiniteOrZero(shield),
                            .scale = FiniteOrZero(scale),
                            .barNum = level,
                            .obj = obj,
                            .offsetH = FiniteOrZero(offsety)};
    // An object may have several bars under one id. The batch list keeps the address of the stored
    // bar, not of the local one.
    const BillboardData* kept = &m_bars.emplace(bar.obj.InstanceId(), bar)->second;
    // The new row has zero size, so it shows nothing until Late fills it in. Appending it here
    // keeps row and list position equal.
    m_rows[AddToBatches(m_dataList, kept)].Append(Matrix::TRS({}, Quaternion::Identity(), {}), {});
}

void BillboardLogic::ChangeHp(GameObject* obj, float hp, float shield)
{
    if (!obj)
        return;
    // Changes all bars of the object; the lists point at these same bars, so the next Late shows
    // it.
    for (auto [entry, end] = m_bars.equal_range(obj->InstanceId()); entry != end; ++entry) {
        entry->second.hp = FiniteOrZero(hp);
        entry->second.shield = FiniteOrZero(shield);
    }
}

void BillboardLogic::Remove(GameObject* obj)
{
    // Null walks through all bars and removes those whose object is null or gone; bars of living
    // objects fail the test below and stay.
    auto [entry, end] = obj ? m_bars.equal_range(obj->InstanceId()) : std::pair(m_bars.begin(), m_bars.end());
    while (entry != end) {
        if (entry->second.obj.Get() != obj) {
            ++entry;
            continue;
        }
        // The row goes first, as it is found by the address of the bar that the next line
        // destroys.
        RemoveRow(entry->second);
        entry = m_bars.erase(entry);
    }
}

void BillboardLogic::RemoveRow(const BillboardData& bar)
{
    for (std::size_t batch = 0; batch < m_dataList.size(); ++batch) {
        std::vector<const BillboardData*>& bars = m_dataList[batch];
        if (const auto found = std::ranges::find(bars, &bar); found != bars.end()) {
            // Both erasures use the same index; without one of them, later bars in the batch would
            // be written to the wrong rows.
            m_rows[batch].Erase(static_cast<std::size_t>(found - bars.begin()));
            bars.erase(found);
            return;
        }
    }
}

void BillboardLogic::SetMesh()
{
    // One component serves as both renderer and filter.
    meshRenderer = meshFilter = Object().Get<MeshRenderer>();
    mesh = meshFilter ? meshFilter->SharedMesh() : nullptr;
}

void BillboardLogic::ReadImageObject()
{
    if (!imageObject)
        return;
    imageMeshRenderer = imageMeshFilter = imageObject->Get<MeshRenderer>();
    imageMesh = imageMeshFilter ? imageMeshFilter->SharedMesh() : nullptr;
}

void BillboardLogic::UpdateOffset()
{
    const world::MainCamera* rig = world::MainCamera::Current();
    // A yaw of exactly 0 and a missing rig both take the second side.
    imageOffset = rig && rig->camMain.TargetYaw() > 0 ? Vector3{-2.5f, 0, 2.5f} : Vector3{2.5f, 0, -2.5f};
}

void BillboardLogic::InitData()
{
    // The lists point into `m_bars`, so they can't outlive it.
    m_dataList.clear();
    m_bars.clear();
    m_rows = {};
    m_isReleased = false;
}

void BillboardLogic::ReleaseData()
{
    InitData();
    // Must follow InitData, which clears the flag.
    m_isReleased = true;
    meshRenderer = meshFilter = nullptr;
    mesh = nullptr;
    // Without an image object ReadImageObject couldn't fetch these again, so they are kept.
    if (imageObject) {
        imageMeshRenderer = imageMeshFilter = nullptr;
        imageMesh = nullptr;
    }
}

}   // namespace ui
