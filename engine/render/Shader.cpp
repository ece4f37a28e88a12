/*
 * Builds GL programs from the passes of a shader when a draw first asks for them, and sends
 * uniforms only when their values change. Program turns pass, keywords and vertex form into a key
 * for its map; on a miss, or on another device, Compile joins preludes, defines and pass code,
 * links them, and has FindUniforms record locations and texture units. A failed program stays in
 * the map without its driver object, which keeps it from being compiled again on that device.
 * Global keywords are one list for all shaders, with a version that grows at each switch.
 */
#include "engine/render/Shader.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <glm/gtc/type_ptr.hpp>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

// The text starts right behind the parenthesis because #version must be on the first line of a
// GLSL ES 3.0 source. Both stages get the same default precisions, since a uniform declared in
// both must match in precision too, or the program does not link.
constexpr const char* Prelude = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
uniform mat4 _World, _View, _Projection, _ViewProjection;
uniform vec4 _ViewPosition, _Screen, _Time, _Switches;
)";

constexpr const char* VertexPrelude = R"(
#define VERTEX 1
layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec3 inNormal;
layout(location = 2) in vec4 inTangent;
layout(location = 3) in vec2 inUv;
layout(location = 4) in vec2 inUv2;
layout(location = 5) in vec4 inColor;
#ifdef SKINNED
layout(location = 6) in uvec4 inBones;
layout(location = 7) in vec4 inWeights;
uniform sampler2D _Bones;
uniform int _FirstBone;
void AddBone(inout mat4 rows, uint bone, float weight) {
    int place = _FirstBone + int(bone), row = place / 256, column = place % 256 * 3;
    rows[0] += texelFetch(_Bones, ivec2(column, row), 0) * weight;
    rows[1] += texelFetch(_Bones, ivec2(column + 1, row), 0) * weight;
    rows[2] += texelFetch(_Bones, ivec2(column + 2, row), 0) * weight;
    rows[3].w += weight;
}
mat4 RigidMatrix() {
    mat4 rows = mat4(0.0);
    AddBone(rows, inBones.x, 1.0);
    return transpose(rows);
}
// Asked for several times in a shader, and worked out once.
bool isBent = false;
mat4 bent = mat4(0.0);
mat4 WorldMatrix() {
    if (isBent) return bent;
    mat4 rows = mat4(0.0);
    // Players with less quality do without the bones that count least.
    int left = int(_Switches.z);
    for (int i = 0; i < 4 - left; ++i) AddBone(rows, inBones[i], inWeights[i]);
    if (left > 0) rows /= rows[3].w;
    isBent = true;
    return bent = transpose(rows);
}
#else
mat4 WorldMatrix() { return _World; }
mat4 RigidMatrix() { return _World; }
#endif
#ifdef FACING
layout(location = 8) in vec2 inOffset;
layout(location = 9) in vec3 inWay;
vec4 WorldPosition() {
    vec3 middle = (_World * vec4(inPosition, 1.0)).xyz;
    // The camera's own axes: to the right, up and backwards.
    mat3 axes = transpose(mat3(_View));
    bool isParallel = _Projection[3].w != 0.0;
    vec3 sight = isParallel ? axes[2] : _ViewPosition.xyz - middle;
    vec3 across = cross(sight, inWay), along = cross(across, sight);
    // With axes[0], mirrors would see the backs of the squares.
    if (across == vec3(0.0)) across = cross(axes[2], axes[1]), along = axes[1];
    return vec4(middle + normalize(across) * inOffset.x + normalize(along) * inOffset.y, 1.0);
}
vec4 RigidPosition() { return _ViewProjection * WorldPosition(); }
#else
vec4 RigidPosition() { return _ViewProjection * (RigidMatrix() * vec4(inPosition, 1.0)); }
vec4 WorldPosition() { return WorldMatrix() * vec4(inPosition, 1.0); }
#endif
vec3 WorldNormal() { return normalize(mat3(WorldMatrix()) * inNormal); }
vec4 ClipPosition() { return _ViewProjection * WorldPosition(); }
)";

/// Beside the bits of the keywords.
constexpr KeywordBits SkinnedBit = KeywordBits(1) << 31, FacingBit = KeywordBits(1) << 30;

struct GlobalKeywords {
    std::vector<std::string> on;
    unsigned version = 1;
} globalKeywords;

// Throws the driver's message when the code does not compile; Compile catches it.
void CompileStage(unsigned program, GLenum stage, const std::string& code) {
    const GLuint shader = glCreateShader(stage);
    const char* text = code.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    // Only marks the shader: being attached, it lives on until the program goes. So nothing is
    // left to free when the check below throws.
    glDeleteShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return;
    char log[2048] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    throw std::runtime_error(log);
}

