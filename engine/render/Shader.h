#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/render/DriverObject.h"
#include "engine/render/Properties.h"
#include "engine/render/RenderState.h"
#include "engine/render/Texture.h"

namespace engine {

/// Sets of keywords, one bit for each that a shader declares.
using KeywordBits = std::uint32_t;

/// How the vertices of a shape find their place: with its node, by bones, or beside a point that they turn about to
/// face each camera. Each needs a program of its own.
enum class VertexForm { Plain, Skinned, Facing };

/// A texture property of a shader.
struct TextureSlot {
    PropertyId id;
    /// Stands in for a missing one; see RenderDevice::Plain.
    std::string plain = "white";
    /// The picture itself decides, when it is not said.
    std::optional<TextureWrap> wrap = std::nullopt;
};

/// The place of a number, a vector or a matrix in a program. The driver hears only of changes.
class ShaderValue {
public:
    ShaderValue() = default;
    ShaderValue(int location, unsigned type) : mLocation(location), mType(type) {}

    /// While the program is in use.
    void Send(const glm::mat4& numbers);
    /// Shorter values take the first numbers.
    void Send(glm::vec4 numbers) { Send(glm::mat4(numbers, glm::vec4(0), glm::vec4(0), glm::vec4(0))); }

private:
    /// -1 where the program does not use it.
    int mLocation = -1;
    unsigned mType = 0;
    std::optional<glm::mat4> mSent;
};

/// A linked program with the places of its inputs.
struct ShaderProgram {
    struct Uniform {
        PropertyId id;
        ShaderValue value;
    };
    struct Sampler {
        PropertyId id;
        int unit;
        bool isCube;
        /// Null for a texture that the shader does not declare.
        const TextureSlot* slot;
    };
    DriverObject object{DriverObject::Kind::Program};
    unsigned device = 0;
    // Values that the drawing code fills in itself.
    ShaderValue world, view, projection, viewProjection, cameraPosition, screen, time, switches, firstBone;
    /// The unit of the texture of bones; -1 without one.
    int boneUnit = -1;
    std::vector<Uniform> uniforms;
    std::vector<Sampler> samplers;

    // The versions of the values that were sent last.
    unsigned cameraVersion = 0;
    unsigned valueVersions[3] = {~0u, ~0u, ~0u};
};

struct ShaderPass {
    /// Names the draws that use this pass, such as "Forward" or "ShadowCaster".
    std::string tag = "Forward";
    RenderState state;
    /// Material properties that give the blend factors instead.
    std::optional<PropertyId> sourceProperty, targetProperty;
    std::string vertex, fragment;
    /// Those that its code mentions. The others change nothing, and need no program of their own.
    KeywordBits keywords = 0;

    bool Mentions(std::string_view name) const {
        return vertex.find(name) != std::string::npos || fragment.find(name) != std::string::npos;
    }
};

/// How a surface is drawn: GLSL ES 3.0 with a few lines that begin with "@":
///
///     @queue 3000
///     @texture _MainTex white Clamp    (what stands in for a missing one; how it ends, if not as the picture says)
///     @color _Color 1 1 1 1            (@float and @vector likewise)
///     @keywords _CLIP _FADE            (defined as 1 while they are on)
///     @include Scene                   light, fog and whatever else the scene tells; see SceneShaderCode.h
///     @include Panel                   the edge of a window's panel; see PanelShaderCode.h
///     @common                          GLSL for all stages that follow
///     @pass Forward                    begins a pass with that tag
///     @blend SrcAlpha OneMinusSrcAlpha (or [_SrcBlend] [_DstBlend] from the material)
///     @depth LessEqual Off             test and writing
///     @cull Off                        (Back, when it is not said)
///     @stencil 1 Always Replace        reference, comparison, operation where it passes
///     @offset 1 1, @blendop Max, @colormask RGB
///     @vertex
///     @fragment
///
/// Vertices come as `inPosition`, `inNormal`, `inTangent`, `inUv`, `inUv2` and `inColor`; `WorldPosition()`,
/// `WorldNormal()` and `ClipPosition()` also bend them by the bones, or turn them to the camera; where each vertex
/// follows one bone only, `RigidPosition()` does what `ClipPosition()` does in less time. `_Switches.x` is 1 while
/// there is fog, and `_Switches.y` how many lights may count for each pixel. `_SceneColor` and `_SceneDepth` are what
/// stands behind transparent surfaces, where the camera was asked for it; they are made while something in sight reads
/// them. The fragment stage sets `outColor`.
class Shader : public Asset {
public:
    /// Null, after one log line with file and line, when a directive is wrong.
    static std::shared_ptr<Shader> Parse(std::string_view text, const std::string& name);
    /// The engine's own shaders, by names such as "Unlit".
    static std::shared_ptr<Shader> BuiltIn(const std::string& name);

    int Queue() const { return mQueue; }
    const std::vector<ShaderPass>& Passes() const { return mPasses; }
    const PropertySet& Defaults() const { return mDefaults; }
    /// The declared properties, in the order of the file.
    const std::vector<PropertyId>& Properties() const { return mProperties; }
    const std::vector<std::string>& Keywords() const { return mKeywords; }
    KeywordBits BitsOf(const std::vector<std::string>& keywords) const;
    /// Whether the code of any pass holds this name, declared or not.
    bool Mentions(std::string_view name) const {
        return std::ranges::any_of(mPasses, [&](const ShaderPass& pass) { return pass.Mentions(name); });
    }
    /// Whether its code names one of the copies that are only made for those who read them.
    bool Reads(PropertyId copy) const { return std::ranges::count(mCopies, copy) > 0; }

    /// Compiled at the first use. What does not compile is logged once and gives null.
    ShaderProgram* Program(int pass, KeywordBits keywords, VertexForm form = VertexForm::Plain) const;
    /// Whether Program has nothing to compile any more.
    bool IsCompiled(int pass, KeywordBits keywords, VertexForm form = VertexForm::Plain) const;

private:
    friend class ShaderParser;
    /// By the pass and the keywords that count in it.
    using ProgramKey = std::pair<int, KeywordBits>;
    ProgramKey KeyOf(int pass, KeywordBits keywords, VertexForm form) const;
    std::unique_ptr<ShaderProgram> Compile(const ShaderPass& pass, KeywordBits keywords) const;
    void FindUniforms(ShaderProgram& program) const;
    const TextureSlot* FindTexture(PropertyId id) const;

    int mQueue = 2000;
    std::vector<ShaderPass> mPasses;
    std::vector<PropertyId> mProperties;
    PropertySet mDefaults;
    std::vector<TextureSlot> mTextures;
    std::vector<PropertyId> mCopies;
    std::vector<std::string> mKeywords;
    mutable std::map<ProgramKey, std::unique_ptr<ShaderProgram>> mPrograms;
};

/// Keywords that are on for every material.
void SetGlobalKeyword(const std::string& keyword, bool on);
bool HasGlobalKeyword(const std::string& keyword);
const std::vector<std::string>& AllGlobalKeywords();
/// Changes whenever one of them is switched.
unsigned GlobalKeywordVersion();

}  // namespace engine
