/*
 * Computes which rectangle of the ground an orthographic camera covers, for placing a minimap
 * picture over the world. CaculatePositions takes the camera from MyCamera and writes all results
 * into public fields, which tools and scripts read afterwards. The results don't follow the
 * camera: after it has moved, turned or zoomed, the method must be called again.
 */
#include "devtools/level/minimap_maker.h"

#include "engine/core/scene/game_object.h"

namespace devtools {

void MinimapMaker::Describe(ClassRecord<MinimapMaker>& c)
{
    c.Field("fileName", &MinimapMaker::fileName);
    c.Field("mCamera", &MinimapMaker::mCamera);
    c.Field("mRenderTex", &MinimapMaker::mRenderTex);
    c.Field("textureFileFold", &MinimapMaker::textureFileFold);
    c.Field("textureFileFoldOutput", &MinimapMaker::textureFileFoldOutput);
    c.Field("textureFilePath", &MinimapMaker::textureFilePath);
    c.Field("targetPixelWidth", &MinimapMaker::targetPixelWidth);
    c.Field("targetPixelHeight", &MinimapMaker::targetPixelHeight);
    c.Field("minimapWidth", &MinimapMaker::minimapWidth);
    c.Field("minimapHeight", &MinimapMaker::minimapHeight);
    c.Field("artsTargetPixelWidth", &MinimapMaker::artsTargetPixelWidth);
    c.Field("artsTargetPixelHeight", &MinimapMaker::artsTargetPixelHeight);
    c.Field("cameraPos", &MinimapMaker::cameraPos);
    c.Field("cameraSize", &MinimapMaker::cameraSize);
    c.Field("startPosTarget", &MinimapMaker::startPosTarget);
    c.Field("startPos", &MinimapMaker::startPos);
    c.Field("minimapRotation", &MinimapMaker::minimapRotation);
    c.Field("minimapRadius", &MinimapMaker::minimapRadius);
    c.Field("texturePng", &MinimapMaker::texturePng);
    c.Computed("MyCamera", &MinimapMaker::MyCamera, &MinimapMaker::SetMyCamera);
    c.Method("CaculatePositions", &MinimapMaker::CaculatePositions);
    // The picture itself is not captured here; tools may call these all the same.
    c.Method("CreateRenderTexture", [](MinimapMaker&, int /*texWidth*/, int /*texHeight*/) {});
    c.Method("CreateMinimapTex", [](MinimapMaker&, bool /*needTexture*/, std::string_view /*suffix*/) {});
    c.Method("TargetTextureToPng", [](MinimapMaker&, bool /*arts*/, std::string_view /*suffix*/) {});
}

Camera* MinimapMaker::MyCamera()
{
    // The camera found on the object is stored in the same field as one that was set, so the
    // search isn't repeated while it is there.
    if (!mCamera)
        mCamera = Object().Get<Camera>();
    return mCamera.Get();
}

void MinimapMaker::CaculatePositions()
{
    const Camera* camera = MyCamera();
    // Thrown before the first result is written, so a failed call leaves the earlier results
    // whole.
    if (!camera)
        throw std::runtime_error("MinimapMaker: a camera expected on " + Object().Name());
    cameraPos = camera->Transform().Position();
    cameraSize = camera->orthographicSize;
    // The orthographic size is half the height of the view: 100 gives a height of 200.
    minimapHeight = 2 * cameraSize;
    // Without the casts 1024 / 576 would be the integer 1; as floats it is 1.78, and a height of
    // 200 gives a width of 355.6. The target height must not be 0.
    minimapWidth = minimapHeight * (static_cast<float>(targetPixelWidth) / static_cast<float>(targetPixelHeight));
    // A positive yaw turns clockwise seen from above, while the formula below turns from x towards
    // z, so the sign changes.
    minimapRotation = -camera->Transform().EulerAngles().y;

    const Vector2 middle{cameraPos.x, cameraPos.z}, corner{-minimapWidth / 2, -minimapHeight / 2};
    const float cos = std::cos(minimapRotation * DegToRad), sin = std::sin(minimapRotation * DegToRad);
    startPos = middle + corner;
    // The corner is turned about the camera's place, not the world's origin. At a yaw of 90 cos is
    // 0 and sin is -1, so the corner (-177.8, -100) becomes (-100, 177.8).
    startPosTarget = middle + Vector2{corner.x * cos - corner.y * sin, corner.x * sin + corner.y * cos};
}

}   // namespace devtools
