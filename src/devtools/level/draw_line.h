#pragma once

#include "engine/assets/template.h"
#include "engine/canvas/graphics/image.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/facing/line_renderer.h"

namespace devtools {

using namespace engine;

/// Lets the player draw lines with the pointer. It needs a camera on its object; each stroke becomes a child with a line
/// renderer, 1 unit in front of that camera.
///
/// With `img` the camera draws into a texture, and only where the image lies on the screen; the image shows that part.
/// Set both fields before its first frame.
class DrawLine final : public Component
{
public:
    static void Describe(ClassRecord<DrawLine>& c);

    /// Destroys all lines. A stroke that is under way ends.
    void Clear();
    /// Fits the camera's viewport and the image's part of the texture to where the image lies; happens in every frame.
    void ResetCamAndImageRect();

    StoredObject linePrefab;   // an object with a line renderer; without one, lines are red and 0.02 wide
    Handle<RawImage> img;

private:
    void Start() override;
    void Update(float dt) override;

    void SetUpImage();
    void MakeTexture();
    GameObject& MakeLinePrefab();
    void BeginStroke();
    void ExtendStroke();

    std::vector<Handle<GameObject>> lines;
    Handle<LineRenderer> curLine;   // while the pointer is down
    Handle<Camera> cam;
    AssetRef<RenderTexture> renderTexture;   // of the screen's size
    Handle<Camera> uiCamera;                 // that draws the image; none on a canvas over all cameras
};

}   // namespace devtools
