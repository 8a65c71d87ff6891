/*
 * Builds meshes out of rings of vertices and hands them over as a source for the engine. Balls and
 * locks are only special lists of rings, so every shape goes through Tube, which adds the vertices
 * and then the triangles between neighbouring rings. Each triangle adds its normal to its corners,
 * and Source makes unit normals of the sums once all shapes are in. Whether the rings name bones
 * decides between a skinned and a stiff mesh, and one body must not mix the two, or its lists per
 * vertex would differ in length.
 */
#pragma once

#include "engine/maths/matrix.h"
#include "figure.h"

namespace figure {

/// Which pixel of its look's palette tints a vertex of a skinned body. A whole figure is so one draw call.
enum Dye
{
    // The order is that of the pixels WritePalette writes: coat, hair, white. DyeCount is the
    // width of that palette, so a new dye needs a new pixel there.
    Coat,
    Hair,
    Gear,   // white
    DyeCount
};

struct Paint
{
    Dye dye;
    Vector3 color;
};

/// A level ellipse. It follows `bone`, and `other` by `share`; "thighs" are both, each on its side.
struct Ring
{
    Vector3 center;
    float radiusX = 0;
    float radiusZ = 0;
    std::string bone;
    std::string other{};
    // The weight of `other`, from 0 to 1; `bone` gets the rest. It must stay 0 without an `other`,
    // as the weight would go to bone 0.
    float share = 0;
};

/// A mesh out of tubes and balls. It is stiff when their bones have no names.
class Body
{
public:
    /// Rings from the lowest up. `place` moves and turns the whole tube.
    void Tube(const Paint& paint, const std::vector<Ring>& rings, int sides = 10, const Matrix& place = {})
    {
        const int first = static_cast<int>(m_positions.size());
        for (const Ring& ring : rings) {
            for (int i = 0; i < sides; ++i) {
                const float angle = 360 * DegToRad * static_cast<float>(i) / static_cast<float>(sides);
                const Vector3 out{std::cos(angle) * ring.radiusX, 0, std::sin(angle) * ring.radiusZ};
                AddVertex(place.TransformPoint(ring.center + out), paint, ring);
            }
        }
        // Each pass joins a ring to the next, so the last ring starts none: 7 rings of 12 sides
        // are 84 vertices, the passes start at 0, 12 and so on to 60, and 6 bands result. The ends
        // stay open.
        for (int row = first; row + sides < static_cast<int>(m_positions.size()); row += sides) {
            for (int i = 0; i < sides; ++i) {
                const int a = row + i, b = row + (i + 1) % sides;
                AddTriangle(a, a + sides, b + sides);
                AddTriangle(a, b + sides, b);
            }
        }
    }

    void Ball(const Paint& paint, const std::string& bone, const Vector3& center, const Vector3& radii,
              const Vector3& degrees = {}, int sides = 8)
    {
        std::vector<Ring> rings;
        // Whole-number division: 8 sides give 5 steps, hence 6 rings from pole to pole.
        const int steps = sides * 2 / 3;
        for (int i = 0; i <= steps; ++i) {
            const float angle = 180 * DegToRad * static_cast<float>(i) / static_cast<float>(steps);
            // The poles stay tiny rings instead of points, so that the triangles there keep an
            // area.
            const float radius = std::max(std::sin(angle), 0.01f);
            rings.push_back({{0, -std::cos(angle), 0}, radius, radius, bone});
        }
        // The rings form a unit sphere, which is scaled first, then turned, then moved: `radii`
        // are measured along the ball's own axes before the turn.
        Tube(paint, rings, sides, Matrix::TRS(center, Quaternion::Euler(degrees), radii));
    }

