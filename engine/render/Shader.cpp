#include "engine/render/Shader.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

constexpr const char* Prelude = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
uniform mat4 _World, _View, _Projection, _ViewProjection;
uniform vec4 _CameraPosition, _Screen, _Time;
)";

constexpr const char* VertexPrelude = R"(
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
mat4 Bone(uint bone) {
    int row = int(bone) / 256, column = int(bone) % 256 * 3;
    return transpose(mat4(texelFetch(_Bones, ivec2(column, row), 0), texelFetch(_Bones, ivec2(column + 1, row), 0),
                          texelFetch(_Bones, ivec2(column + 2, row), 0), vec4(0, 0, 0, 1)));
}
mat4 WorldMatrix() {
    return Bone(inBones.x) * inWeights.x + Bone(inBones.y) * inWeights.y + Bone(inBones.z) * inWeights.z +
           Bone(inBones.w) * inWeights.w;
}
#else
mat4 WorldMatrix() { return _World; }
#endif
vec4 WorldPosition() { return WorldMatrix() * vec4(inPosition, 1.0); }
vec3 WorldNormal() { return normalize(mat3(WorldMatrix()) * inNormal); }
vec4 ClipPosition() { return _ViewProjection * WorldPosition(); }
)";

constexpr KeywordBits SkinnedBit = KeywordBits(1) << 31;

struct GlobalKeywords {
    std::vector<std::string> on;
    unsigned version = 1;
} globalKeywords;

template <class T, std::size_t N>
T Named(const std::string& word, const std::pair<const char*, T> (&names)[N]) {
    for (const auto& [name, value] : names)
        if (word == name) return value;
    throw std::runtime_error("there is no \"" + word + "\" here");
}

BlendFactor FactorOf(const std::string& word) {
    using enum BlendFactor;
    static constexpr std::pair<const char*, BlendFactor> names[] = {{"Zero", Zero},
                                                                    {"One", One},
                                                                    {"DstColor", DstColor},
                                                                    {"SrcColor", SrcColor},
                                                                    {"OneMinusDstColor", OneMinusDstColor},
                                                                    {"SrcAlpha", SrcAlpha},
                                                                    {"OneMinusSrcColor", OneMinusSrcColor},
                                                                    {"DstAlpha", DstAlpha},
                                                                    {"OneMinusDstAlpha", OneMinusDstAlpha},
                                                                    {"SrcAlphaSaturate", SrcAlphaSaturate},
                                                                    {"OneMinusSrcAlpha", OneMinusSrcAlpha}};
    return Named(word, names);
}

CompareFunction CompareOf(const std::string& word) {
    using enum CompareFunction;
    static constexpr std::pair<const char*, CompareFunction> names[] = {
        {"Disabled", Disabled},   {"Never", Never},     {"Less", Less},         {"Equal", Equal},
        {"LessEqual", LessEqual}, {"Greater", Greater}, {"NotEqual", NotEqual}, {"GreaterEqual", GreaterEqual},
        {"Always", Always}};
    return Named(word, names);
}

StencilOperation StencilOf(const std::string& word) {
    using enum StencilOperation;
    static constexpr std::pair<const char*, StencilOperation> names[] = {{"Keep", Keep},
                                                                         {"Zero", Zero},
                                                                         {"Replace", Replace},
                                                                         {"Increment", Increment},
                                                                         {"Decrement", Decrement},
                                                                         {"Invert", Invert},
                                                                         {"IncrementWrap", IncrementWrap},
                                                                         {"DecrementWrap", DecrementWrap}};
    return Named(word, names);
}

float NumberOf(const std::string& word) {
    const auto number = ParseReal(word);
    if (!number) throw std::runtime_error("\"" + word + "\" is no number");
    return static_cast<float>(*number);
}

}  // namespace

/// Reads the lines of one shader file.
class ShaderParser {
public:
    explicit ShaderParser(Shader& shader) : mShader(shader) {}

    void Read(std::string_view text) {
        for (; !text.empty(); ++mLine) {
            const auto end = std::min(text.find('\n'), text.size());
            ReadLine(text.substr(0, end));
            text.remove_prefix(std::min(end + 1, text.size()));
        }
        if (mShader.mPasses.empty()) throw std::runtime_error("there is no @pass");
    }
    int Line() const { return mLine; }

private:
    void ReadLine(std::string_view line) {
        const auto first = line.find_first_not_of(" \t\r");
        if (first != std::string_view::npos && line[first] == '@')
            return ReadDirective(std::string(line.substr(first + 1)));
        if (mCode)
            mCode->append(line).append("\n");
        else if (first != std::string_view::npos && !line.substr(first).starts_with("//"))
            throw std::runtime_error("this belongs into no stage");
    }

