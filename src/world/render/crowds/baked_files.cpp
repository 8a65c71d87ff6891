/*
 * Parses the stand-alone files of baked animations into their records. The three public readers
 * are independent of each other; each takes its fields strictly in file order, because every read
 * moves the ByteReader on. Counts pass through CheckedCount before a loop or an allocation relies
 * on them.
 */
#include "world/render/crowds/baked_files.h"

#include "engine/maths/hash.h"

namespace world {

namespace {

/// Of things that take `leastBytes` each.
std::size_t CheckedCount(const ByteReader& in, std::int32_t count, std::size_t leastBytes)
{
    // Dividing the bytes that are left, instead of multiplying the count, can't overflow. With 100
    // bytes left and 26 for each thing, a count of 3 passes and 4 throws.
    if (count < 0 || std::size_t(count) > in.Left().size() / leastBytes) {
        throw std::runtime_error("baked animation: a count of " + std::to_string(count) + " with " +
                                 std::to_string(in.Left().size()) + " bytes left");
    }
    return count;
}

std::size_t ReadCount(ByteReader& in, std::size_t leastBytes)
{
    // The number is taken before CheckedCount looks at what is left, so the count's own bytes
    // aren't included.
    return CheckedCount(in, in.Number<std::int32_t>(), leastBytes);
}

BakedAnimationEvent ReadEvent(ByteReader& in)
{
    BakedAnimationEvent event;
    event.function = in.Text();
    // The file has the float before the integer and the time before the object, unlike the struct.
    event.floatParameter = in.Number<float>();
    event.intParameter = in.Number<std::int32_t>();
    event.stringParameter = in.Text();
    event.time = in.Number<float>();
    event.objectParameter = in.Text();
    return event;
}

AnimationInfo ReadAnimation(ByteReader& in)
{
    AnimationInfo info;
    info.animationName = in.Text();
    // The file has no hash; it is made from the name.
    info.animationNameHash = HashText(info.animationName);
    info.animationIndex = in.Number<std::int32_t>();
    info.textureIndex = in.Number<std::int32_t>();
    info.totalFrame = in.Number<std::int32_t>();
    info.fps = in.Number<std::int32_t>();
    // An fps of 0 gives 0 here, not a division by zero.
    info.spf = info.fps != 0 ? 1.0f / info.fps : 0;
    info.rootMotion = in.Number<std::uint8_t>() != 0;
    info.wrapMode = static_cast<WrapMode>(in.Number<std::int32_t>());
    // The vectors have no count of their own: totalFrame serves as one and is checked for that
    // here. The two kinds alternate frame by frame.
    for (std::size_t n = info.rootMotion ? CheckedCount(in, info.totalFrame, 2 * sizeof(Vector3)) : 0; n > 0; --n) {
        info.velocity.push_back(in.Number<Vector3>());
        info.angularVelocity.push_back(in.Number<Vector3>());
    }
    // An event takes at least 15 bytes: three texts with a length byte each and three numbers of 4
    // bytes.
    for (std::size_t n = ReadCount(in, 15); n > 0; --n)
        info.eventList.push_back(ReadEvent(in));
    return info;
}

float HalfToFloat(std::uint16_t half)
{
    const int exponent = half >> 10 & 31;
    const auto fraction = static_cast<float>(half & 1023);
    // Exponent 0 means zero or a number without the implied 1024. For 0x3C00 the exponent is 15
    // and the fraction 0, so 1024 * 2^-10 = 1.
    const float size = exponent == 0    ? std::ldexp(fraction, -24)
                       : exponent != 31 ? std::ldexp(1024 + fraction, exponent - 25)
                       : fraction == 0  ? INFINITY
                                        : NAN;
    return half & 0x8000 ? -size : size;
}

AssetRef<Texture2D> ReadBoneTexture(ByteReader& in)
{
    const auto width = in.Number<std::int32_t>(), height = in.Number<std::int32_t>();
    const std::size_t bytes = ReadCount(in, 1);
    // The sides are tested first, so a negative one never gets into the product. A texel has 8
    // bytes: 64 x 32 needs 16384, which become 8192 floats.
    if (std::min(width, height) < 1 || std::max(width, height) > Texture::LargestSide ||
        bytes != std::size_t{8} * width * height) {
        throw std::runtime_error("baked animation: " + std::to_string(bytes) + " bytes for a texture of " +
                                 std::to_string(width) + " x " + std::to_string(height));
    }
    std::vector<float> numbers(bytes / 2);
    for (float& number : numbers)
        number = HalfToFloat(in.Number<std::uint16_t>());
    auto texture = Make<Texture2D>(width, height, TextureFormat::RGBAFloat, false, true);
    const auto texels = std::as_bytes(std::span(numbers));
    texture->SetBytes({texels.begin(), texels.end()});
    // Neighbouring texels hold other rows or bones, so blending them would mix unrelated numbers.
    texture->filter = TextureFilter::Point;
    return texture;
}

}   // namespace

std::vector<AnimationInfo> ReadAnimationInfo(ByteReader& in)
{
    std::vector<AnimationInfo> list;
    // An animation takes at least 26 bytes: a length byte, five numbers, the flag and the count of
    // events.
    for (std::size_t n = ReadCount(in, 26); n > 0; --n)
        list.push_back(ReadAnimation(in));
    // Stable, so animations of equal hash stay in file order.
    std::ranges::stable_sort(list, {}, &AnimationInfo::animationNameHash);
    return list;
}

ExtraBoneInfo ReadExtraBoneInfo(ByteReader& in)
{
    ExtraBoneInfo info;
    // Without the flag no count follows, and none is read.
    const std::size_t count = in.Number<std::uint8_t>() != 0 ? ReadCount(in, 1 + sizeof(Matrix)) : 0;
    // All names come before the first matrix, hence two loops.
    for (std::size_t i = 0; i < count; ++i)
        info.extraBone.emplace_back(in.Text());
    for (std::size_t i = 0; i < count; ++i)
        info.extraBindPose.push_back(in.Number<Matrix>());
    return info;
}

AnimationTexture ReadTexture(ByteReader& in)
{
    AnimationTexture textures;
    // The 12 bytes are the width, height and byte count that head each texture.
    const std::size_t count = ReadCount(in, 12);
    textures.blockWidth = in.Number<std::int32_t>();
    textures.blockHeight = in.Number<std::int32_t>();
    for (std::size_t i = 0; i < count; ++i)
        textures.boneTexture.push_back(ReadBoneTexture(in));
    return textures;
}

}   // namespace world
