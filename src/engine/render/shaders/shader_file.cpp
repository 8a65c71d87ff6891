#include "engine/render/shaders/shader_file.h"

#include <algorithm>
#include <iomanip>
#include <sstream>

namespace engine {

namespace {

constexpr int deepestInclude = 8;
constexpr std::size_t mostKeywords = 32;

/// False when there is no room for it.
bool AddInstanced(ShaderSource& source, ShaderName name, std::size_t size)
{
    // A value that would cross into the next vector moves to its start. After a float at 0, three
    // numbers fit at 1 (1 + 3 = 4), but four would not (1 + 4 > 4) and go to 4, leaving 1 to 3
    // unused.
    std::size_t offset = source.instanced.empty() ? 0 : source.instanced.back().offset + source.instanced.back().size;
    if (offset % 4 + size > 4)
        offset += 4 - offset % 4;
    source.instanced.push_back({name, offset, size});
    return source.InstanceVectors() <= ShaderSource::MostInstanceVectors;
}

/// Reads what follows "#pragma". False when it is no declaration, or an incomplete one.
bool Declare(ShaderSource& source, std::istringstream& words)
{
    std::string kind, name;
    words >> kind;
    if (kind == "shader")
        return bool(std::getline(words >> std::ws, source.name));
    if (kind == "geometry")
        return source.hasGeometryStage = true;
    if (kind == "queue")
        return bool(words >> source.renderQueue);
    if (kind == "tag")
        return words >> name && words >> source.tags[name];
    if (kind == "keywords") {
        // Adds to the keywords of earlier lines and includes, so the limit holds for their sum.
        while (words >> name)
            source.keywords.push_back(name);
        return source.keywords.size() <= mostKeywords;
    }
    if ((kind == "value" || kind == "instanced") && words >> name) {
        float numbers[4] = {};
        // Missing numbers stay 0: "_Glow 1 2" gives (1, 2, 0, 0), and takes two places when
        // instanced.
        std::size_t count = 0;
        while (count < 4 && words >> numbers[count])
            ++count;
        source.defaults.SetVector(name, {numbers[0], numbers[1], numbers[2], numbers[3]});
        return count > 0 && (kind == "value" || AddInstanced(source, name, count));
    }
    if (kind == "texture" && words >> name) {
        // Null still makes an entry, so the name is known among the defaults.
        source.defaults.SetTexture(name, nullptr);
        source.defaults.SetTextureScale(name, {1, 1});
        return true;
    }
    if (std::uint16_t count = 0; kind == "passes" && words >> count) {
        source.passes.resize(source.passes.size() + count);
        return true;
    }
    if (kind == "pass") {
        ShaderValues& fixed = source.passes.emplace_back();
        // The value is set in the loop's step, after its number was read. A name without a number
        // ends in false.
        for (float number = 0; words >> name; fixed.SetFloat(name, number)) {
            if (!(words >> number))
                return false;
        }
        return true;
    }
    return false;
}

void AppendText(ShaderSource& source, std::string_view text, int depth)
{
    if (depth > deepestInclude)
        throw std::invalid_argument("shader " + source.name + ": files include each other in a circle");
    std::istringstream lines{std::string(text)};
    int number = 0;
    // The step ends every line, also one that held a declaration, so later lines keep their
    // numbers in the driver's messages.
    for (std::string line; std::getline(lines, line); source.text += '\n') {
        ++number;
        std::istringstream words(line.substr(0, line.find("//")));
        std::string first, path;
        words >> first;
        if (first == "#include" && words >> std::quoted(path)) {
            // The driver's messages then count the lines of each file.
            source.text += "#line 1\n";
            AppendText(source, ShaderFile::TextOf(path), depth + 1);
            source.text += "#line " + std::to_string(number + 1);
        } else if (first != "#pragma") {
            source.text += line;
        } else if (!Declare(source, words)) {
            throw std::invalid_argument("shader " + source.name + ": a declaration expected in line " +
                                        std::to_string(number) + ", found \"" + line + '"');
        }
    }
}

}   // namespace

std::string_view ShaderFile::TextOf(std::string_view path)
{
    auto file = std::ranges::find(All(), path, &ShaderFile::path);
    if (file == All().end())
        throw std::invalid_argument("there is no shader file " + std::string(path));
    return file->text;
}

ShaderSource ShaderSource::Parse(std::string_view text)
{
    ShaderSource source;
    source.defaults.SetFloat("_SrcBlend", 1);
    source.defaults.SetFloat("_DstBlend", 0);
    source.defaults.SetFloat("_ZWrite", 1);
    source.defaults.SetFloat("_ZTest", 4);
    source.defaults.SetFloat("_Cull", 2);
    AppendText(source, text, 0);
    source.discards = source.text.find("discard") != std::string::npos;
    // Checked last, since an include may have declared passes too.
    if (source.passes.empty())
        source.passes.emplace_back();
    return source;
}

}   // namespace engine
