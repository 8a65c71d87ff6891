#include "ui/widgets/small/camera_passes.h"

namespace ui {

void UIGaussianBlurLayer::Describe(ClassRecord<UIGaussianBlurLayer>& c)
{
    c.Field("rImg", &UIGaussianBlurLayer::rImg);
    DescribeShader(c, "m_shr", &UIGaussianBlurLayer::m_material);
    c.Field("DownSampleNum", &UIGaussianBlurLayer::DownSampleNum);
    c.Field("BlurSpreadSize", &UIGaussianBlurLayer::BlurSpreadSize);
    c.Field("BlurIterations", &UIGaussianBlurLayer::BlurIterations);
    c.Field("m_camera", &UIGaussianBlurLayer::m_camera);
}

bool UIGaussianBlurLayer::SetUp()
{
    if (!m_camera)
        m_camera = Camera::Main();
    if (!m_camera || !GetShader() || !rImg) {
        SetEnabled(false);
        return false;
    }
    if (!m_color) {
        m_color = rImg->GetColor();
        m_color->a = 1;
    }
    return true;
}

void UIGaussianBlurLayer::Capture(RenderTexture& source)
{
    // Enabled late in a frame, it is drawn before it starts.
    if (!SetUp())
        return;
    static const ShaderName spread = "_DownSampleValue";
    const int divisor = 1 << std::clamp(DownSampleNum, 0, 14);
    const float firstSpread = BlurSpreadSize / static_cast<float>(divisor);
    Material& material = *m_material.Get();

    // The snapshot is the image's alone: in the pool, others would draw into it while the image still shows it.
    const BorrowedTexture between(source, divisor, RenderFormat::SmallFloat);
    const auto snapshot = Make<RenderTexture>(between->Width(), between->Height(), 0, RenderFormat::SmallFloat);
    snapshot->wrap = between->wrap = TextureWrap::Clamp;
    material.SetFloat(spread, firstSpread);
    Blit(source, *snapshot, &material, 0);
    for (int i = 0; i < BlurIterations; ++i) {
        material.SetFloat(spread, firstSpread + static_cast<float>(i));
        Blit(*snapshot, between, &material, 1);
        Blit(*between, *snapshot, &material, 2);
    }
    rImg->SetTexture(snapshot);
    rImg->SetColor(*m_color);
    SetEnabled(false);
}

void UIGammaCorrection::Describe(ClassRecord<UIGammaCorrection>& c)
{
    DescribeShader(c, "gammaCorrectionShader", &UIGammaCorrection::m_material);
}

}   // namespace ui
