#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/core/classes/marshal_matrix.h"
#include "engine/render/textures/texture.h"

// The baked animations of a crowd figure, as `pack crowd` writes them. Hashes are HashText of names.
namespace world {

using namespace engine;

/// Stored with an animation; nothing sends it.
struct BakedAnimationEvent
{
    static void Describe(ClassRecord<BakedAnimationEvent>& c);

    std::string function;
    int intParameter = 0;
    float floatParameter = 0;
    std::string stringParameter;
    std::string objectParameter;
    float time = 0;   // seconds
};

struct AnimationInfo
{
    static void Describe(ClassRecord<AnimationInfo>& c);

    std::string animationName;
    std::int32_t animationNameHash = 0;
    int totalFrame = 0;   // 1 at least; the last frame of a loop is the same as its first
    int fps = 0;
    float spf = 0;            // 1 / fps
    int animationIndex = 0;   // its first frame in the bone texture
    int textureIndex = 0;
    bool rootMotion = false;
    WrapMode wrapMode = WrapMode::Default;
    // By frame, with root motion: in the figure's own axes, units and degrees a second.
    std::vector<Vector3> velocity;
    std::vector<Vector3> angularVelocity;
    std::vector<BakedAnimationEvent> eventList;
};

/// Rows behind those of the meshes' bones.
struct ExtraBoneInfo
{
    static void Describe(ClassRecord<ExtraBoneInfo>& c);

    std::vector<std::string> extraBone;
    std::vector<Matrix> extraBindPose;
};

struct InstanceAnimationInfo
{
    static void Describe(ClassRecord<InstanceAnimationInfo>& c);

    std::vector<AnimationInfo> listAniInfo;   // sorted by their hashes
    ExtraBoneInfo extraBoneInfo;
};

/// A frame is a block of texels. Blocks run from left to right, then on in the next row of blocks. Row b of a block has
/// the matrix of bone b, one row of it in each of four texels: from the mesh at rest to the posed figure.
struct AnimationTexture
{
    static void Describe(ClassRecord<AnimationTexture>& c);

    /// Whether that texture is there and has all of these frames.
    bool HasFrames(int texture, int first, int count) const;
    /// Of a frame that it has.
    Matrix BoneMatrix(int texture, int frame, int bone) const;

    std::string name;   // the prototype
    std::vector<AssetRef<Texture2D>> boneTexture;
    int blockWidth = 4;
    int blockHeight = 0;
};

/// All that the figures of one kind share.
class InstanceAnimationData final : public Asset
{
public:
    static void Describe(ClassRecord<InstanceAnimationData>& c);

    /// Throws std::invalid_argument for an animation that can't be played.
    void CheckAnimations() const;

    std::string prototype;   // figures of the same one share their bone textures and meshes
    int bonePerVertex = 4;   // 1 to 4
    // The bones that can carry attachments, and their rows.
    std::vector<std::int32_t> attachBoneNameHashes;
    std::vector<int> attachBoneIndexes;
    std::vector<std::int32_t> allBonesNameHash;   // by row
    std::optional<InstanceAnimationInfo> animationInfo;
    AnimationTexture animationTextureData;
};

}   // namespace world
