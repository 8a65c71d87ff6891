/*
 * Keeps the list of enabled projectors, which Enabled and Disabled maintain and All lends out, and
 * works out the matrix that takes a world point into a projector's box. The list doesn't own its
 * entries.
 */
#include "engine/render/projectors/projector.h"

#include "engine/core/scene/game_object.h"

namespace engine {

namespace {

std::vector<Projector*>& EnabledProjectors()
{
    static auto& projectors = *new std::vector<Projector*>;
    return projectors;
}

}   // namespace

void Projector::Describe(ClassRecord<Projector>& c)
{
    c.Field("material", &Projector::material);
    c.Field("nearPlane", &Projector::nearPlane);
    c.Field("farPlane", &Projector::farPlane);
    c.Field("orthographicSize", &Projector::orthographicSize);
    c.Field("aspectRatio", &Projector::aspectRatio);
    c.Field("ignoreLayers", &Projector::ignoreLayers);
}

const std::vector<Projector*>& Projector::All()
{
    return EnabledProjectors();
}

void Projector::Enabled()
{
    EnabledProjectors().push_back(this);
}

void Projector::Disabled()
{
    std::erase(EnabledProjectors(), this);
}

std::optional<Matrix> Projector::WorldToBox() const
{
    const Vector3 size{2 * orthographicSize * aspectRatio, 2 * orthographicSize, farPlane - nearPlane};
    const Vector3 perUnit{1 / size.x, 1 / size.y, 1 / size.z};
    // A size of 0 has no finite reciprocal, and NaN is caught here too, so the matrix that is
    // returned can be inverted.
    if (!IsFinite(size) || !IsFinite(perUnit) || size.x <= 0 || size.y <= 0 || size.z <= 0)
        return {};
    const Matrix toObject = Matrix::TRS(Transform().Position(), Transform().Rotation(), Vector3::One()).AffineInverse();
    // The object's space comes first, then the scaling and shift. With planes at 1 and 11, z = 6
    // becomes 0.6 - 0.1 = 0.5.
    return Matrix::TRS({0.5f, 0.5f, -nearPlane * perUnit.z}, Quaternion::Identity(), perUnit) * toObject;
}

}   // namespace engine