    /// A tuft that swells and ends in a point.
    void Lock(const Paint& paint, const std::string& bone, const Vector3& from, const Vector3& to, float radius)
    {
        const Quaternion turn = Quaternion::FromTo(Vector3::Up(), to - from);
        // The tuft is built one unit high and stretched to the distance: it is widest, at
        // `radius`, three tenths of the way along.
        Tube(paint,
             {{{}, 0.5f, 0.5f, bone},
              {{0, 0.3f, 0}, 1, 1, bone},
              {{0, 0.65f, 0}, 0.7f, 0.7f, bone},
              {{0, 1, 0}, 0.02f, 0.02f, bone}},
             6, Matrix::TRS(from, turn, {radius, Distance(from, to), radius}));
    }

    Value Source() const
    {
        Value::List vertices, normals, bindPoses;
        const Value::List subMeshes(1, Value(Value::Record{{"indices", m_indices}}));
        for (std::size_t i = 0; i < m_positions.size(); ++i) {
            vertices.push_back(ToValue(m_positions[i]));
            normals.push_back(ToValue(m_normals[i].Normalized()));
        }
        // No vertex named a bone, so the mesh is stiff: it goes out without uv, weights and bind
        // poses.
        if (m_bones.empty()) {
            return Value::Record{{"class", "Mesh"},
                                 {"vertices", vertices},
                                 {"normals", normals},
                                 {"colors", m_colors},
                                 {"subMeshes", subMeshes}};
        }
        // One pose for each bone, in the skeleton's order, because boneIndices count in it. Bones
        // rest unturned, so the inverse is a mere shift: the hips at height 0.88 give -0.88 in the
        // second row.
        for (const Bone& bone : Skeleton()) {
            const Vector3& p = bone.position;
            bindPoses.push_back(
                Value::List{Value::List{1, 0, 0, -p.x}, Value::List{0, 1, 0, -p.y}, Value::List{0, 0, 1, -p.z}});
        }
        return Value::Record{{"class", "Mesh"},          {"vertices", vertices},   {"normals", normals},
                             {"colors", m_colors},       {"subMeshes", subMeshes}, {"boneIndices", m_bones},
                             {"boneWeights", m_weights}, {"bindPoses", bindPoses}, {"uv", m_uv}};
    }

private:
    void AddVertex(const Vector3& position, const Paint& paint, const Ring& ring)
    {
        m_positions.push_back(position);
        m_normals.emplace_back();
        m_colors.push_back(Value::List{paint.color.x, paint.color.y, paint.color.z, 1});
        if (ring.bone.empty())
            return;
        // The middle of the dye's pixel: 1/6, 1/2 or 5/6 across.
        m_uv.push_back(Value::List{(int{paint.dye} + 0.5) / int{DyeCount}, 0.5});
        if (ring.other == "thighs") {
            // Blends from the left to the right thigh between x -0.1 and 0.1, so the cloth does
            // not tear in the middle. At x 0.05 `right` is 0.75; with a share of 0.9 the weights
            // are 0.1, 0.225 and 0.675.
            const float right = Clamp01(0.5f + position.x * 5);
            m_bones.push_back(Value::List{BoneIndex(ring.bone), BoneIndex("thigh_l"), BoneIndex("thigh_r"), 0});
            m_weights.push_back(Value::List{1 - ring.share, ring.share * (1 - right), ring.share * right, 0});
            return;
        }
        m_bones.push_back(Value::List{BoneIndex(ring.bone), ring.other.empty() ? 0 : BoneIndex(ring.other), 0, 0});
        m_weights.push_back(Value::List{1 - ring.share, ring.share, 0, 0});
    }

    void AddTriangle(int a, int b, int c)
    {
        // In millimetres: the normals of tiny triangles must not vanish.
        const Vector3 normal =
            Cross((m_positions[b] - m_positions[a]) * 1000, (m_positions[c] - m_positions[a]) * 1000);
        for (int corner : {a, b, c}) {
            m_normals[corner] += normal;
            m_indices.push_back(corner);
        }
    }

    std::vector<Vector3> m_positions, m_normals;
    Value::List m_colors, m_uv, m_bones, m_weights, m_indices;
};

}   // namespace figure
