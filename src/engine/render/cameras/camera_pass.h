#pragma once

#include "engine/core/meanwhile.h"
#include "engine/render/cameras/render_world.h"
#include "engine/render/meshes/mesh_buffers.h"
#include "engine/render/shaders/program.h"
#include "engine/render/skinning/skin_buffer.h"

namespace engine {

class ImageChain;
class PatchedSurface;
class LensFlare;
class Projector;
enum class CameraEvent;
struct QueuedDraw;

/// What a camera sees, as it stands now.
class CameraView
{
public:
    explicit CameraView(const Camera& camera);

    bool Sees(const Renderer& renderer) const;
    /// A box of the world, on a layer.
    bool Sees(const Bounds& bounds, int layer) const;
    /// Any enabled renderer on the object.
    bool Sees(const GameObject& object) const;

    /// The longest side of a box, as a share of the picture's height.
    float ShareOfHeight(const Bounds& bounds) const;
    /// Another one for every view that is made, from 1.
    std::uint64_t Number() const { return m_number; }

private:
    friend class CameraPass;

    Matrix m_viewProjection;
    Frustum m_frustum;
    Vector3 m_position;
    Vector3 m_forward;
    std::uint32_t m_layerMask;
    std::array<float, 32> m_cullDistances{};   // by layer, 0 for none
    bool m_orthographic;
    float m_sharePerUnit;   // of the picture's height; with perspective, at a distance of 1
    std::uint64_t m_number;
};

/// A picture to draw into.
struct DrawTarget
{
    GLuint framebuffer = 0;
    int width = 0;
    int height = 0;

    Rect Area() const { return {0, 0, static_cast<float>(width), static_cast<float>(height)}; }
};

/// One camera's drawing: the events around it, what it sees, in which order, and how that gets to the graphics side.
///
/// What is seen becomes a list of items, one for each sub-mesh and material. Their order: opaque things, the sky,
/// transparent things; in each the sorting layer, the sorting order, the render queue. After that opaque things stand
/// roughly from near to far (what is hidden then costs little), and by material and mesh; transparent ones exactly from
/// far to near. Neighbours with the same mesh, material and lightmap are drawn in one call, each with a matrix of its
/// own out of one buffer that holds all the camera's objects. A draw of the DrawQueue is one item and one call. Before
/// the transparent things, each Projector draws the opaque items in its box once more.
///
/// While the graphics side is busy nothing outside is called, so a camera may draw inside another one's events, and
/// nothing has to be put back afterwards.
class CameraPass
{
public:
    /// Without a target only the events happen.
    static void Run(Camera& camera, const DrawTarget* target, Shader* replacement = nullptr, std::string_view tag = {});

    /// Draws a mesh on top of an area of a picture, outside of any camera.
    static void DrawOverlay(Mesh& mesh, Material& material, const Matrix& viewProjection, const DrawTarget& target,
                            const Rect& area);

    static Camera* Current();
    static bool MakesPicture();

private:
    friend class CommandBuffer;

    struct Item
    {
        std::uint64_t order = 0;
        std::uint64_t place = 0;    // in that order
        std::uint64_t number = 0;   // the renderer's and the slot's, so that equal ones keep their order
        int subMesh = 0;
        bool isBatch = false;
        bool mirrored = false;
        std::uint8_t layer = 0;
        int skin = SkinBuffer::none;
        const Bounds* bounds = nullptr;       // in the world; null: projectors leave it out
        const Renderer* renderer = nullptr;   // one of these three
        const PatchedSurface* surface = nullptr;
        const QueuedDraw* queued = nullptr;
        Mesh* mesh = nullptr;
        Material* material = nullptr;
        Texture2D* lightmap = nullptr;

        friend bool operator<(const Item& a, const Item& b)
        {
            return a.order != b.order   ? a.order < b.order
                   : a.place != b.place ? a.place < b.place
                                        : a.number < b.number;
        }
    };
    struct Lists
    {
        std::vector<Item> items;
        std::vector<Instance> instances;   // of the items, then that of the sky
    };

    /// What a projector draws items with.
    struct Projection
    {
        Material& material;
        Matrix worldToBox;
    };

    CameraPass(Camera& camera, Shader* replacement, std::string_view tag);

    void Draw(ImageChain& chain);
    void Collect(const Rect& area);
    static Instance InstanceOf(const Item& item);
    void AddItems(const Renderer& renderer);
    void AddQueuedItems();
    void AddPatchItems(const Rect& area);
    /// Gives the item its rank and adds it, unless this pass doesn't draw its material.
    void AddItem(Item& item, int sortingLayer, int sortingOrder, std::uint64_t distance);
    /// From the camera, as a number to sort by.
    std::uint64_t DistanceTo(const Vector3& point) const;
    void Clear();
    void DrawItems(std::size_t from, std::size_t to, const Projection* projection = nullptr);
    void DrawProjectors(std::size_t opaqueCount, const Rect& area);
    void DrawProjector(const Projector& projector, std::size_t opaqueCount, const Rect& area);
    void UseLightmap(std::size_t from, std::size_t to);
    /// The items from there on, and the sheets between them.
    void DrawTransparent(std::size_t from, const Rect& area);
    void DrawSky();
    /// Through a shader that needs no object's matrix.
    void DrawUnplaced(Mesh& mesh, const Material& material, int pass);
    void SendView();
    // In lens_flare.cpp.
    void DrawFlares(const Rect& area);
    void DrawFlare(LensFlare& flare, const Rect& area);
    // In command_buffer.cpp.
    void RunCommands(CameraEvent event, ImageChain& chain);
    void DrawRenderer(const Renderer& renderer, const Material& material);

    Camera& m_camera;
    Shader* m_replacement;
    std::string_view m_tag;
    CameraView m_view;
    inline static Lists m_lists;   // of the pass that draws now; kept for its memory
};

}   // namespace engine