// Both stages must be attached by now. Vertex inputs need no binding before this, as the prelude
// gives them fixed locations.
void Link(unsigned program) {
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return;
    char log[2048] = "";
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    throw std::runtime_error(log);
}

}  // namespace

// The driver keeps uniform values with each program, so mSent stays true while other programs are
// in use. It is empty at first, which makes the first call send even zeros.
void ShaderValue::Send(const glm::mat4& numbers) {
    if (mLocation < 0 || mSent == numbers) return;
    mSent = numbers;
    // glm stores matrices by columns, as GL expects, so nothing is transposed. A vector fills the
    // first column, from which the shorter types take their one to four numbers.
    const float* first = glm::value_ptr(numbers);
    switch (mType) {
        case GL_FLOAT:
            glUniform1fv(mLocation, 1, first);
            break;
        case GL_FLOAT_VEC2:
            glUniform2fv(mLocation, 1, first);
            break;
        case GL_FLOAT_VEC3:
            glUniform3fv(mLocation, 1, first);
            break;
        case GL_FLOAT_VEC4:
            glUniform4fv(mLocation, 1, first);
            break;
        case GL_FLOAT_MAT4:
            glUniformMatrix4fv(mLocation, 1, GL_FALSE, first);
            break;
        case GL_INT:
        case GL_BOOL:
            // Whole numbers travel as floats and lose their fraction here: 2.7 arrives as 2.
            glUniform1i(mLocation, static_cast<int>(*first));
            break;
        default:
            break;
    }
}

// Bit i stands for the i-th declared keyword; names that the shader does not declare are passed
// over. With _CLIP and _FADE declared, a list that holds only _FADE gives 2.
KeywordBits Shader::BitsOf(const std::vector<std::string>& keywords) const {
    KeywordBits bits = 0;
    for (std::size_t i = 0; i < mKeywords.size(); ++i)
        if (std::find(keywords.begin(), keywords.end(), mKeywords[i]) != keywords.end()) bits |= KeywordBits(1) << i;
    return bits;
}

// Drops keywords that the pass does not mention, so that sets which differ only in those share a
// program. If a pass mentions bit 0 alone, keywords 3 with skinning give 0x80000001. Bits 30 and
// 31 belong to the vertex form and must not be used by keywords.
Shader::ProgramKey Shader::KeyOf(int pass, KeywordBits keywords, VertexForm form) const {
    const KeywordBits ofForm = form == VertexForm::Skinned ? SkinnedBit : form == VertexForm::Facing ? FacingBit : 0;
    return {pass, (keywords & mPasses[static_cast<std::size_t>(pass)].keywords) | ofForm};
}

// Also true for a program that failed, since that is not tried again either. Looks without adding
// an entry to the map.
bool Shader::IsCompiled(int pass, KeywordBits keywords, VertexForm form) const {
    const auto program = mPrograms.find(KeyOf(pass, keywords, form));
    return program != mPrograms.end() && program->second->device == RenderDevice::Current().Id();
}

// The map owns the result. A pointer from an earlier call dies when the same key is compiled anew
// for another device.
ShaderProgram* Shader::Program(int pass, KeywordBits keywords, VertexForm form) const {
    const ProgramKey key = KeyOf(pass, keywords, form);
    std::unique_ptr<ShaderProgram>& program = mPrograms[key];
    // A program without a name failed to compile; trying again would only repeat the message.
    if (!program || program->device != RenderDevice::Current().Id())
        program = Compile(mPasses[static_cast<std::size_t>(pass)], key.second);
    return program->object.IsMade() ? program.get() : nullptr;
}

std::unique_ptr<ShaderProgram> Shader::Compile(const ShaderPass& pass, KeywordBits keywords) const {
    auto program = std::make_unique<ShaderProgram>();
    program->device = RenderDevice::Current().Id();
    // The defines have to come before the vertex prelude and the code of the pass, which test them
    // with #ifdef.
    std::string head = Prelude;
    for (std::size_t i = 0; i < mKeywords.size(); ++i)
        if (keywords >> i & 1) head += "#define " + mKeywords[i] + " 1\n";
    if (keywords & SkinnedBit) head += "#define SKINNED 1\n";
    if (keywords & FacingBit) head += "#define FACING 1\n";
    try {
        const unsigned name = program->object.Make();
        CompileStage(name, GL_VERTEX_SHADER, head + VertexPrelude + pass.vertex);
        // The fragment stage goes without VERTEX and the vertex helpers, so common code can tell
        // the stages apart by that define.
        CompileStage(name, GL_FRAGMENT_SHADER, head + "out vec4 outColor;\n" + pass.fragment);
        Link(name);
        // Stays inside the try block, because a program with too many textures throws here and is
        // then given up like one that does not link.
        FindUniforms(*program);
    } catch (const std::exception& exception) {
        std::string message = exception.what();
        // Cuts the line breaks that end a driver's log. For a blank message the search gives npos,
        // and npos + 1 wraps to 0, which leaves it empty.
        message.resize(message.find_last_not_of(" \n") + 1);
        LogError(AssetName() + ": pass " + pass.tag + ": " + message);
        // Without its object the entry makes Program return null. Its device number stays, so only
        // a change of device leads to another attempt.
        program->object.Release();
    }
    return program;
}

