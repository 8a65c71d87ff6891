#pragma once

#include "engine/render/overlays/sheet.h"

namespace engine {

struct DrawTarget;

/// The drawing of sheets into one picture. Private to this module.
class SheetPass
{
public:
    struct Entry
    {
        Sheet* sheet;
        Sheet::Place place;
    };

    /// The sheets of a camera in the order of drawing; valid until the next call.
    static std::span<const Entry> Collect(const Camera* camera);
    /// Into the present target, of which `area` is the camera's part.
    static void Draw(Sheet& sheet, const Matrix& viewProjection, const Rect& area);
    static void DrawOverCameras(const DrawTarget& screen);
};

}   // namespace engine