    void ReadDirective(const std::string& line) {
        std::istringstream stream(line);
        std::vector<std::string> words;
        for (std::string word; stream >> word && !word.starts_with("//");) words.push_back(word);
        const std::string name = words.empty() ? "" : words.front();
        const auto word = [&](std::size_t index) -> const std::string& {
            if (index >= words.size()) throw std::runtime_error("@" + name + " needs more words");
            return words[index];
        };

        if (name == "common") return Begin(mCommon);
        if (name == "pass") return BeginPass(word(1));
        if (name == "queue")
            mShader.mQueue = static_cast<int>(NumberOf(word(1)));
        else if (name == "keywords")
            mShader.mKeywords.insert(mShader.mKeywords.end(), words.begin() + 1, words.end());
        else if (name == "texture")
            DeclareTexture(word(1), words.size() > 2 ? words[2] : "white");
        else if (name == "float")
            Declare(word(1), NumberOf(word(2)));
        else if (name == "color" || name == "vector")
            Declare(word(1), glm::vec4(NumberOf(word(2)), NumberOf(word(3)), NumberOf(word(4)),
                                       words.size() > 5 ? NumberOf(words[5]) : 1));
        else
            ReadPassDirective(name, words, word);
    }

    template <class Word>
    void ReadPassDirective(const std::string& name, const std::vector<std::string>& words, const Word& word) {
        if (mShader.mPasses.empty()) throw std::runtime_error("there is no @" + name + " outside of a pass");
        ShaderPass& pass = mShader.mPasses.back();
        RenderState& state = pass.state;
        if (name == "vertex" || name == "fragment") {
            Begin(name == "vertex" ? pass.vertex : pass.fragment);
        } else if (name == "blend") {
            ReadFactor(word(1), state.source, pass.sourceProperty);
            ReadFactor(word(2), state.target, pass.targetProperty);
            state.sourceAlpha = words.size() > 4 ? FactorOf(words[3]) : state.source;
            state.targetAlpha = words.size() > 4 ? FactorOf(words[4]) : state.target;
        } else if (name == "blendop") {
            using enum BlendOperation;
            static constexpr std::pair<const char*, BlendOperation> names[] = {
                {"Add", Add}, {"Subtract", Subtract}, {"ReverseSubtract", ReverseSubtract}, {"Min", Min}, {"Max", Max}};
            state.operation = Named(word(1), names);
        } else if (name == "depth") {
            state.depthTest = CompareOf(word(1));
            state.depthWrite = ReadSwitch(word(2));
        } else if (name == "cull") {
            static constexpr std::pair<const char*, Cull> names[] = {
                {"Off", Cull::Off}, {"Front", Cull::Front}, {"Back", Cull::Back}};
            state.cull = Named(word(1), names);
        } else if (name == "offset") {
            state.depthSlope = NumberOf(word(1));
            state.depthOffset = NumberOf(word(2));
        } else if (name == "colormask") {
            state.colorMask = 0;
            for (const char channel : word(1))
                if (const auto bit = std::string_view("RGBA").find(channel); bit != std::string_view::npos)
                    state.colorMask = std::uint8_t(state.colorMask | 1 << bit);
        } else if (name == "stencil") {  // reference, comparison, operation when it passes
            state.stencil.enabled = true;
            state.stencil.reference = std::uint8_t(NumberOf(word(1)));
            state.stencil.compare = CompareOf(word(2));
            state.stencil.pass = StencilOf(word(3));
        } else {
            throw std::runtime_error("there is no @" + name);
        }
    }

    /// By name, because no device may be open yet.
    void DeclareTexture(const std::string& name, const std::string& plain) {
        mShader.mPlainTextures.emplace_back(name, plain);
        mShader.mProperties.emplace_back(name);
    }
    void Declare(const std::string& name, PropertyValue value) {
        mShader.mDefaults.Set(name, std::move(value));
        mShader.mProperties.emplace_back(name);
    }

    static void ReadFactor(const std::string& word, BlendFactor& factor, std::optional<PropertyId>& property) {
        if (word.starts_with('[') && word.ends_with(']'))
            property = PropertyId(std::string_view(word).substr(1, word.size() - 2));
        else
            factor = FactorOf(word);
    }

    static bool ReadSwitch(const std::string& word) {
        static constexpr std::pair<const char*, bool> names[] = {{"On", true}, {"Off", false}};
        return Named(word, names);
    }

    void BeginPass(const std::string& tag) {
        mShader.mPasses.push_back({.tag = tag});
        mCode = nullptr;
    }

    /// What is common stands before the code of each stage.
    void Begin(std::string& code) {
        mCode = &code;
        if (&code != &mCommon) code = mCommon;
        code += "#line " + std::to_string(mLine + 1) + "\n";
    }

    Shader& mShader;
    std::string mCommon;
    std::string* mCode = nullptr;
    int mLine = 1;
};

