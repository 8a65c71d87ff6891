/*
 * Turns the effect's settings into shader vectors and draws the picture with them. One table ties
 * a vector's name to the three fields that fill it, and both the field records and the drawing
 * loop walk through it.
 */
#include "effects/image/color/hue_saturation_value.h"

namespace effects {

namespace {

using Hsv = ImageEffectsHueSaturationValue;

struct HueRange
{
    const char* uniform;   // without its "_", how the fields' names begin
    float Hsv::*hue;
    float Hsv::*saturation;
    float Hsv::*value;
};

// The master row has to stay first: Apply takes one row in the simple mode and seven in the
// advanced one, so a further row needs that 7 raised too.
constexpr HueRange hueRanges[] = {
    {"_Master", &Hsv::MasterHue, &Hsv::MasterSaturation, &Hsv::MasterValue},
    {"_Reds", &Hsv::RedsHue, &Hsv::RedsSaturation, &Hsv::RedsValue},
    {"_Yellows", &Hsv::YellowsHue, &Hsv::YellowsSaturation, &Hsv::YellowsValue},
    {"_Greens", &Hsv::GreensHue, &Hsv::GreensSaturation, &Hsv::GreensValue},
    {"_Cyans", &Hsv::CyansHue, &Hsv::CyansSaturation, &Hsv::CyansValue},
    {"_Blues", &Hsv::BluesHue, &Hsv::BluesSaturation, &Hsv::BluesValue},
    {"_Magentas", &Hsv::MagentasHue, &Hsv::MagentasSaturation, &Hsv::MagentasValue},
};

}   // namespace

void ImageEffectsHueSaturationValue::Describe(ClassRecord<ImageEffectsHueSaturationValue>& c)
{
    DescribeGameEffect(c, "Shader");
    for (const HueRange& range : hueRanges) {
        // Steps over the underscore, so "_Reds" gives the field "RedsHue".
        const std::string name = range.uniform + 1;
        c.Field(name + "Hue", range.hue);
        c.Field(name + "Saturation", range.saturation);
        c.Field(name + "Value", range.value);
    }
    c.Field("AdvancedMode", &Hsv::AdvancedMode);
    c.Field("Death", &Hsv::Death);
}

void ImageEffectsHueSaturationValue::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    // Degrees become turns and percent become shares: a hue of 90 is sent as 0.25, a saturation of
    // -50 as -0.5.
    for (const auto& [uniform, hue, saturation, value] : std::span(hueRanges).first(AdvancedMode ? 7 : 1))
        material.SetVector(uniform, {this->*hue / 360, this->*saturation * 0.01f, this->*value * 0.01f, 0});
    Blit(source, destination, &material, AdvancedMode ? 1 : Death ? 2 : 0);
}

}   // namespace effects