// Sorts the active uniforms into textures, values that the drawing code fills in, and properties.
// What the linker dropped is not listed; such a known value keeps location -1, and Send passes
// over it.
void Shader::FindUniforms(ShaderProgram& program) const {
    const unsigned name = program.object.Name();
    // glUniform1i below writes to the program in use, so this one has to be current before units
    // are assigned.
    RenderDevice::Current().UseProgram(name);
    const std::pair<std::string_view, ShaderValue*> known[] = {{"_World", &program.world},
                                                               {"_View", &program.view},
                                                               {"_Projection", &program.projection},
                                                               {"_ViewProjection", &program.viewProjection},
                                                               {"_ViewPosition", &program.cameraPosition},
                                                               {"_Screen", &program.screen},
                                                               {"_Time", &program.time},
                                                               {"_Switches", &program.switches},
                                                               {"_FirstBone", &program.firstBone}};
    int units = 0;
    GLint count = 0;
    glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char text[256];
        GLint elements = 0;
        GLenum type = 0;
        glGetActiveUniform(name, GLuint(i), sizeof text, nullptr, &elements, &type, text);
        std::string uniform = text;
        // GL reports an array by its first element, such as _Colors[0]; the bare name is needed to
        // compare and to build property names. The location is still asked for with the full text.
        if (const auto bracket = uniform.find('['); bracket != std::string::npos) uniform.resize(bracket);
        const int location = glGetUniformLocation(name, text);
        if (type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE) {
            const int unit = units++;
            // Units count from 0, so the first one past the end equals TextureUnits.
            if (unit == RenderDevice::TextureUnits) throw std::runtime_error("it reads too many textures");
            glUniform1i(location, unit);
            // The bone texture gets a field of its own and stays out of the samplers, which are
            // matched with the declared textures.
            if (uniform == "_Bones")
                program.boneUnit = unit;
            else
                program.samplers.push_back({uniform, unit, type == GL_SAMPLER_CUBE, FindTexture(uniform)});
        } else if (const auto row =
                       std::ranges::find(known, uniform, &std::pair<std::string_view, ShaderValue*>::first);
                   row != std::end(known)) {
            *row->second = {location, type};
        } else if (elements == 1) {
            program.uniforms.push_back({uniform, {location, type}});
        } else {
            // Elements of an array are properties of their own: _Colors0, _Colors1 and so on.
            for (GLint k = 0; k < elements; ++k) {
                const std::string number = std::to_string(k);
                const int place = glGetUniformLocation(name, (uniform + "[" + number + "]").c_str());
                program.uniforms.push_back({uniform + number, {place, type}});
            }
        }
    }
}

// The pointer leads into mTextures and is kept in the samplers of each program, so that list must
// not change once programs exist.
const TextureSlot* Shader::FindTexture(PropertyId id) const {
    const auto slot = std::ranges::find(mTextures, id, &TextureSlot::id);
    return slot == mTextures.end() ? nullptr : &*slot;
}

void SetGlobalKeyword(const std::string& keyword, bool on) {
    // A call that changes nothing returns before the version grows, so repeated calls do not look
    // like a switch. It also keeps each keyword in the list just once, in the order in which they
    // were turned on.
    if (HasGlobalKeyword(keyword) == on) return;
    ++globalKeywords.version;
    if (on)
        globalKeywords.on.push_back(keyword);
    else
        std::erase(globalKeywords.on, keyword);
}

bool HasGlobalKeyword(const std::string& keyword) {
    return std::find(globalKeywords.on.begin(), globalKeywords.on.end(), keyword) != globalKeywords.on.end();
}

// This is the live list, not a copy: do not switch keywords while walking it.
const std::vector<std::string>& AllGlobalKeywords() {
    return globalKeywords.on;
}
unsigned GlobalKeywordVersion() {
    return globalKeywords.version;
}

}  // namespace engine
