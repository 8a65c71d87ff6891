#pragma once

#include "effects/image/game_image_effect.h"

namespace effects {

/// Shifts hue, saturation and value of the picture, or shows it grey for the dead.
class ImageEffectsHueSaturationValue final : public GameImageEffect
{
public:
    static void Describe(ClassRecord<ImageEffectsHueSaturationValue>& c);

    ImageEffectsHueSaturationValue() : GameImageEffect("Hidden/Tintwise/Hue Saturation Value") {}

    // Hues in degrees, the others in percent, from -100 up.
    float MasterHue = 0, MasterSaturation = 0, MasterValue = 0;
    float RedsHue = 0, RedsSaturation = 0, RedsValue = 0;
    float YellowsHue = 0, YellowsSaturation = 0, YellowsValue = 0;
    float GreensHue = 0, GreensSaturation = 0, GreensValue = 0;
    float CyansHue = 0, CyansSaturation = 0, CyansValue = 0;
    float BluesHue = 0, BluesSaturation = 0, BluesValue = 0;
    float MagentasHue = 0, MagentasSaturation = 0, MagentasValue = 0;
    bool AdvancedMode = false;   // the six ranges count too, and `Death` doesn't
    bool Death = false;

private:
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
};

}   // namespace effects
