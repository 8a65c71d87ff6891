// What somebody changes of a renderer for a while, and what shows when that ends.

#include "engine/render/material_loan.h"
#include "render_test.h"

namespace engine {
namespace {

// Two loans act on the same square, so the tests can overlap them and end them in either order.
// Hit and Worn read what the renderer shows at the moment, lent or not.
class MaterialLoans : public RenderTest
{
protected:
    void SetUp() override
    {
        RenderTest::SetUp();
        square = &AddSquare({100, 50, 0}, 40, {1, 0, 0});
    }
    static AssetRef<Material> Named(const char* name)
    {
        auto material = Make<Material>(Shader::Find("Lit"));
        material->SetName(name);
        return material;
    }
    float Hit() const { return square->SharedMaterial()->GetFloat("_Hit"); }
    const std::string& Worn() const { return square->SharedMaterial()->Name(); }

    // Owned by the scene; SetUp points it to a new square for every test.
    MeshRenderer* square = nullptr;
    MaterialLoan frost, blow;
};

TEST_F(MaterialLoans, EndInAnyOrder)
{
    square->SetSharedMaterial(Named("skin"));
    square->OwnMaterial()->SetFloat("_Hit", 1);
    const Material* own = square->OwnMaterial();
    // The first round ends frost first, the second blow. Blow is worn last and covers frost, so
    // ending frost changes nothing visible, while ending blow uncovers "ice" with 2.
    for (MaterialLoan* first : {&frost, &blow}) {
        for (const auto& [loan, name, hit] : {std::tuple(&frost, "ice", 2.0f), std::tuple(&blow, "red", 3.0f)}) {
            loan->Wear(*square, 0, Named(name));
            loan->On(*square).SetFloat("_Hit", hit);
        }
        EXPECT_EQ(Worn(), "red");
        EXPECT_EQ(Hit(), 3);
        first->End();
        EXPECT_EQ(Worn(), first == &frost ? "red" : "ice");
        EXPECT_EQ(Hit(), first == &frost ? 3 : 2);
        // One of the two has already ended, and ending it again must change nothing.
        frost.End();
        blow.End();
        EXPECT_EQ(square->SharedMaterial(), own);
        EXPECT_EQ(Hit(), 1);
    }
}

TEST_F(MaterialLoans, WhatIsSetDirectlyShowsAndStays)
{
    Material& own = *square->OwnMaterial();
    // Lent values lie over the material's own: reading the material gives them back, but a copy of
    // it does not take them along.
    blow.On(*square).SetFloat("_Hit", 3);
    blow.On(*square).SetKeyword("GLOW", true);
    blow.On(*square).SetRenderQueue(3000);
    EXPECT_TRUE(own.IsKeywordEnabled("GLOW") && own.RenderQueue() == 3000);
    EXPECT_FALSE(Make<Material>(own)->IsKeywordEnabled("GLOW")) << "a copy has its own values only";
    // A direct change shows at once, over the lent 3, and becomes the value that remains. Lending
    // again covers it with 4 until the loan ends.
    own.SetFloat("_Hit", 5);
    own.EnableKeyword("GLOW");
    EXPECT_EQ(Hit(), 5);
    blow.On(*square).SetFloat("_Hit", 4);
    EXPECT_EQ(Hit(), 4);
    blow.End();
    EXPECT_EQ(Hit(), 5);
    // The queue was only lent and falls back to 2000. The keyword was also enabled directly and
    // therefore stays.
    EXPECT_TRUE(own.IsKeywordEnabled("GLOW") && own.RenderQueue() == 2000);

    frost.Wear(*square, 0, Named("ice"));
    square->SetSharedMaterials(square->SharedMaterials());   // nothing new
    square->SetSharedMaterial(square->SharedMaterial());
    // Slot 0 keeps the worn material and a second slot is added, so frost still has its place to
    // give back.
    square->SetSharedMaterials({square->SharedMaterial(), Named("belt")});
    frost.End();
    EXPECT_EQ(square->SharedMaterial(), &own);
    frost.Wear(*square, 0, Named("ice"));
    // A really new material ends frost's claim on the slot: End must not put the old one back over
    // it. "belt" in the second slot is untouched.
    square->SetSharedMaterial(Named("armour"));
    frost.End();
    EXPECT_EQ(Worn(), "armour");
    EXPECT_EQ(square->SharedMaterials().size(), 2);
}

TEST_F(MaterialLoans, DirectChangesOfAPartKeepNothingLent)
{
    Material& own = *square->OwnMaterial();
    own.SetMatrix("_Turn", Matrix());
    own.SetKeywords({"WET"});
    blow.On(*square).Set("_Turn", std::make_shared<const Matrix>(Matrix{{2}}));
    blow.On(*square).SetVector("_MainTex_ST", {2, 2, 0.5f, 0.5f});
    blow.On(*square).SetKeyword("GLOW", true);
    for (const char* keyword : {"WET", "RIM"})
        blow.On(*square).SetKeyword(keyword, false);

    own.SetMatrix("_Turn", Matrix{{5}});
    // Scale and offset share one vector. Changing the scale must not carry the lent offset of 0.5
    // into the own values, so the offset is 0 after the loan.
    own.SetTextureScale("_MainTex", {3, 3});
    // Compared with the own list, only RIM is new, so it alone overrides its loan. WET was listed
    // before and stays lent off; GLOW is in neither list and stays lent on.
    own.SetKeywords({"WET", "RIM"});
    EXPECT_TRUE(own.IsKeywordEnabled("RIM"));
    EXPECT_TRUE(own.IsKeywordEnabled("GLOW") && !own.IsKeywordEnabled("WET")) << "the list changes neither";
    blow.End();
    EXPECT_EQ(own.GetMatrix("_Turn"), Matrix{{5}});
    EXPECT_EQ(own.GetTextureScale("_MainTex"), (Vector2{3, 3}));
    EXPECT_EQ(own.GetTextureOffset("_MainTex"), (Vector2{0, 0}));
    EXPECT_TRUE(own.IsKeywordEnabled("WET") && own.IsKeywordEnabled("RIM") && !own.IsKeywordEnabled("GLOW"));
}

TEST_F(MaterialLoans, EndThoughAMaterialWasDestroyed)
{
    const AssetRef<Material> skin = square->SharedMaterial();
    frost.Wear(*square, 0, Shader::Find("Lit"));
    // This destroys the material that is lent, so ending the loan must still find the way back to
    // skin.
    square->SharedMaterial()->Destroy();
    frost.End();
    EXPECT_EQ(square->SharedMaterial(), skin);

    frost.Wear(*square, 0, Shader::Find("Lit"));
    square->OwnMaterial()->SetMainColor({0, 1, 0});
    // Here the material to go back to is gone, and the slot ends up empty in spite of the direct
    // change.
    skin->Destroy();
    frost.End();
    EXPECT_EQ(square->SharedMaterial(), nullptr);
}

TEST_F(MaterialLoans, WhatIsSetUnderAnotherShaderStays)
{
    const AssetRef<Material> shared = square->SharedMaterial();
    frost.Wear(*square, 0, Shader::Find("Lit"));
    // A value set through the loan is no direct change, so the shared material itself returns and
    // not a copy.
    frost.On(*square).SetFloat("_Ice", 1);
    frost.End();
    EXPECT_EQ(square->SharedMaterial(), shared) << "nobody has set anything";

    frost.Wear(*square, 0, Shader::Find("Lit"));
    blow.Wear(*square, 0, Named("red"));
    blow.End();
    // These direct changes are made while frost's shader is worn. They must outlive both loans and
    // end up in a material with the first shader, leaving the shared one red.
    square->OwnMaterial()->SetMainColor({0, 1, 0});
    square->OwnMaterial()->EnableKeyword("RIM");
    square->OwnMaterial()->SetRenderQueue(2100);
    blow.Wear(*square, 0, Named("red"));
    frost.End();
    blow.End();
    EXPECT_TRUE(square->SharedMaterial()->IsKeywordEnabled("RIM") && square->SharedMaterial()->RenderQueue() == 2100);
    EXPECT_EQ(square->SharedMaterial()->GetShader()->Name(), "Unlit");
    EXPECT_EQ(PixelAt(100, 50), green);
    EXPECT_EQ(shared->MainColor(), (Color{1, 0, 0}));
}

TEST_F(MaterialLoans, LentValuesStayWithTheSlot)
{
    const AssetRef<Material> skin = square->OwnMaterial(), ice = Named("ice");
    blow.On(*square).SetFloat("_Hit", 3);
    // The lent 3 follows the slot to the new material and back again, and is written into neither.
    frost.Wear(*square, 0, ice);
    EXPECT_EQ(Hit(), 3);
    EXPECT_EQ(skin->GetFloat("_Hit") + ice->GetFloat("_Hit"), 0) << "others may use them";
    frost.End();
    EXPECT_EQ(Hit(), 3);
    // The renderer goes away before the loan does, so End has to cope with a square that no longer
    // exists.
    DestroyNow(square);
    Frame::Run(0);
    EXPECT_EQ(skin->GetFloat("_Hit"), 0);
    blow.End();
}

}   // namespace
}   // namespace engine
