/*
 * Turns pointer drags into line renderers in front of a camera and, with an image set, shows that
 * camera's picture through a texture inside the image. Start has to find the camera first: the
 * later steps use it, and Update does nothing without it. From then on each frame renews the
 * texture if the screen's size changed, begins, extends or ends the stroke, and fits the viewport
 * to the image. The current line is the state that the stroke methods share; null means that no
 * stroke is under way.
 */
#include "devtools/level/draw_line.h"

#include "engine/canvas/canvas.h"
#include "engine/core/log.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"

namespace devtools {

void DrawLine::Describe(ClassRecord<DrawLine>& c)
{
    c.Field("linePrefab", &DrawLine::linePrefab);
    c.Field("img", &DrawLine::img);
    c.Method("Clear", &DrawLine::Clear);
    c.Method("ResetCamAndImageRect", &DrawLine::ResetCamAndImageRect);
}

void DrawLine::Start()
{
    cam = Object().Get<Camera>();
    if (!cam)
        return Log::Error("DrawLine: a camera expected on " + Object().Name());
    if (img)
        SetUpImage();
    if (!linePrefab)
        linePrefab = &MakeLinePrefab();
    // The prefab serves as a pattern and is not to be seen itself; BeginStroke switches each copy
    // on.
    linePrefab->SetActive(false);
}

void DrawLine::SetUpImage()
{
    if (const Canvas* canvas = img->GetCanvas())
        uiCamera = canvas->GetCamera();
    MakeTexture();

    RectTransform& rectangle = img->Object().GetOrAdd<RectTransform>();
    // Position and size are read before the anchors move and written back afterwards, so the image
    // stays where it was. With both anchors in one point the size delta is the size itself: an
    // image stretched over a parent 1920 wide may have a delta of 0, and needs 1920 from here on.
    const Vector3 place = img->Transform().Position();
    const Vector2 size = rectangle.Size();
    rectangle.SetAnchors({}, {});
    rectangle.SetSizeDelta(size);
    img->Transform().SetPosition(place);
    ResetCamAndImageRect();
}

void DrawLine::MakeTexture()
{
    renderTexture = Make<RenderTexture>(Screen::Width(), Screen::Height(), 0);
    // Camera and image must change over together, or the image would go on showing the old
    // texture.
    cam->target = renderTexture;
    img->SetTexture(renderTexture);
}

GameObject& DrawLine::MakeLinePrefab()
{
    GameObject& prefab = GameObject::Create("lineprefab", &Object());
    LineRenderer& line = prefab.Add<LineRenderer>();
    line.color = {1, 0, 0};
    line.startWidth = line.endWidth = 0.02f;
    line.SetSharedMaterial(Make<Material>(Shader::Find("Sprites/Default")));
    return prefab;
}

void DrawLine::Update(float)
{
    if (!cam)
        return;
    // The pointer's pixels are those of the texture, also after the window has changed.
    if (img && renderTexture &&
        (renderTexture->Width() != Screen::Width() || renderTexture->Height() != Screen::Height()))
        MakeTexture();

    // A press is tested before the release, so a click that starts and ends within one frame still
    // gets its first point; the next frame ends it.
    if (Input::WentDown(MouseButton::Left))
        BeginStroke();
    else if (!Input::IsHeld(MouseButton::Left))
        curLine = nullptr;
    if (curLine && cam)
        ExtendStroke();
    ResetCamAndImageRect();
}

void DrawLine::BeginStroke()
{
    // Reset first, so that a missing prefab or a copy without a line renderer leaves no stroke,
    // instead of extending the previous one.
    curLine = nullptr;
    if (!linePrefab)
        return;
    GameObject& line = Instantiate(*linePrefab, &Object());
    lines.push_back(&line);
    line.SetActive(true);
    curLine = line.Get<LineRenderer>();
    if (curLine)
        curLine->positions.clear();
}

void DrawLine::ExtendStroke()
{
    const Vector2 pointer = Input::MousePosition();
    const Vector3 position = cam->ScreenToWorld({pointer.x, pointer.y, 1});
    std::vector<Vector3>& points = curLine->positions;
    // Only the last point is compared, so a resting pointer adds nothing while a line may cross
    // itself. The comparison is made in the world: a moving camera adds points even under a still
    // pointer.
    if (points.empty() || !Identical(position, points.back()))
        points.push_back(position);
}

void DrawLine::Clear()
{
    // The prefab is not in this list, so new strokes can be drawn after clearing.
    for (const Handle<GameObject>& line : lines)
        Destroy(line.Get());
    lines.clear();
    curLine = nullptr;
}

void DrawLine::ResetCamAndImageRect()
{
    const RectTransform* rectangle = img ? img->Object().Get<RectTransform>() : nullptr;
    if (!rectangle || !cam)
        return;
    // Without a camera the canvas's world is measured in pixels.
    const std::array<Vector3, 4> _corners = rectangle->WorldCorners();
    // Corners 0 and 2 are opposite ones, lower left and upper right, and suffice for an upright
    // rectangle.
    const Vector3 low = uiCamera ? uiCamera->WorldToScreen(_corners[0]) : _corners[0];
    const Vector3 high = uiCamera ? uiCamera->WorldToScreen(_corners[2]) : _corners[2];
    const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    // Pixels become fractions of the screen: an image from (250, 100) to (750, 400) on a screen of
    // 1000 x 500 gives {0.25, 0.2, 0.5, 0.6}. The texture has the screen's size, so the same
    // fractions pick the drawn part out of it.
    cam->viewport = {low.x / width, low.y / height, (high.x - low.x) / width, (high.y - low.y) / height};
    img->SetUvRect(cam->viewport);
}

}   // namespace devtools
