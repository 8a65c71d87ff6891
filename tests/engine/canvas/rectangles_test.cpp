/*
 * Checks the arithmetic of rectangles, canvas scaling, pixel rounding and layout with exact
 * numbers. Sizes and positions are read straight after a setter, with no frame in between, so a
 * value that waited for the next Step would fail. Layout and meshes are different: their marks
 * gather until Step, and Column counts how often it is asked.
 */
#include "canvas_test.h"

namespace engine {
namespace {

using Rectangles = CanvasTest;

Vector2 Flat(const Vector3& v)
{
    return {v.x, v.y};
}

TEST_F(Rectangles, FollowAnchorsParentsAndTheirTransformInsideTheCall)
{
    auto& parent = Add<RectTransform>({0, 0, 200, 100});
    auto& child = Add<RectTransform>({}, &parent);
    child.SetAnchorMax({1, 0.5f});
    // The anchors span 0 to 1 of 200 across and 0 to 0.5 of 100 up, so the size is 200 - 10 - 30 =
    // 160 by 50 - 5 = 45. Counted from the parent's middle, the child runs from -90 to 70 and from
    // -45 to 0, which puts its own middle at (-10, -22.5).
    child.SetOffsets({10, 5}, {-30, 0});
    EXPECT_EQ(child.Size(), (Vector2{160, 45}));
    EXPECT_EQ(Flat(child.Transform().LocalPosition()), (Vector2{-10, -22.5f}));

    parent.SetSizeDelta({400, 100});
    // With the parent's pivot in its corner the child runs from 10 to 370, so its middle is at
    // 190.
    parent.SetPivot({0, 0});
    EXPECT_EQ(child.Size(), (Vector2{360, 45}));
    EXPECT_EQ(Flat(child.Transform().LocalPosition()), (Vector2{190, 27.5f}));

    child.Transform().SetLocalPosition({195, 27.5f, 3});
    EXPECT_EQ(child.OffsetMin(), (Vector2{15, 5}));
    child.SetSizeWithCurrentAnchors(Axis::Horizontal, 100);
    EXPECT_EQ(child.SizeDelta().x, -300);
    // A vector with one number that isn't finite is refused as a whole: y stays 2.5 although 0 was
    // given.
    child.SetAnchoredPosition({NAN, 0});
    child.SetSizeDelta({INFINITY, 0});
    EXPECT_TRUE(child.AnchoredPosition3D() == (Vector3{-5, 2.5f, 3}) && child.Size().x == 100);

    GameObject& copy = Instantiate(parent.Object(), &canvas->Object());
    EXPECT_TRUE(copy.Transform().Child(0)->Object().Get<RectTransform>()->WorldCorners() == child.WorldCorners());

    const Vector3 inWorld = child.Transform().Position();
    child.Transform().SetParent(&canvas->Transform(), true);
    EXPECT_LT(Distance(child.Transform().Position(), inWorld), 1e-4f);
    EXPECT_EQ(child.Size().x, 20);
    const Vector2 anchored = child.AnchoredPosition();
    child.Transform().SetParent(&parent.Transform(), false);
    EXPECT_EQ(child.AnchoredPosition(), anchored);
}

TEST_F(Rectangles, ACanvasFitsEveryScreenAndCameraAtOnce)
{
    auto& corner = Add<RectTransform>({});
    corner.SetAnchorMin({1, 1});
    corner.SetAnchorMax({1, 1});
    AddTo<CanvasScaler>(*canvas);
    EXPECT_EQ(canvas->GetRectTransform().Size(), (Vector2{1920, 1080}));
    auto& perspective = GameObject::Create("other").Add<Camera>();
    perspective.Transform().SetPositionAndRotation({5, 6, 7}, Quaternion::Euler(20, 30, 0));
    Camera* const cameras[] = {canvas->GetCamera(), &perspective, nullptr};
    // The smaller ratio to 1920 by 1080 sets the scale: 1024 / 1920 = 0.533 is less than 768 /
    // 1080 = 0.711, so the second canvas is 1920 wide and 768 / 0.533 = 1440 high.
    for (auto [width, height, size] : {std::tuple(2340, 1080, Vector2{2340, 1080}), {1024, 768, {1920, 1440}}}) {
        Screen::Resize(width, height);
        for (Camera* camera : cameras) {
            canvas->SetCamera(camera);
            EXPECT_LT(Distance(canvas->GetRectTransform().Size(), size), 0.01f);
            const Vector2 screen{static_cast<float>(width), static_cast<float>(height)};
            const Vector3 world = corner.Transform().Position();
            EXPECT_LT(Distance(Flat(camera ? camera->WorldToScreen(world) : world), screen), 0.05f);
            Vector2 local;
            ASSERT_TRUE(canvas->GetRectTransform().ScreenToLocal(screen * 0.75f, camera, local));
            // Local points count from the middle, so 0.75 of the screen is 0.75 - 0.5 = 0.25 of
            // the size.
            EXPECT_LT(Distance(local, size / 4), 0.5f);
        }
    }
    corner.Transform().SetLocalEulerAngles({0, 90, 0});
    Vector2 local{1, 1};
    // Seen edge-on, the rectangle has no point to give; the result is then set to zero and doesn't
    // keep its old value.
    EXPECT_FALSE(corner.ScreenToLocal({5, 5}, nullptr, local));
    EXPECT_EQ(local, Vector2());
}

TEST_F(Rectangles, OnlyAPixelPerfectCanvasAdjustsThem)
{
    auto& image = AddImage({10.3f, 10, 20.4f, 20});
    EXPECT_TRUE(Box2::Of(image.PixelAdjustedRect()) == Box2::Of(image.GetRectTransform().LocalRect()));
    canvas->SetPixelPerfect(true);
    // The 20.4 reach 10.2 to each side of the pivot; the adjusted 21 reach 10.5.
    EXPECT_NEAR(image.PixelAdjustedRect().x, -10.5f, 1e-3f);
    EXPECT_NEAR(image.PixelAdjustedRect().width, 21, 1e-3f);
}

/// Gives its children its own width and the heights that they prefer, and takes the sum of those.
struct Column final : CanvasBehaviour, LayoutController
{
    bool ControlsChildren() const override { return true; }
    void SetLayout(Axis axis) override
    {
        float height = 0;
        for (engine::Transform* child : Transform().Children()) {
            // The preferred height of a text depends on its width, so the horizontal pass has to
            // come first.
            const float size = axis == Axis::Horizontal ? GetRectTransform().Size().x
                                                        : Layout::SizesOf(child->Object(), axis).preferred;
            child->Object().Get<RectTransform>()->SetSizeWithCurrentAnchors(axis, size);
            height += size;
        }
        if (axis == Axis::Vertical)
            GetRectTransform().SetSizeWithCurrentAnchors(axis, height);
        ++calls;
    }
    int calls = 0;
};

TEST_F(Rectangles, MarksAreServedOnceWidthsBeforeHeightsBeforeMeshes)
{
    auto& column = Add<Column>({0, 0, 50, 0});
    auto& text = Add<Text>({0, 0, 1000, 0}, &column);
    text.SetText("one");
    text.SetText("first second third");
    AddImage({}, white, &column).SetSprite(Make<Sprite>(Make<Texture2D>(4, 7)));
    const auto built = Graphic::MeshesBuilt();
    Step();
    Step();
    // One call for each axis in the first Step, and none in the second.
    EXPECT_EQ(column.calls, 2);
    EXPECT_EQ(Graphic::MeshesBuilt(), built + 2);
    EXPECT_EQ(text.Generator().Lines().size(), 3u);
    EXPECT_EQ(column.GetRectTransform().Size().y, 3 * Font::Default().LineHeight(14) + 7);
    text.SetEnabled(false);
    Step();
    EXPECT_EQ(column.GetRectTransform().Size().y, 7);
}

}   // namespace
}   // namespace engine
