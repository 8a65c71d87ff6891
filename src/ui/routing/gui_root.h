#pragma once

#include "engine/canvas/canvas.h"
#include "engine/toolkit/events/ui_camera.h"

namespace ui {

using namespace engine;

/// The roots that all panels lie below. The first getter builds them; they end with their scene, and the next getter
/// builds a new set once the main canvas, or the toolkit's UIRoot, is gone.
///
///     UI Root(2D)                           the toolkit's, below all canvases
///         Camera              layer UI      depth 3
///     QGUIRoot                              from the bottom up
///         gui3d_parent
///         Canvas,  Camera     layer UI      2nd, depth 6
///         Camera1, Canvas1    layer UI2     3rd, depth 8
///         Camera2, Canvas2    layer UI3     1st, depth 4
///         Camera3, Canvas3    layer UI4     4th, depth 10
///     EventSystem
///
/// Getters that return a pointer return null when that one object was destroyed.
class GUIRoot
{
public:
    static void Describe(ClassRecord<GUIRoot>& c);

    static constexpr int CanvasCount = 4;

    /// Does nothing while the toolkit's root is there.
    static void PreCreate();

    static UIRoot& GetUIRoot();
    static GameObject& GetUIRootObj() { return GetUIRoot().Object(); }
    static GameObject* GetCameraObj();
    static Camera* GetCamera();
    static UICamera* GetUICamera();

    /// Does nothing while the main canvas is there.
    static void QGUIPreCreate();

    /// The main canvas.
    static Canvas& GetQGUIRoot();
    static GameObject& GetQGUIRootObj() { return GetQGUIRoot().Object(); }

    // `index`: 0 for the main canvas, else the number in the object's name.
    static GameObject* GetQGUIRootObj(int index);
    static GameObject* GetQGUICameraObj(int index = 0);
    static Camera* GetQGUICamera(int index = 0);

    /// For 3D models that are shown in the user interface.
    static GameObject* Get3DParentObj();

    /// The main canvas's camera. Builds nothing: null while there is no main canvas.
    static Camera* GetQGUICameraComponent() { return m_qguiRoot ? m_layers[0].camera.Get() : nullptr; }

private:
    struct Layer
    {
        Handle<GameObject> canvasObj;
        Handle<GameObject> cameraObj;
        Handle<Camera> camera;
    };

    static const Layer& BuiltLayer(int index);
    static void BuildLayer(GameObject& root, int index);

    inline static Handle<UIRoot> m_uiRoot;
    inline static Handle<GameObject> m_cameraObj;
    inline static Handle<Camera> m_camera;
    inline static Handle<UICamera> m_uiCamera;
    inline static Handle<Canvas> m_qguiRoot;
    inline static Handle<GameObject> m_ui3DParentObj;
    static std::array<Layer, CanvasCount> m_layers;
};

struct GUITools
{
    /// Where a point of the world, seen through `gameCamera`, lies in the canvas's rectangle; zero when nowhere.
    static Vector2 WorldToUIPoint(const Camera& gameCamera, const Canvas& canvas, const Vector3& worldPos);
};

}   // namespace ui
