/*
 * Compiles the named shaders that ShaderFile lists, pass by pass and keyword by keyword, then
 * checks by pixel that passes are drawn in order and by exception that bad source is refused. The
 * first test starts the graphics itself, because it runs no frame.
 */
#include "engine/render/render_test.h"
#include "engine/render/shaders/program.h"

namespace engine {
namespace {

TEST_F(RenderTest, EveryShaderCompilesInEachPassPlainAndWithEachKeyword)
{
    Graphics::Start();
    for (const ShaderFile& file : ShaderFile::All()) {
        if (file.name.empty())
            continue;
        const AssetRef<Shader> shader = Shader::Find(file.name);
        ASSERT_TRUE(shader) << file.path;
        EXPECT_EQ(std::ranges::count(ShaderFile::All(), file.name, &ShaderFile::name), 1) << file.path;
        std::vector<std::string> keywords = shader->Source().keywords;
        // Serves as a keyword that is not declared, so that enabling it leaves the plain variant
        // to be compiled.
        keywords.emplace_back("none of them");
        for (int pass = 0; pass < shader->PassCount(); ++pass) {
            for (const std::string& keyword : keywords) {
                const auto material = Make<Material>(shader);
                material->EnableKeyword(keyword);
                EXPECT_TRUE(Program::Of(*shader, *material, keyword == "FOG", pass))
                    << file.path << ", pass " << pass << ", " << keyword;
            }
        }
    }
}

TEST_F(RenderTest, PassesAreDrawnInOrderEachWithItsFixedValues)
{
    Shader::Add(R"(
        #pragma shader Two Passes
        #pragma value _Red 1   // the default
        #pragma pass
        #pragma pass _SrcBlend 1 _DstBlend 1
        #ifdef VERTEX
        void main() { Place(ToWorld(position)); }
        #else
        uniform float _Red;
        void main() { result = PASS == 0 ? vec4(_Red, 0, 0, 1) : vec4(0, 0, 1, 1); }
        #endif)");
    // The first pass takes the material's _DstBlend of 0 and writes red; the second adds blue with
    // its fixed value of 1. In the wrong order red would overwrite blue, and if the material's 0
    // held for the second pass too, only blue would remain.
    AddSquare({100, 50, 0}, 40, Color::White(), "Two Passes").SharedMaterial()->SetFloat("_DstBlend", 0);
    EXPECT_EQ(PixelAt(100, 50), (Color32{255, 0, 255, 255}));
}

TEST(ShaderSource, RefusesWhatItDoesNotUnderstand)
{
    for (const char* text : {"#pragma colour 1", "#pragma value _Level", "#pragma pass _Cull", "#pragma queue late",
                             "#include \"nowhere.glsl\""})
        EXPECT_THROW(ShaderSource::Parse(text), std::invalid_argument) << text;
}

}   // namespace
}   // namespace engine
