#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/renderer.h"
#include "ui/hud/instanced/instance_batches.h"

#include <deque>

namespace ui {

/// One damage number.
struct BillboardHUdData
{
    // What a slot holds besides a digit.
    static constexpr int Empty = -3;
    static constexpr int Symbol = -2;

    /// Fills the slots with the last four digits of `hp`, without its sign and leading zeros. With the attack type 5
    /// the symbol comes before them, where there is room.
    void FillSlots();

    Handle<GameObject> obj;
    float bornTime = 0;    // real seconds since the start
    float liftTime = 0;    // seconds that it lives
    Vector3 initpos;       // of the object when the number appeared
    Quaternion rotation;   // likewise
    Vector3 offset;        // from `initpos`; it grows with the motion
    Vector3 moveSpeed;     // units a second, before the curves
    int hp = 0;            // the number
    float AttackType = 0;
    float Image = 0;
    float ScalePrama = 1;
    int thousandnum = Empty, hundrednum = Empty, tennum = Empty, num = Empty;

    // Of this frame.
    Vector3 curpos;
    Vector3 imageCurpos = Vector3::One();
    Vector3 scale;
    float Scale = 2;   // the size that the shader gets
    float alpha = 1;

    // As they were given; they don't change the picture.
    Vector3 root_offset;
    std::string fontName;
    std::string effectName;
    int fontSize = 0;
    bool isCrit = false;
    bool useGravity = false;
};

/// Draws the damage numbers that pop out of world objects. Each rises, swells and fades in real time, and may have a
/// picture at its left. There is one draw call for each batch of 1023 numbers and each kind in it.
///
/// Kind k of the digits has the attack types above 5k and up to 5k + 5, kind k of the pictures the same picture codes;
/// what lies in no kind isn't drawn. Switching it off drops all numbers. numbers.glsl and pictures.glsl are its shaders.
class BillBoardHudComponent final : public Component
{
public:
    static void Describe(ClassRecord<BillBoardHudComponent>& c);

    /// `text`: a decimal integer of 32 bits, else it throws std::invalid_argument. `Image`: 0 for no picture. Ignored
    /// between ReleaseData and InitData.
    void Add(GameObject& obj, std::string_view text, std::string_view fontName, int fontSize, float lifeTime,
             std::string_view effectName, bool isCrit, const Vector3& velocity, bool useGravity, const Vector3& offset,
             float AttackType, float Scale, float Image);
    void Delete(const BillboardHUdData& hud);

    /// Moves and ages the numbers by one frame.
    void GetPosition();
    /// Finds the screen's left from the follow camera's place. Pictures keep that side until the next call.
    void UpdateOffset();
    /// From a number with these leading slots towards its picture.
    Vector3 GetImageOffset(int num1, int num2, int num3, int num4, float scale);

    /// Copies the mesh of its own object's renderer for each material, and that of each picture object.
    void SetMesh();
    /// Begins anew without numbers.
    void InitData();
    /// Drops the numbers and the meshes.
    void ReleaseData();

    std::vector<AssetRef<Material>> materials;     // by kind of digits
    std::vector<Handle<GameObject>> imageObject;   // by kind of pictures; each has a (disabled) MeshRenderer

private:
    struct DigitKind
    {
        AssetRef<Mesh> mesh;
        InstanceBatches<7> rows{};
    };
    struct PictureKind
    {
        Handle<MeshRenderer> imageMeshRenderer;
        AssetRef<Mesh> imageMesh;
        InstanceBatches<3> rows{};
    };

    void Enabled() override;
    void Update(float dt) override;
    void Disabled() override;

    void WriteRows(std::size_t batch, const BillboardHUdData& hud);
    void DrawRows();

    std::deque<BillboardHUdData> m_entries;                   // each is in one of these two
    std::vector<std::vector<BillboardHUdData*>> m_datalist;   // by batch
    std::vector<BillboardHUdData*> m_spare;
    std::vector<DigitKind> m_digits;
    std::vector<PictureKind> m_pictures;
    Vector3 m_left;   // of length 1 and level; zero without a camera that follows something
    bool m_isReleased = true;
};

}   // namespace ui
