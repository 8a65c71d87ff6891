/*
 * Samples the clips of a figure frame by frame into bone matrices and lays these out as a float
 * texture. Bake poses the figure for each frame and has AddFrame append one matrix for each row,
 * so the matrix at frame * rows + row belongs to that frame and row. Texture relies on this order.
 * Bounds and bind points are gathered in the same pass.
 */
#include "bake.h"

namespace crowd {

namespace {

constexpr std::size_t largestTextureSide = 2048;   // what every device has
constexpr std::size_t blockWidth = 4;

void AddFrame(const Figure& figure, const Recipe& recipe, Baked& baked)
{
    const Transform& root = figure.Root().Transform();
    const Matrix toFigure = root.WorldToLocal();
    for (std::size_t s = 0; s < figure.Skins().size(); ++s) {
        const Figure::Skin& skin = figure.Skins()[s];
        const auto& boxes = skin.mesh->BoneBounds();
        for (std::size_t b = 0; b < skin.bones.size(); ++b) {
            // Takes a vertex from the mesh's bind pose to the posed bone and on to the space of
            // the top object, so it doesn't matter where the figure stands.
            baked.matrices.push_back(toFigure * skin.bones[b]->LocalToWorld() * skin.mesh->BindPoses()[b]);
            // A bone may have no box: the list can be shorter than the bones, and its entries can
            // be empty.
            if (b < boxes.size() && boxes[b])
                baked.bounds[s].Grow(boxes[b]->Transformed(baked.matrices.back()));
        }
    }
    for (const std::string& name : recipe.attachBones)
        baked.matrices.push_back(toFigure * figure.Find(name).LocalToWorld());
    for (std::size_t i = 0; i < recipe.bindPoints.size(); ++i) {
        const Transform& point = figure.Find(recipe.bindPoints[i]);
        baked.bindPoints[i].positions.push_back(toFigure.TransformPoint(point.Position()));
        baked.bindPoints[i].angles.push_back((Inverse(root.Rotation()) * point.Rotation()).EulerAngles());
    }
}

}   // namespace

Baked Bake(Figure& figure, const Recipe& recipe)
{
    Baked baked;
    baked.rows = recipe.attachBones.size();
    for (const Figure::Skin& skin : figure.Skins())
        baked.rows += skin.bones.size();
    if (baked.rows == 0)
        throw std::runtime_error("the figure has no bones");
    baked.bounds.resize(figure.Skins().size());
    baked.bindPoints.resize(recipe.bindPoints.size());

    // With 50 rows, 512 blocks fit side by side and 40 below each other, which makes 20480 frames.
    const std::size_t mostFrames = largestTextureSide / blockWidth * (largestTextureSide / baked.rows);
    int first = 0;
    for (const Recipe::Clip& each : recipe.clips) {
        AnimationClip& clip = *each.clip;
        // A clip of 1 second at 30 fps has 30 steps and so 31 frames, from 0 to exactly 1 second.
        // A clip without length still gets one step, which keeps the division by `steps` valid.
        const double steps = std::max(std::round(double{clip.Length()} * recipe.fps), 1.0);
        if (first + steps + 1 > static_cast<double>(mostFrames))
            throw std::runtime_error("a bone texture holds " + std::to_string(mostFrames) + " frames of this figure");
        clip.wrapMode = WrapMode::ClampForever;   // the last frame is the clip's end
        const int count = static_cast<int>(steps) + 1;
        for (int frame = 0; frame < count; ++frame) {
            figure.Pose(clip, static_cast<float>(clip.Length() * (frame / steps)));
            AddFrame(figure, recipe, baked);
        }
        baked.clips.push_back({first, count});
        first += count;
    }
    return baked;
}

std::string Baked::Texture() const
{
    const std::size_t frames = matrices.size() / rows;
    const std::size_t blocksInRow = std::min(frames, largestTextureSide / blockWidth);
    // 600 frames of 50 rows need two lines of blocks: width 512 * 4 = 2048, height 2 * 50 = 100.
    const std::size_t width = blocksInRow * blockWidth, height = (frames + blocksInRow - 1) / blocksInRow * rows;
    std::vector<Vector4> texels(width * height);
    for (std::size_t i = 0; i < matrices.size(); ++i) {
        const std::size_t frame = i / rows, bone = i % rows;
        Vector4* first = &texels[(frame / blocksInRow * rows + bone) * width + frame % blocksInRow * blockWidth];
        for (int row = 0; row < 4; ++row)
            first[row] = {matrices[i](row, 0), matrices[i](row, 1), matrices[i](row, 2), matrices[i](row, 3)};
    }
    const std::int32_t sides[] = {static_cast<std::int32_t>(width), static_cast<std::int32_t>(height)};
    return std::string(reinterpret_cast<const char*>(sides), sizeof(sides))
        .append(reinterpret_cast<const char*>(texels.data()), texels.size() * sizeof(Vector4));
}

}   // namespace crowd
