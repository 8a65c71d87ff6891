/*
 * Extends the canvas fixture so that tests can add images, 2D colliders and frame animations to
 * objects: their classes are described in the registry before a suite's first test.
 */
#pragma once

#include "engine/canvas/canvas_test.h"
#include "engine/physics/colliders_2d.h"
#include "ui/widgets/animation/frame_animations.h"
#include "ui/widgets/images/advance_image.h"
#include "ui/widgets/images/radar_chart.h"

namespace ui {

/// The canvas, with the client's own images and frame animations.
class WidgetsTest : public CanvasTest
{
protected:
    static void SetUpTestSuite()
    {
        CanvasTest::SetUpTestSuite();
        // Several suites share this fixture and one registry. RadarChart stands for the whole
        // list, which is described together.
        if (ClassOf<RadarChart>().IsDescribed())
            return;
        Registry& registry = Registry::Instance();
        registry.Class<AlphaTestedImage>().Class<AdvanceImage>().Class<MeshImage>().Class<RadarChart>();
        registry.Class<PolygonImage>().Class<Collider2D>().Class<PolygonCollider2D>();
        registry.Class<QGUISpriteAnimation>().Class<FrameAnimation>().Class<UIGameObjectAnimation>();
    }
};

}   // namespace ui
