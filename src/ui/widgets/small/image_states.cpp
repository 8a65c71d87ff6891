/*
 * Changes what an image shows: one component swaps its material for a grey one and back, the other
 * picks one of two sprites. Giving the material back relies on `Normal`, which the start fills in.
 * The choice of a sprite is stored even while the object is inactive, and is made up for when it
 * starts or is enabled.
 */
#include "ui/widgets/small/image_states.h"

namespace ui {

void GrayImage::Describe(ClassRecord<GrayImage>& c)
{
    c.Field("DefaultGrayMaterial", &GrayImage::DefaultGrayMaterial);
    c.Field("ETC1GrayMaterial", &GrayImage::ETC1GrayMaterial);
    c.Field("Normal", &GrayImage::Normal);
    c.Method("SetParameter", &GrayImage::SetParameter);
    c.Method("ReSetParameter", &GrayImage::ReSetParameter);
    c.Method("ResetMaterial", &GrayImage::ResetMaterial);
}

Material* GrayImage::MakeGrey()
{
    auto* image = Object().Get<Image>();
    if (!image || !image->ActiveSprite())
        return nullptr;
    const bool hasAlphaTexture = bool(image->ActiveSprite()->alphaTexture);
    // A reference, so that a material made below stays in its field and the next call uses it
    // again.
    AssetRef<Material>& grey = hasAlphaTexture ? ETC1GrayMaterial : DefaultGrayMaterial;
    if (!grey)
        grey = Make<Material>(Shader::Find(hasAlphaTexture ? "UI/Grey Alpha Texture" : "UI/Grey"));
    image->SetMaterial(grey);
    return grey.Get();
}

void GrayImage::ResetMaterial()
{
    // Has to be read before MakeGrey replaces it.
    if (const auto* image = Object().Get<Image>())
        Normal = image->GetMaterial();
    MakeGrey();
}

void GrayImage::SetParameter(float saturation, float red, float green, float blue, float alpha)
{
    if (Material* grey = MakeGrey()) {
        grey->SetColor("_Color1", {red, green, blue, alpha});
        grey->SetFloat("_SaturationScale", saturation);
    }
}

void GrayImage::ReSetParameter()
{
    if (auto* image = Object().Get<Image>())
        image->SetMaterial(Normal);
}

void SelectImage::Describe(ClassRecord<SelectImage>& c)
{
    c.Field("Normal", &SelectImage::Normal);
    c.Field("Select", &SelectImage::Select);
    c.Field("SetNative", &SelectImage::SetNative);
    c.Method("SetImage", &SelectImage::SetImage);
}

void SelectImage::SetImage(bool select)
{
    m_isSelected = select;
    auto* image = Object().Get<Image>();
    if (!image || !Object().IsActive())
        return;
    const AssetRef<Sprite>& sprite = select ? Select : Normal;
    image->SetSprite(sprite);
    // Replaces any tint that the image had.
    image->SetColor(sprite ? Color::White() : Color{1, 1, 1, 0});
    if (SetNative)
        image->SetNativeSize();
}

void SelectImage::CatchUp()
{
    const auto* image = Object().Get<Image>();
    // With nothing selected, any sprite other than `Select` counts as right, so an authored one
    // stays until SetImage is called.
    if (image && m_isSelected != (image->GetSprite() == Select.Get()))
        SetImage(m_isSelected);
}

}   // namespace ui
