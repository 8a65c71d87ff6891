/*
 * Finds shaders by name, compiles them into programs on demand and feeds those programs from
 * materials. Shader::Find parses a text once and keeps the result for the whole run. Program::Of
 * picks or compiles the variant for a pass, a set of keywords and skinning, and Program::Use then
 * makes it current, sends the values and binds the textures. The Replace methods come after Use,
 * as they change what it has just set. SetView and SetLightmap fill places that all programs
 * share, so they needn't be repeated for each program.
 */
#include "engine/render/shaders/shader.h"

#include "engine/render/meshes/mesh_buffers.h"
#include "engine/render/overlays/sheet.h"
#include "engine/render/scene_settings.h"
#include "engine/render/shaders/program.h"
#include "engine/render/skinning/skin_buffer.h"
#include "engine/render/textures/render_texture.h"

#include <algorithm>

namespace engine {

namespace {

// Texture units of what the scene gives; those of materials count from 0.
constexpr int reflectionUnit = 13;
constexpr int lightmapUnit = 14;

// Never destroyed, so shaders aren't deleted while the process shuts down. The transparent
// std::less<> allows a lookup by string_view without building a string.
std::map<std::string, AssetRef<Shader>, std::less<>>& KnownShaders()
{
    static auto& shaders = *new std::map<std::string, AssetRef<Shader>, std::less<>>;
    return shaders;
}

const ShaderFile* FileOfShader(std::string_view name)
{
    auto file = std::ranges::find(ShaderFile::All(), name, &ShaderFile::name);
    return name.empty() || file == ShaderFile::All().end() ? nullptr : &*file;
}

/// For the name of an embedded shader with "_camp" appended. There is none of shaders for Blit, which have no place in
/// the world, nor of those whose geometry stage makes the vertices.
std::optional<ShaderSource> AreaClippedVariant(std::string_view name)
{
    // "Lit_camp", for example, is looked up as the file of "Lit".
    constexpr std::string_view suffix = "_camp";
    const ShaderFile* file =
        name.ends_with(suffix) ? FileOfShader(name.substr(0, name.size() - suffix.size())) : nullptr;
    if (!file)
        return {};
    // The include goes in front of the file's text, so that what it declares is known to all that
    // follows.
    ShaderSource source =
        ShaderSource::Parse("#include \"engine/render/shaders/area_clip.glsl\"\n" + std::string(file->text));
    if (source.hasGeometryStage || source.text.find("PlaceImage") != std::string::npos)
        return {};
    // The parsed text carries the name of the plain shader; the variant needs the name under which
    // it was asked for.
    source.name = name;
    return source;
}

/// What the driver has to say against a shader or program; "" when it takes it.
std::string Objection(GLuint object, GLenum status, decltype(&glGetShaderiv) getValue,
                      decltype(&glGetShaderInfoLog) getText)
{
    // The two function pointers let the same code ask about a shader's compilation and a program's
    // linking.
    GLint isFine = 0;
    getValue(object, status, &isFine);
    // Stays "unknown" if the driver writes no log; a log that is longer than the array is cut.
    char text[2048] = "unknown";
    if (!isFine)
        getText(object, sizeof(text), nullptr, text);
    return isFine ? "" : text;
}

/// Gives the vertex text its instanced values by name.
std::string InstancedNames(const ShaderSource& source)
{
    std::string text;
    for (const auto& [name, offset, size] : source.instanced) {
        // The offset counts floats: at offset 5 with size 2 the name stands for
        // `instanceValues1.yz`. A value has to lie within one vector, as the letters end at w.
        // SendInstanced places its numbers by the same offsets.
        text += "#define " + name.Text() + " instanceValues" + std::to_string(offset / 4) + '.';
        text.append("xyzw", offset % 4, size) += '\n';
    }
    return text;
}

GLuint Compile(GLenum stage, const ShaderSource& source, const std::string& defines)
{
    const std::string name = stage == GL_VERTEX_SHADER     ? "VERTEX"
                             : stage == GL_GEOMETRY_SHADER ? "GEOMETRY"
                                                           : "FRAGMENT";
    const std::string text =
        (source.hasGeometryStage ? "#version 320 es\n" : "#version 300 es\n") + defines + "#define " + name + '\n' +
        std::string(ShaderFile::TextOf("engine/render/shaders/common.glsl")) + "#line 1\n" + source.text;
    const char* start = text.c_str();
    GLuint shader = glCreateShader(stage);
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    std::string objection = Objection(shader, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog);
    if (!objection.empty())
        Graphics::Report("shader " + source.name + ", " + name + " text: " + objection);
    // Returned even when it didn't compile; linking then fails, and the Program marks itself as
    // failed.
    return shader;
}

/// For textures that a material doesn't give.
GLuint WhiteTexture()
{
    static GLuint texture = 0;
    if (texture == 0) {
        // White leaves a colour unchanged when it is multiplied by the texture.
        const std::uint32_t white = 0xffffffff;
        glGenTextures(1, &texture);
        Graphics::EditTexture(texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
        // The default filter wants mipmaps; with this single level the texture would be incomplete
        // without the change.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    }
    return texture;
}

/// For cube maps that nobody gives.
GLuint SkyColorCube()
{
    static GLuint texture = 0;
    static Color32 uploaded;
    const Color32 color = ToColor32(SceneSettings::Current().skyColor);
    // Both are compared as 8-bit colours, so a change too small to show there uploads nothing. The
    // test for 0 is needed as the first sky colour may equal the initial `uploaded`.
    if (texture != 0 && color == uploaded)
        return texture;
    if (texture == 0)
        glGenTextures(1, &texture);
    Graphics::EditTexture(texture, GL_TEXTURE_CUBE_MAP);
    for (GLenum face = 0; face < Cubemap::FaceCount; ++face)
        glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &color);
    glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    uploaded = color;
    return texture;
}

// The draw decides on FOG and LIGHTMAP, and the value of `_Reflection` on REFLECTION, so enabling
// these three as keywords has no effect. All others are on if either the material or the globals
// enable them.
bool IsKeywordOn(std::string_view keyword, const Material& material, bool fog, bool lightmapped)
{
    static const ShaderName reflection = "_Reflection";
    if (keyword == "FOG")
        return fog;
    if (keyword == "LIGHTMAP")
        return lightmapped;
    if (keyword == "REFLECTION")
        return material.GetFloat(reflection) > 0;
    return material.IsKeywordEnabled(keyword) || Shader::Globals().IsKeywordEnabled(keyword);
}

}   // namespace

void Shader::Describe(ClassRecord<Shader>&) {}

Shader::Shader(ShaderSource source) : m_source(std::move(source))
{
    SetName(m_source.name);
}

Shader::~Shader() = default;

AssetRef<Shader> Shader::Find(std::string_view name)
{
    // Known shaders come first, then the embedded files, then the "_camp" variants. A miss isn't
    // remembered, so a shader added later under that name can still be found.
    auto found = KnownShaders().find(name);
    if (found != KnownShaders().end())
        return found->second;
    const ShaderFile* file = FileOfShader(name);
    std::optional<ShaderSource> source = file ? ShaderSource::Parse(file->text) : AreaClippedVariant(name);
    if (!source)
        return nullptr;
    return KnownShaders()[std::string(name)] = Make<Shader>(std::move(*source));
}

void Shader::Add(std::string_view text)
{
    AssetRef<Shader> shader = Make<Shader>(ShaderSource::Parse(text));
    // Find also looks at the embedded files and their variants, so a name that one of them has is
    // refused too.
    if (Find(shader->Name()))
        throw std::logic_error("shader " + shader->Name() + " is added twice");
    KnownShaders().emplace(shader->Name(), shader);
}

bool Shader::HasGeometryStage()
{
    // The version can only be asked for once there is a GL context.
    Graphics::Start();
    GLint major = 0, minor = 0;
    glGetIntegerv(GL_MAJOR_VERSION, &major);
    glGetIntegerv(GL_MINOR_VERSION, &minor);
    // Pairs compare the major number first: 3.1 is too low, 3.2 is enough, and so is 4.0.
    return std::pair(major, minor) >= std::pair(3, 2);
}

ShaderValues& Shader::Globals()
{
    static ShaderValues& globals = *new ShaderValues;
    return globals;
}

std::string Shader::Tag(std::string_view name) const
{
    auto tag = m_source.tags.find(name);
    return tag == m_source.tags.end() ? std::string() : tag->second;
}

// The tag may hold a list: with "A,B" the loop compares "A", and the last line compares the
// remaining "B". Spaces count as part of an entry. "*" serves every value but the empty one, and a
// missing tag matches only an empty value.
bool Shader::Replaces(std::string_view tag, std::string_view value) const
{
    const auto own = m_source.tags.find(tag);
    std::string_view served = own == m_source.tags.end() ? std::string_view() : own->second;
    if (served == "*")
        return !value.empty();
    for (std::size_t comma; (comma = served.find(',')) != served.npos; served.remove_prefix(comma + 1)) {
        if (served.substr(0, comma) == value)
            return true;
    }
    return served == value;
}

Program* Program::Of(Shader& shader, const Material& material, bool fog, int pass, bool skinned, bool lightmapped)
{
    if (pass < 0 || pass >= shader.PassCount())
        return nullptr;
    const std::vector<std::string>& known = shader.m_source.keywords;
    std::uint32_t keywords = 0;
    // Bit i stands for the shader's i-th keyword: of {"FOG", "LIGHTMAP"} with only the second on,
    // the mask is 2. The constructor reads the bits in the same order. There is room for 32
    // keywords.
    for (std::size_t i = 0; i < known.size(); ++i)
        keywords |= std::uint32_t(IsKeywordOn(known[i], material, fog, lightmapped)) << i;
    auto& programs = shader.m_programs;
    auto found = std::ranges::find_if(
        programs, [&](auto& p) { return p->m_keywords == keywords && p->m_pass == pass && p->m_skinned == skinned; });
    if (found == programs.end())
        found = programs.insert(found, std::make_unique<Program>(shader.m_source, keywords, pass, skinned));
    // A failed program stays in the list, so it is neither compiled nor reported again at each
    // draw.
    return (*found)->m_failed ? nullptr : found->get();
}

Program::Program(const ShaderSource& source, std::uint32_t keywords, int pass, bool skinned)
    : m_source(source), m_keywords(keywords), m_pass(pass), m_skinned(skinned)
{
    std::string defines = "#define PASS " + std::to_string(pass) + (skinned ? "\n#define SKINNED\n" : "\n");
    for (std::size_t i = 0; i < source.keywords.size(); ++i) {
        if (keywords >> i & 1)
            defines += "#define " + source.keywords[i] + "\n";
    }
    // Only the vertex stage gets the instanced names, since they stand for vertex attributes.
    GLuint vertex = Compile(GL_VERTEX_SHADER, source, defines + InstancedNames(source));
    GLuint fragment = Compile(GL_FRAGMENT_SHADER, source, defines);
    m_program = glCreateProgram();
    glAttachShader(m_program, vertex);
    glAttachShader(m_program, fragment);
    if (source.hasGeometryStage) {
        GLuint geometry = Compile(GL_GEOMETRY_SHADER, source, defines);
        glAttachShader(m_program, geometry);
        glDeleteShader(geometry);
    }
    glLinkProgram(m_program);
    // While attached, a shader is only marked for deletion; it goes away with the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    std::string objection = Objection(m_program, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog);
    if (!objection.empty()) {
        Graphics::Report("shader " + source.name + " is not drawn: " + objection);
        m_failed = true;
        // Without a linked program there are no uniforms to ask for; Of hands out null from now
        // on.
        return;
    }

    // GLSL ES 3.00 can't fix a block's binding in its text, so it is set here. A block that this
    // variant doesn't use has no index and is passed over.
    const std::pair<const char*, GLuint> blocks[] = {
        {"View", 0}, {"Skin", SkinBuffer::binding}, {"Shifts", Sheet::shiftsBinding}};
    for (const auto& [name, binding] : blocks) {
        if (const GLuint block = glGetUniformBlockIndex(m_program, name); block != GL_INVALID_INDEX)
            glUniformBlockBinding(m_program, block, binding);
    }
    GLint count = 0;
    glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &count);
    int unit = 0;
    // glUniform calls write to the current program, so it must be current before the sampler units
    // are set.
    Graphics::UseProgram(m_program);
    for (GLint i = 0; i < count; ++i) {
        char name[256] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(m_program, static_cast<GLuint>(i), sizeof(name), nullptr, &size, &type, name);
        GLint location = glGetUniformLocation(m_program, name);
        if (location < 0)
            continue;   // it lies in a block
        // The scene's textures have fixed units and aren't listed in m_uniforms, so Use doesn't
        // look for them in the material.
        if (name == std::string_view("sceneLightmap")) {
            glUniform1i(location, lightmapUnit);
        } else if (name == std::string_view("sceneReflection")) {
            glUniform1i(location, reflectionUnit);
            m_reflects = true;
        } else {
            bool isTexture = type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE;
            // Units are given out in the order in which the driver lists the samplers. The
            // material's textures have to stay below reflectionUnit, which leaves them 0 to 12.
            m_uniforms.push_back({ShaderName(name), location, type, isTexture ? unit : -1});
            if (isTexture)
                glUniform1i(location, unit++);
        }
    }
}

Program::~Program()
{
    Graphics::DeleteProgram(m_program);
}

// Writes to the current program, so Use must have made it current. Missing content, or content of
// another kind, sends the identity for a matrix and a default Vector4 for the rest. Smaller types
// take the first components: a vec2 gets x and y.
void Program::Send(const Uniform& uniform, const ShaderValues::Content* content) const
{
    const auto* matrix = content ? std::get_if<std::shared_ptr<const Matrix>>(content) : nullptr;
    if (uniform.type == GL_FLOAT_MAT4) {
        static const Matrix identity;
        glUniformMatrix4fv(uniform.location, 1, GL_FALSE, matrix ? (*matrix)->m : identity.m);
        return;
    }
    const auto* vector = content ? std::get_if<Vector4>(content) : nullptr;
    Vector4 value = vector ? *vector : Vector4();
    switch (uniform.type) {
    case GL_FLOAT:
        glUniform1f(uniform.location, value.x);
        break;
    case GL_FLOAT_VEC2:
        glUniform2f(uniform.location, value.x, value.y);
        break;
    case GL_FLOAT_VEC3:
        glUniform3f(uniform.location, value.x, value.y, value.z);
        break;
    case GL_FLOAT_VEC4:
        glUniform4f(uniform.location, value.x, value.y, value.z, value.w);
        break;
    case GL_INT:
    case GL_BOOL:
        glUniform1i(uniform.location, Narrow<GLint>(value.x));
        break;
    default:
        break;
    }
}

const ShaderValues::Content* Program::Find(const Material& material, ShaderName name) const
{
    // Of has checked the pass against the shader's count before the program was made, so the index
    // is in range. The result is null if nobody has the name.
    if (const ShaderValues::Content* fixed = m_source.passes[static_cast<std::size_t>(m_pass)].Find(name))
        return fixed;
    if (const ShaderValues::Content* own = material.Find(name))
        return own;
    const ShaderValues::Content* fallback = m_source.defaults.Find(name);
    return fallback ? fallback : Shader::Globals().Find(name);
}

SurfaceState Program::Use(const Material& material)
{
    Graphics::UseProgram(m_program);
    const ShaderValues& globals = Shader::Globals();
    // Uniforms are kept in the program object, so they needn't be sent again while the same
    // material is used and neither its version nor that of the globals has changed.
    bool isSent = m_material == material.InstanceId() && m_materialVersion == material.m_version &&
                  m_globalVersion == globals.m_version;
    if (!isSent) {
        static const ShaderName source = "_SrcBlend", target = "_DstBlend", cull = "_Cull", depthWrite = "_ZWrite";
        // Gives the fallback when the name is found nowhere or holds something other than a
        // vector.
        auto number = [&](ShaderName name, int otherwise) {
            const ShaderValues::Content* content = Find(material, name);
            const Vector4* value = content ? std::get_if<Vector4>(content) : nullptr;
            return value ? Narrow<int>(value->x) : otherwise;
        };
        m_surface.source = static_cast<BlendFactor>(number(source, 1));
        m_surface.target = static_cast<BlendFactor>(number(target, 0));
        m_surface.cull = static_cast<Cull>(number(cull, 2));
        m_surface.depthWrite = number(depthWrite, 1) != 0;
        static const ShaderName depthTest = "_ZTest";
        // Only the value 8 turns the depth test off; any other leaves it on.
        m_surface.depthTest = number(depthTest, 4) != 8;
    }
    // Current attribute values belong to the context and not to the program, so another program
    // may have overwritten them; they are sent each time.
    if (!m_source.instanced.empty())
        SendInstanced(material);
    for (const Uniform& uniform : m_uniforms) {
        // Textures are bound each time, even for an unchanged material: the units are shared by
        // all programs, and another draw may have put something else there.
        if (uniform.unit >= 0) {
            const ShaderValues::Content* content = Find(material, uniform.name);
            const auto* texture = content ? std::get_if<AssetRef<Texture>>(content) : nullptr;
            Bind(uniform.unit, uniform.type, texture ? texture->Get() : nullptr);
        } else if (!isSent) {
            Send(uniform, Find(material, uniform.name));
        }
    }
    if (m_reflects) {
        const SceneSettings& scene = SceneSettings::Current();
        const bool isCustom = scene.reflectionMode == ReflectionMode::Custom;
        // Null, whether for the other mode or for a missing cube map, makes Bind take the sky's
        // colour.
        Bind(reflectionUnit, GL_SAMPLER_CUBE, isCustom ? scene.customReflection.Get() : nullptr);
    }
    m_material = material.InstanceId();
    m_materialVersion = material.m_version;
    m_globalVersion = globals.m_version;
    return m_surface;
}

// Lasts until something else is bound to the unit; the next Use binds the material's texture
// again.
void Program::ReplaceTexture(ShaderName name, Texture& texture) const
{
    for (const Uniform& uniform : m_uniforms) {
        if (uniform.name == name && uniform.unit >= 0)
            Bind(uniform.unit, uniform.type, &texture);
    }
}

// The program must still be current, as glUniformMatrix4fv writes to whichever one is.
void Program::ReplaceMatrix(ShaderName name, const Matrix& matrix) const
{
    for (const Uniform& uniform : m_uniforms) {
        if (uniform.name == name && uniform.type == GL_FLOAT_MAT4)
            glUniformMatrix4fv(uniform.location, 1, GL_FALSE, matrix.m);
    }
}

void Program::SendInstanced(const Material& material) const
{
    float numbers[4 * ShaderSource::MostInstanceVectors] = {};
    for (const auto& [name, offset, size] : m_source.instanced) {
        // get_if accepts null, so a name that nobody sets leaves its numbers at 0. Offset 5 with
        // size 2 fills numbers 5 and 6, which are y and z of the second vector.
        if (const auto* value = std::get_if<Vector4>(Find(material, name)))
            std::copy_n(std::array{value->x, value->y, value->z, value->w}.begin(), size, numbers + offset);
    }
    // These constant values are what the vertex shader reads for a location whose attribute array
    // is disabled.
    for (GLuint i = 0; i < m_source.InstanceVectors(); ++i)
        glVertexAttrib4fv(InstanceValues::firstLocation + i, numbers + 4 * i);
}

void Program::Bind(int unit, GLenum samplerType, Texture* texture)
{
    if (samplerType == GL_SAMPLER_CUBE) {
        // An empty cube map, or a flat texture given for a cube sampler, is replaced as if there
        // were none.
        const bool fits = texture && texture->IsCube() && texture->Width() > 0;
        Graphics::BindTexture(unit, fits ? texture->Prepare() : SkyColorCube(), GL_TEXTURE_CUBE_MAP);
    } else {
        // Reading a texture while drawing into it is undefined in GL, so white takes its place for
        // that time.
        if (texture && &texture->Class() == &ClassOf<RenderTexture>() &&
            static_cast<RenderTexture*>(texture)->IsDrawnInto())
            texture = nullptr;
        Graphics::BindTexture(unit, texture && !texture->IsCube() ? texture->Prepare() : WhiteTexture());
    }
}

void Program::SetLightmap(Texture2D& lightmap)
{
    Bind(lightmapUnit, GL_SAMPLER_2D, &lightmap);
}

void Program::SetView(const ViewBlock& view)
{
    static GLuint buffer = 0;
    if (buffer == 0) {
        glGenBuffers(1, &buffer);
        // Binding point 0 is the one to which the constructor ties each program's "View" block, so
        // one upload reaches them all. The buffer stays there, so this is done once.
        glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer);
    }
    glBindBuffer(GL_UNIFORM_BUFFER, buffer);
    // The bytes are copied as they lie, so ViewBlock must match the std140 layout of the GLSL
    // block member for member. Giving the buffer new storage lets earlier draws finish with the
    // old contents.
    glBufferData(GL_UNIFORM_BUFFER, sizeof(view), &view, GL_STREAM_DRAW);
}

}   // namespace engine
