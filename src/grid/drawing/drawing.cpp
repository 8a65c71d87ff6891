/*
 * Builds the scene objects that make up the grid's picture. A surface goes from points and
 * triangles to a mesh, gets texture coordinates if its material shows a texture, and ends as a
 * child object with a renderer. The helpers for turning and scaling work in the local xy plane,
 * where up from the ground is negative z.
 */
#include "grid/drawing/drawing.h"

namespace grid {

namespace {

Vector2 TextureCoordinates(const Vector3& point, const Rect& rect, const TexturePlacement& placement)
{
    // A rect or scale of zero gives the coordinate 0 instead of an infinity or NaN in the mesh.
    auto divided = [](Vector2 a, Vector2 b) { return Vector2{b.x != 0 ? a.x / b.x : 0, b.y != 0 ? a.y / b.y : 0}; };
    const Vector2 flat{point.x, point.y}, corner{rect.x, rect.y}, size{rect.width, rect.height}, half{0.5f, 0.5f};
    if (!placement.rotateInLocalSpace) {
        // Scales and turns about the grid's origin before the rect comes in. For the rect (2, 0,
        // 4, 4) and a scale of 2, the point (4, 2) becomes (2, 1), less the corner (0, 1), and so
        // (0, 0.25).
        const Vector2 turned = Drawing::RotatePoint(divided(flat, placement.scale), {}, placement.rotation);
        return divided(turned - placement.offset - corner, size);
    }
    // Here the point first becomes a share of the rect, so its middle stays at 0.5 whatever the
    // scale: with a scale of 2 the shares 0 to 1 become 0.25 to 0.75.
    const Vector2 turned = Drawing::RotatePoint(divided(flat - corner, size), half, placement.rotation);
    return divided(turned - half, placement.scale) + half - placement.offset;
}

}   // namespace

GameObject& Drawing::CreateChild(std::string name, GameObject& parent, float lift)
{
    GameObject& object = GameObject::Create(std::move(name), &parent);
    object.SetLayer(parent.Layer());
    object.Transform().SetLocalPosition({0, 0, -lift});
    return object;
}

MeshRenderer& Drawing::AddRenderer(GameObject& object, AssetRef<Mesh> mesh, AssetRef<Material> material,
                                   int sortingOrder)
{
    auto& renderer = object.Add<MeshRenderer>();
    renderer.SetSharedMesh(std::move(mesh));
    renderer.SetSharedMaterial(std::move(material));
    renderer.sortingOrder = sortingOrder;
    renderer.castsShadows = renderer.receivesShadows = renderer.usesProbes = false;
    return renderer;
}

AssetRef<Mesh> Drawing::CreateMesh(const SurfaceMesh& surface)
{
    AssetRef<Mesh> mesh = Make<Mesh>();
    mesh->SetVertices(surface.points);
    mesh->SetTriangles(surface.indices);
    mesh->RecalculateNormals();
    return mesh;
}

void Drawing::SetTextureCoordinates(Mesh& mesh, const Rect& rect, const TexturePlacement& placement)
{
    std::vector<Vector2> uv;
    for (const Vector3& point : mesh.Vertices())
        uv.push_back(TextureCoordinates(point, rect, placement));
    mesh.SetUv(0, uv);
}

MeshRenderer& Drawing::CreateSurface(std::string name, GameObject& parent, const SurfaceMesh& surface,
                                     AssetRef<Material> material, int sortingOrder, const Rect& rect,
                                     const TexturePlacement& placement)
{
    AssetRef<Mesh> mesh = CreateMesh(surface);
    if (material && material->HasProperty("_MainTex") && material->MainTexture())
        SetTextureCoordinates(*mesh, rect, placement);
    return AddRenderer(CreateChild(std::move(name), parent), std::move(mesh), std::move(material), sortingOrder);
}

void Drawing::ScaleSurface(GameObject* surface, Vector2 center, float scale)
{
    if (!surface || !IsFinite(scale))
        return;
    Transform& transform = surface->Transform();
    const Vector3 before = transform.LocalScale(), now{before.x * scale, before.y * scale, 1};
    transform.SetLocalScale(now);
    // Growing alone would carry `center` away from the object's origin, so the position goes back
    // by the same amount: from scale 1 to 2 a centre at x = 3 would land on 6, and the object
    // moves by -3.
    transform.SetLocalPosition(transform.LocalPosition() - Scale({center.x, center.y, 0}, now - before));
}

Vector2 Drawing::RotatePoint(Vector2 point, Vector2 center, float degrees)
{
    // Returns the exact input, where the way through `center` and back could round it.
    if (degrees == 0)
        return point;
    const float cosine = std::cos(degrees * DegToRad), sine = std::sin(degrees * DegToRad);
    const Vector2 way = point - center;
    return center + Vector2{way.x * cosine - way.y * sine, way.y * cosine + way.x * sine};
}

}   // namespace grid
