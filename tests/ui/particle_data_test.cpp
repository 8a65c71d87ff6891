/*
 * Checks that setting a render queue reaches an effect's renderer through a material of its own,
 * leaves the shared material alone, and does nothing once the data is destroyed or when the layer
 * may not be changed.
 */
#include "ui/controls/models/ui_model.h"
#include "ui/widgets_test.h"

namespace ui {

using ParticleData = WidgetsTest;

TEST_F(ParticleData, GivesItsQueueToTheObjectsOwnMaterialsWhileItMay)
{
    for (const bool isLayerChanglable : {true, false}) {
        GameObject& effect = GameObject::Create("effect");
        auto& renderer = GameObject::Create("spark", &effect).Add<MeshRenderer>();
        const auto shared = Make<Material>(Shader::Find("Unlit"));
        renderer.SetSharedMaterial(shared);

        UIParticleData data(&effect, isLayerChanglable);
        data.RebuildMaterials();
        EXPECT_EQ(data.SetRenderQueue(3005), 1);
        data.Destroy();
        data.SetRenderQueue(3009);
        EXPECT_EQ(renderer.SharedMaterial()->RenderQueue(), isLayerChanglable ? 3005 : 2000);
        EXPECT_EQ(shared->RenderQueue(), 2000);
    }
}

}   // namespace ui
