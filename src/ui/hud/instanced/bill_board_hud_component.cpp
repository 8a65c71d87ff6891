/*
 * Keeps damage numbers in pooled entries and turns them into instanced draws. Add fills a spare
 * entry and puts it into a batch; Update then ages and moves the entries, drops those past their
 * lifetime and writes the others as rows of the digit and picture kinds that their codes choose.
 * Batches and spares hold pointers into one store, so an entry that leaves a batch is used again.
 * Enabling prepares the meshes and opens the store, disabling empties both.
 */
#include "ui/hud/instanced/bill_board_hud_component.h"

#include "engine/core/frame.h"
#include "engine/maths/curve.h"
#include "world/camera/main_camera.h"

namespace ui {

namespace {

constexpr float codesPerKind = 5;
constexpr float attackTypeWithSymbol = 5;
constexpr Vector3 imagescale{2, 2, 2};

/// Over a number's age in seconds.
struct NumberCurves
{
    Curve SpeedCurve{{{0, 0.5f}, {1.8f, 0.05f}}};   // factor of the level speed
    Curve SpeedCurveheight{{{0, 0.4f}, {1.8f, 0.3f}}};
    Curve alphaCurve{{{0, 1}, {1, 0.1f}}};
    Curve scaleCurve{{{0, 2.5f}, {0.06f, 4}, {0.15f, 0.25f}, {0.3f, 2}}};
};

/// The kind that draws an attack type or a picture code; none when it isn't one of the first `kinds`.
std::optional<std::size_t> KindOfCode(float code, std::size_t kinds)
{
    // Zero, negative codes and NaN fail the test on `code` and get no kind. A kind includes its
    // upper bound: with two kinds, 5 gives kind 0, 5.5 and 10 give kind 1, and 10.5 gives none.
    for (std::size_t kind = 0; kind < kinds && code > 0; ++kind) {
        if (code <= codesPerKind * static_cast<float>(kind + 1))
            return kind;
    }
    return {};
}

AssetRef<Mesh> CopyOfMesh(const MeshRenderer* renderer)
{
    // Null without a renderer or mesh; DrawRows then passes over the kind.
    return renderer && renderer->SharedMesh() ? Make<Mesh>(*renderer->SharedMesh()) : nullptr;
}

}   // namespace

void BillboardHUdData::FillSlots()
{
    // The remainder is taken before `abs`, as the lowest int has no positive counterpart. -12045
    // leaves 2045, and its inner zero stays a digit because the tests below look at the whole of
    // `shown`.
    const int shown = std::abs(hp % 10000);
    thousandnum = shown >= 1000 ? shown / 1000 : Empty;
    hundrednum = shown >= 100 ? shown / 100 % 10 : Empty;
    tennum = shown >= 10 ? shown / 10 % 10 : Empty;
    num = shown % 10;
    // The symbol takes the empty slot next to the first digit: 42 becomes Empty, Symbol, 4, 2.
    if (AttackType == attackTypeWithSymbol && thousandnum == Empty)
        (tennum == Empty ? tennum : hundrednum == Empty ? hundrednum : thousandnum) = Symbol;
}

void BillBoardHudComponent::Describe(ClassRecord<BillBoardHudComponent>& c)
{
    c.Field("materials", &BillBoardHudComponent::materials);
    c.Field("imageObject", &BillBoardHudComponent::imageObject);
}

void BillBoardHudComponent::Enabled()
{
    SetMesh();
    InitData();
    UpdateOffset();
}

void BillBoardHudComponent::Update(float)
{
    // Motion pauses while this returns, but ages come from the clock, so numbers can run out
    // meanwhile.
    if (m_datalist.empty() || materials.empty() || !materials.front() || !materials.front()->instancing)
        return;
    GetPosition();
    for (DigitKind& kind : m_digits)
        kind.rows.ClearRows();
    for (PictureKind& kind : m_pictures)
        kind.rows.ClearRows();
    for (std::size_t batch = 0; batch < m_datalist.size(); ++batch) {
        for (const BillboardHUdData* hud : m_datalist[batch])
            WriteRows(batch, *hud);
    }
    DrawRows();
}

void BillBoardHudComponent::Disabled()
{
    ReleaseData();
}

void BillBoardHudComponent::Add(GameObject& obj, std::string_view text, std::string_view fontName, int fontSize,
                                float lifeTime, std::string_view effectName, bool isCrit, const Vector3& velocity,
                                bool useGravity, const Vector3& offset, float AttackType, float Scale, float Image)
{
    // Parsed before the release check, so bad text throws even while numbers are ignored.
    const std::optional<int> number = ParseInt(text);
    if (!number)
        throw std::invalid_argument("damage number: an integer expected, found \"" + std::string(text) + '"');
    if (m_isReleased)
        return;
    // A deque doesn't move its elements when it grows at the end, so the pointers in the batches
    // stay valid.
    if (m_spare.empty())
        m_spare.push_back(&m_entries.emplace_back());
    BillboardHUdData& hud = *m_spare.back();
    // The entry leaves the spares only once it is in a batch; if adding throws, it is still spare.
    AddToBatches(m_datalist, &hud);
    m_spare.pop_back();

    // Its texts keep their memory.
    hud = {.obj = &obj,
           .bornTime = static_cast<float>(Time::SinceStartup()),
           .liftTime = lifeTime,
           .initpos = obj.Position(),
           .rotation = obj.Transform().Rotation(),
           .offset = offset,
           .moveSpeed = {IsFinite(velocity.x) ? velocity.x : 0, velocity.y, IsFinite(velocity.z) ? velocity.z : 0},
           .hp = *number,
           .AttackType = AttackType,
           .Image = Image,
           .ScalePrama = Scale,
           .curpos = obj.Position(),
           .scale = obj.Transform().LocalScale(),
           .root_offset = offset,
           .fontName = std::move(hud.fontName.assign(fontName)),
           .effectName = std::move(hud.effectName.assign(effectName)),
           .fontSize = fontSize,
           .isCrit = isCrit,
           .useGravity = useGravity};
    hud.FillSlots();
}

void BillBoardHudComponent::Delete(const BillboardHUdData& hud)
{
    // Found by address, so an equal copy of a number doesn't match, and one that is in no batch is
    // ignored.
    for (auto& batch : m_datalist) {
        if (const auto found = std::ranges::find(batch, &hud); found != batch.end()) {
            m_spare.push_back(*found);
            batch.erase(found);
            return;
        }
    }
}

void BillBoardHudComponent::GetPosition()
{
    static const NumberCurves curves;
    const float now = Time::UnscaledNow(), dt = Time::UnscaledDelta();
    for (auto& batch : m_datalist) {
        // Backwards, because Delete erases from this very batch: only entries already visited move
        // up.
        for (std::size_t i = batch.size(); i-- > 0;) {
            BillboardHUdData& hud = *batch[i];
            const float age = now - hud.bornTime;
            // Negated so that a NaN lifetime or age also ends the number.
            if (!(age <= hud.liftTime)) {
                Delete(hud);
                continue;
            }
            const float level = curves.SpeedCurve.Evaluate(age);
            // Sideways and upward speed have their own curves. At age 0 an upward speed of 10 is
            // cut to 4, which adds 0.08 in a frame of 0.02 seconds.
            hud.offset += Scale(hud.moveSpeed, {level, curves.SpeedCurveheight.Evaluate(age), level}) * dt;
            hud.alpha = curves.alphaCurve.Evaluate(age);
            const float size = curves.scaleCurve.Evaluate(age);
            hud.scale = {size, size, size};
            // `ScalePrama` goes only into the value for the shader; the matrix gets the bare curve
            // size. At age 0 with a factor of 2 these are 5 and 2.5.
            hud.Scale = size * hud.ScalePrama;
            hud.curpos = hud.initpos + hud.offset;
            // Needs the slots from FillSlots. Three digits at factor 1 and size 2 put the picture
            // 0.7 * 0.5 * 2 = 0.7 units to the side.
            const Vector3 side = GetImageOffset(hud.thousandnum, hud.hundrednum, hud.tennum, hud.num, hud.ScalePrama);
            hud.imageCurpos = hud.curpos + side * (0.5f * hud.Scale);
        }
    }
}

void BillBoardHudComponent::WriteRows(std::size_t batch, const BillboardHUdData& hud)
{
    if (!IsFinite(hud.imageCurpos))   // the place, the speed and the size have all gone into it
        return;
    auto toFloat = [](auto number) { return static_cast<float>(number); };
    // The shader gets the code counted within its kind: attack type 7 goes to kind 1 with index 2.
    // The row joins the number's own batch, so a batch never has more rows than numbers.
    if (const auto kind = KindOfCode(hud.AttackType, m_digits.size())) {
        m_digits[*kind].rows[batch].Append(Matrix::TRS(hud.curpos, hud.rotation, hud.scale),
                                           {toFloat(hud.thousandnum), toFloat(hud.hundrednum), toFloat(hud.tennum),
                                            toFloat(hud.num), hud.alpha, hud.AttackType - codesPerKind * toFloat(*kind),
                                            hud.Scale});
    }
    if (const auto kind = KindOfCode(hud.Image, m_pictures.size())) {
        // The picture's matrix keeps a fixed size; its swelling reaches the shader only through
        // the last value.
        m_pictures[*kind].rows[batch].Append(Matrix::TRS(hud.imageCurpos, hud.rotation, imagescale),
                                             {hud.Image - codesPerKind * toFloat(*kind), hud.alpha, hud.Scale});
    }
}

void BillBoardHudComponent::DrawRows()
{
    // These names must stay in the order in which WriteRows appends the values.
    static const InstanceBatches<7>::Names digitNames = {"_Thousandnum", "_Hundrednum", "_Tennum", "_Num",
                                                         "_Alpha",       "_Index",      "_Scale"};
    static const InstanceBatches<3>::Names pictureNames = {"_Index", "_Alpha", "_Scale"};
    // `materials` is public and may have changed in length since SetMesh, hence the smaller count.
    for (std::size_t kind = 0; kind < std::min(m_digits.size(), materials.size()); ++kind) {
        if (m_digits[kind].mesh && materials[kind])
            m_digits[kind].rows.Draw(*m_digits[kind].mesh, *materials[kind], digitNames);
    }
    for (PictureKind& kind : m_pictures) {
        Material* material = kind.imageMeshRenderer ? kind.imageMeshRenderer->SharedMaterial() : nullptr;
        if (kind.imageMesh && material)
            kind.rows.Draw(*kind.imageMesh, *material, pictureNames);
    }
}

void BillBoardHudComponent::UpdateOffset()
{
    m_left = {};
    const world::MainCamera* rig = world::MainCamera::Current();
    if (!rig || !rig->camMain.target)
        return;
    if (const Camera* camera = rig->camera ? rig->camera.Get() : Camera::Main()) {
        const Vector3 way = camera->Transform().Position() - rig->camMain.target->Position();
        // Flattened first, so the camera's height doesn't tilt the result. A camera at -z of its
        // target gives (0, 0, -1) x (0, -1, 0) = (-1, 0, 0), which is left when looking along +z
        // with x to the right.
        m_left = Cross({way.x, 0, way.z}, -Vector3::Up()).Normalized();
    }
}

Vector3 BillBoardHudComponent::GetImageOffset(int num1, int num2, int num3, int /*num4*/, float scale)
{
    // Zero means that no side was found yet, so every call tries again; until it succeeds the
    // picture sits on the number itself.
    if (m_left == Vector3::Zero())
        UpdateOffset();
    constexpr int empty = BillboardHUdData::Empty;
    // The first slot in use tells the width, and a symbol counts as in use. Only the two widest
    // cases grow with `scale`.
    return m_left * (num1 != empty ? scale : num2 != empty ? 0.7f * scale : num3 != empty ? 0.4f : 0.12f);
}

void BillBoardHudComponent::SetMesh()
{
    m_digits.clear();
    // A null material gets its entry too, since the index is the kind.
    while (m_digits.size() < materials.size())
        m_digits.push_back({CopyOfMesh(Object().Get<MeshRenderer>())});
    m_pictures.clear();
    // Objects without a renderer keep their place for the same reason.
    for (const Handle<GameObject>& object : imageObject) {
        MeshRenderer* renderer = object ? object->Get<MeshRenderer>() : nullptr;
        m_pictures.push_back({renderer, CopyOfMesh(renderer)});
    }
}

void BillBoardHudComponent::InitData()
{
    // The two lists point into `m_entries`, so all three must be emptied together.
    m_datalist.clear();
    m_spare.clear();
    m_entries.clear();
    m_isReleased = false;
}

void BillBoardHudComponent::ReleaseData()
{
    // InitData opens the store for Add again, so the flag has to be set after it.
    InitData();
    m_isReleased = true;
    m_digits.clear();
    m_pictures.clear();
}

}   // namespace ui
