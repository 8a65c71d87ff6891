#pragma once

#include "engine/render/cameras/camera.h"

namespace devtools {

using namespace engine;

/// Works out where in the world a minimap lies, from an orthographic camera that looks straight down.
class MinimapMaker final : public Component
{
public:
    static void Describe(ClassRecord<MinimapMaker>& c);

    /// The one that was set, else that on its object; null when there is none.
    Camera* MyCamera();
    void SetMyCamera(Camera* camera) { mCamera = camera; }
    /// Sets the results below. Throws without a camera.
    void CaculatePositions();

    Handle<Camera> mCamera;
    int targetPixelWidth = 1024;   // the picture's size; its proportion counts
    int targetPixelHeight = 576;

    // Results, in units of the world; points on the ground are x and z.
    float minimapWidth = 512;
    float minimapHeight = 512;
    Vector3 cameraPos;
    float cameraSize = 100;
    Vector2 startPos;            // the lower left corner, were the camera not turned
    Vector2 startPosTarget;      // the same corner, turned with the camera
    float minimapRotation = 0;   // degrees: minus the camera's yaw

    // Kept for the tools that capture and export the picture.
    std::string fileName;
    AssetRef<RenderTexture> mRenderTex;
    std::string textureFileFold = "Assets/arts/gui/tex_all/minimap_pics";
    std::string textureFileFoldOutput = "arts/gui/tex_all/minimap_pics";
    std::string textureFilePath;
    int artsTargetPixelWidth = 2048;
    int artsTargetPixelHeight = 2048;
    float minimapRadius = 20;
    AssetRef<Texture2D> texturePng;
};

}   // namespace devtools
