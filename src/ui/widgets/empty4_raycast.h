#pragma once

#include "engine/canvas/graphics/graphic.h"

namespace ui {

using namespace engine;

/// Draws nothing, and takes pointers like any graphic.
class Empty4Raycast final : public Graphic
{
public:
    static void Describe(ClassRecord<Empty4Raycast>& c)
    {
        c.Parent<Graphic>();
        c.Method("EnableRayCast", &Empty4Raycast::EnableRayCast);
    }

    void EnableRayCast(bool enable) { raycastTarget = enable; }

private:
    void OnPopulateMesh(VertexList&) override {}
};

}   // namespace ui
