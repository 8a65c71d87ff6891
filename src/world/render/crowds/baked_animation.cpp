/*
 * Registers the fields of the baked animation records by name and finds a frame's bone matrices in
 * the bone textures. CheckAnimations asks HasFrames about each animation of a figure's data;
 * BoneMatrix tests nothing itself and relies on such a check having passed. HasFrames and
 * BoneMatrix cut a picture into blocks in the same way, so a change of the layout has to be made
 * in both.
 */
#include "world/render/crowds/baked_animation.h"

namespace world {

void BakedAnimationEvent::Describe(ClassRecord<BakedAnimationEvent>& c)
{
    c.Value();
    c.Field("function", &BakedAnimationEvent::function);
    c.Field("intParameter", &BakedAnimationEvent::intParameter);
    c.Field("floatParameter", &BakedAnimationEvent::floatParameter);
    c.Field("stringParameter", &BakedAnimationEvent::stringParameter);
    c.Field("objectParameter", &BakedAnimationEvent::objectParameter);
    c.Field("time", &BakedAnimationEvent::time);
}

void AnimationInfo::Describe(ClassRecord<AnimationInfo>& c)
{
    c.Value();
    c.Field("animationName", &AnimationInfo::animationName);
    c.Field("animationNameHash", &AnimationInfo::animationNameHash);
    c.Field("totalFrame", &AnimationInfo::totalFrame);
    c.Field("fps", &AnimationInfo::fps);
    c.Field("spf", &AnimationInfo::spf);
    c.Field("animationIndex", &AnimationInfo::animationIndex);
    c.Field("textureIndex", &AnimationInfo::textureIndex);
    c.Field("rootMotion", &AnimationInfo::rootMotion);
    c.Field("wrapMode", &AnimationInfo::wrapMode);
    c.Field("velocity", &AnimationInfo::velocity);
    c.Field("angularVelocity", &AnimationInfo::angularVelocity);
    c.Field("eventList", &AnimationInfo::eventList);
}

void ExtraBoneInfo::Describe(ClassRecord<ExtraBoneInfo>& c)
{
    c.Value();
    c.Field("extraBone", &ExtraBoneInfo::extraBone);
    c.Field("extraBindPose", &ExtraBoneInfo::extraBindPose);
}

void InstanceAnimationInfo::Describe(ClassRecord<InstanceAnimationInfo>& c)
{
    c.Value();
    c.Field("listAniInfo", &InstanceAnimationInfo::listAniInfo);
    c.Field("extraBoneInfo", &InstanceAnimationInfo::extraBoneInfo);
}

void AnimationTexture::Describe(ClassRecord<AnimationTexture>& c)
{
    c.Value();
    c.Field("name", &AnimationTexture::name);
    c.Field("boneTexture", &AnimationTexture::boneTexture);
    c.Field("blockWidth", &AnimationTexture::blockWidth);
    c.Field("blockHeight", &AnimationTexture::blockHeight);
}

bool AnimationTexture::HasFrames(int texture, int first, int count) const
{
    // The index is known to be in range before the texture is looked at, and the block sizes are
    // tested before the divisions by them. A block narrower than 4 texels couldn't hold the four
    // rows of a matrix.
    if (texture < 0 || texture >= std::ssize(boneTexture) || !boneTexture[texture] || blockWidth < 4 || blockHeight < 1)
        return false;
    const Texture2D& picture = *boneTexture[texture];
    // Only whole blocks count: a picture of 1024 x 256 with blocks of 48 x 30 has 21 * 8 = 168
    // frames. There, 8 frames from 160 on fit and 9 don't. The 64 bits keep the product and the
    // sum below from overflowing.
    const std::int64_t frames = std::int64_t{picture.Width() / blockWidth} * (picture.Height() / blockHeight);
    return first >= 0 && count >= 1 && std::int64_t{first} + count <= frames;
}

Matrix AnimationTexture::BoneMatrix(int texture, int frame, int bone) const
{
    const Texture2D& picture = *boneTexture[texture];
    const int blocksInRow = picture.Width() / blockWidth;
    // With 21 blocks of 48 x 30 in a row, frame 50 is block 8 of row 2, so bone 3 starts at x =
    // 384, y = 63.
    const int x = frame % blocksInRow * blockWidth, y = frame / blocksInRow * blockHeight + bone;
    Matrix matrix;
    for (int row = 0; row < 4; ++row) {
        // Only the first four texels are read, however wide the block is.
        const Color texel = picture.Pixel(x + row, y);
        matrix(row, 0) = texel.r;
        matrix(row, 1) = texel.g;
        matrix(row, 2) = texel.b;
        matrix(row, 3) = texel.a;
    }
    return matrix;
}

void InstanceAnimationData::Describe(ClassRecord<InstanceAnimationData>& c)
{
    // Figures check these once and then rely on them, so only files set them.
    c.Field("prototype", &InstanceAnimationData::prototype).Hidden();
    c.Field("bonePerVertex", &InstanceAnimationData::bonePerVertex).Hidden();
    c.Field("attachBoneNameHashes", &InstanceAnimationData::attachBoneNameHashes).Hidden();
    c.Field("attachBoneIndexes", &InstanceAnimationData::attachBoneIndexes).Hidden();
    c.Field("allBonesNameHash", &InstanceAnimationData::allBonesNameHash).Hidden();
    c.Field("animationInfo", &InstanceAnimationData::animationInfo).Hidden();
    c.Field("animationTextureData", &InstanceAnimationData::animationTextureData).Hidden();
}

// Stops at the first animation whose frames are missing. One with a totalFrame of 0 fails too,
// since HasFrames wants one frame at least. animationInfo must be set before the call.
void InstanceAnimationData::CheckAnimations() const
{
    for (const AnimationInfo& info : animationInfo->listAniInfo) {
        if (!animationTextureData.HasFrames(info.textureIndex, info.animationIndex, info.totalFrame))
            throw std::invalid_argument(prototype + ": the bone textures lack the frames of " + info.animationName);
    }
}

}   // namespace world