namespace {

void CompileStage(unsigned program, GLenum stage, const std::string& code) {
    const GLuint shader = glCreateShader(stage);
    const char* text = code.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return;
    char log[2048] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    throw std::runtime_error(log);
}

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

std::shared_ptr<Shader> Shader::Parse(std::string_view text, const std::string& name) {
    auto shader = std::make_shared<Shader>();
    shader->SetAssetName(name);
    ShaderParser parser(*shader);
    try {
        parser.Read(text);
        if (shader->mKeywords.size() > 31) throw std::runtime_error("more than 31 keywords");
        return shader;
    } catch (const std::exception& exception) {
        LogError(name + ":" + std::to_string(parser.Line()) + ": " + exception.what());
        return nullptr;
    }
}

int Shader::FindPass(std::string_view tag) const {
    for (std::size_t i = 0; i < mPasses.size(); ++i)
        if (mPasses[i].tag == tag) return static_cast<int>(i);
    return -1;
}

KeywordBits Shader::BitsOf(const std::vector<std::string>& keywords) const {
    KeywordBits bits = 0;
    for (std::size_t i = 0; i < mKeywords.size(); ++i)
        if (std::find(keywords.begin(), keywords.end(), mKeywords[i]) != keywords.end()) bits |= KeywordBits(1) << i;
    return bits;
}

ShaderProgram* Shader::Program(int pass, KeywordBits keywords, bool skinned) const {
    if (skinned) keywords |= SkinnedBit;
    std::unique_ptr<ShaderProgram>& program = mPrograms[{pass, keywords}];
    // A program without a name failed to compile; trying again would only repeat the message.
    if (!program || program->device != RenderDevice::Current().Id())
        program = Compile(mPasses[static_cast<std::size_t>(pass)], keywords);
    return program->object.IsMade() ? program.get() : nullptr;
}

std::unique_ptr<ShaderProgram> Shader::Compile(const ShaderPass& pass, KeywordBits keywords) const {
    auto program = std::make_unique<ShaderProgram>();
    program->device = RenderDevice::Current().Id();
    std::string head = Prelude;
    for (std::size_t i = 0; i < mKeywords.size(); ++i)
        if (keywords >> i & 1) head += "#define " + mKeywords[i] + " 1\n";
    if (keywords & SkinnedBit) head += "#define SKINNED 1\n";
    try {
        const unsigned name = program->object.Make();
        CompileStage(name, GL_VERTEX_SHADER, head + VertexPrelude + pass.vertex);
        CompileStage(name, GL_FRAGMENT_SHADER, head + "out vec4 outColor;\n" + pass.fragment);
        Link(name);
        FindUniforms(*program);
    } catch (const std::exception& exception) {
        std::string message = exception.what();
        message.resize(message.find_last_not_of(" \n") + 1);
        LogError(AssetName() + ": pass " + pass.tag + ": " + message);
        program->object.Release();
    }
    return program;
}

void Shader::FindUniforms(ShaderProgram& program) const {
    const unsigned name = program.object.Name();
    RenderDevice::Current().UseProgram(name);
    const std::pair<const char*, int*> known[] = {{"_World", &program.world},
                                                  {"_View", &program.view},
                                                  {"_Projection", &program.projection},
                                                  {"_ViewProjection", &program.viewProjection},
                                                  {"_CameraPosition", &program.cameraPosition},
                                                  {"_Screen", &program.screen},
                                                  {"_Time", &program.time},
                                                  {"_Bones", &program.bones}};
    int units = 0;
    GLint count = 0;
    glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char text[256];
        GLint elements = 0;
        GLenum type = 0;
        glGetActiveUniform(name, GLuint(i), sizeof text, nullptr, &elements, &type, text);
        std::string uniform = text;
        if (const auto bracket = uniform.find('['); bracket != std::string::npos) uniform.resize(bracket);
        const int location = glGetUniformLocation(name, text);
        const int unit = type == GL_SAMPLER_2D ? units++ : 0;
        if (type == GL_SAMPLER_2D) glUniform1i(location, unit);
        const auto* row =
            std::find_if(std::begin(known), std::end(known), [&](const auto& k) { return uniform == k.first; });
        if (row != std::end(known)) {
            *row->second = location;
            if (row->second == &program.bones) program.boneUnit = unit;
        } else if (elements == 1) {
            program.uniforms.push_back({uniform, location, type, unit, PlainTexture(uniform)});
        } else {
            // Elements of an array are properties of their own: _Colors0, _Colors1 and so on.
            for (GLint k = 0; k < elements; ++k) {
                const std::string number = std::to_string(k);
                const int place = glGetUniformLocation(name, (uniform + "[" + number + "]").c_str());
                program.uniforms.push_back({uniform + number, place, type, 0, {}});
            }
        }
    }
}

std::string Shader::PlainTexture(PropertyId id) const {
    for (const auto& [texture, plain] : mPlainTextures)
        if (texture == id) return plain;
    return "white";
}

void SetGlobalKeyword(const std::string& keyword, bool on) {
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

const std::vector<std::string>& AllGlobalKeywords() {
    return globalKeywords.on;
}
unsigned GlobalKeywordVersion() {
    return globalKeywords.version;
}

}  // namespace engine
