// The canvas texts of an entity, which scripts have no call for.

#include "ui/hud/plates/pate_text.h"

#include "engine/widgets/widgets_test.h"
#include "entities/ec_object_component.h"
#include "richtext/text/sprite_asset.h"
#include "ui/hud/plates/entity_texts.h"

namespace ui {
namespace {

// Sets up a world camera and a canvas for the texts. The settings are static and outlive a test,
// so SetUp fills them anew and TearDown lets go of the prefab.
class CanvasPateTextTest : public WidgetsTest
{
protected:
    void SetUp() override
    {
        WidgetsTest::SetUp();
        Registry& registry = Registry::Instance();
        if (!ClassOf<HUDText4>().IsDescribed()) {
            DescribeCanvas(registry);
            registry.Class<richtext::CustomFont>();
            registry.Class<HUDText4>().Class<QGUIPateTextComponent>().Class<entities::ECObjectComponent>();
        }
        Time::FollowFrames();
        QGUIPateTextComponent::hudTextPrefab = Resources::Load<Template>("hud/text");
        settings.gameCamera = &GameObject::Create("eye").Add<Camera>();
        // With 90 degrees, half the view is as high as the distance: a point 5 up at distance 10
        // is seen at 0.5, which is also its place on the canvas.
        settings.gameCamera->fieldOfView = 90;
        settings.uiCamera = camera;
        settings.hudRoot = &GameObject::Create("texts").Add<RectTransform>().Transform();
        settings.delatPos = {0, 1, 0};
    }
    void TearDown() override { QGUIPateTextComponent::hudTextPrefab = nullptr; }

    static entities::ECObjectComponent& AddEntity(const Vector3& position)
    {
        GameObject& object = GameObject::Create("unit");
        object.SetPosition(position);
        auto& entity = object.Add<entities::ECObjectComponent>();
        entity.SetEnabled(false);   // there are no scripts to tell
        return entity;
    }
    static void Say(entities::ECObjectComponent& entity)
    {
        // The life is 0.1 seconds, so one further Frame::Run(0.1) ends the text.
        EntityTexts::SetUHudTextString(entity, "7", "", 32, 0.1f, "", false, {}, false, {2, 0, 0});
        Step();
        Step();
    }
    static testing::AssertionResult IsAt(const Transform& transform, float x, float y)
    {
        if ((transform.Position() - Vector3{x, y, 0}).Length() < 1e-4f)
            return testing::AssertionSuccess();
        return testing::AssertionFailure() << ToText(transform.Position());
    }

    PateTextSettings& settings = QGUIPateTextComponent::settings;
};

TEST_F(CanvasPateTextTest, TheTextObjectStandsAtTheHurtPointAndTheTextWhereTheEntityWas)
{
    auto& entity = AddEntity({0, 0, 10});
    GameObject::Create("hurt_point", &GameObject::Create("model", &entity.Object())).SetPosition({0, 5, 10});
    Say(entity);
    // Both places below are those from before this move. The text is at 2 / 10 = 0.2 from its own
    // offset and 1 / 10 = 0.1 from delatPos.
    entity.Object().SetPosition({3, 0, 10});
    Step();
    Transform& texts = *settings.hudRoot->Find("HUDText3");
    EXPECT_TRUE(IsAt(texts, 0, 0.5f));
    EXPECT_TRUE(IsAt(*texts.Child(0), 0.2f, 0.1f));

    Frame::Run(0.1);
    EXPECT_EQ(texts.Parent(), settings.cacheRoot.Get());

    // Without a hurt point the entity's own place counts, raised by delatPos: 1 / -10 = -0.1. The
    // text object and its one label come back from the cache.
    Say(AddEntity({0, 0, -10}));   // behind the camera, and still shown
    EXPECT_TRUE(texts.Object().IsActive());
    EXPECT_TRUE(IsAt(texts, 0, -0.1f));
    EXPECT_EQ(texts.ChildCount(), 1);

    DestroyNow(&settings.gameCamera->Object());
    Frame::Run(0.1);
    Frame::Run(0.1);
    EXPECT_EQ(texts.Parent(), settings.cacheRoot.Get()) << "a text ages without the world's camera";
}

TEST_F(CanvasPateTextTest, TheFirstFontOfANameStays)
{
    const AssetRef<Font> first = Make<Font>();
    auto& holder = GameObject::Create("font").Add<richtext::CustomFont>();
    // The empty font must not take the name, and the third must not replace the second. As one
    // holder serves all three calls, its font has to be read during the call.
    for (const AssetRef<Font>& font : {AssetRef<Font>(), first, Make<Font>()}) {
        holder.font = font;
        HUDText4::CreateQGUIFontObj("title", &holder.Object());
    }
    auto& hud = settings.hudRoot->Object().Add<HUDText4>();
    hud.Add("7", "title", 32, 1, {}, false, "", false, {});
    EXPECT_EQ(hud.Entries()[0]->label->GetFont(), first.Get());
}

TEST_F(CanvasPateTextTest, AboveTheViewNothingIsShown)
{
    // Raised by delatPos the point is 11 up at distance 10, so at 1.1 it lies just beyond the
    // upper edge.
    Say(AddEntity({0, 10, 10}));
    EXPECT_FALSE(settings.hudRoot->Child(0)->Object().IsActive());
}

}   // namespace
}   // namespace ui
