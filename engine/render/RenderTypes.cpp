/*
 * Makes the rendering types known by name and teaches the asset system to read pictures, cubes,
 * shaders, materials, models, meshes and volume profiles. A loader gives back a PreparedAsset:
 * work done beforehand, a function that finishes the asset and may ask an AssetSource for others,
 * and the names of files to load first. The JSON readers log unknown names and go on, but throw on
 * values of a wrong shape.
 */
#include "engine/render/RenderTypes.h"

#include <boost/describe/enum_from_string.hpp>
#include <nlohmann/json.hpp>

#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/ForwardRenderer.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshCollider.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/PostEffects.h"
#include "engine/render/Renderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteMask.h"
#include "engine/render/Texture.h"
#include "engine/render/Tonemapping.h"
#include "engine/render/TrailRenderer.h"
#include "engine/render/VideoPlayer.h"
#include "engine/render/WarmUp.h"

namespace engine {
namespace {

// The picture is decoded here, and only the texture is made in the returned function. A file that
// can't be read gives an empty result.
PreparedAsset PreparePicture(const AssetFile& file) {
    auto picture = ReadPicture(file.bytes, file.name);
    if (!picture) return {};
    // The function is mutable because it moves the pixels into the texture, so it can do its work
    // only once.
    return {[picture = std::move(*picture)](const AssetSource&) mutable {
                auto texture = std::make_shared<Texture>(std::move(picture), true);
                // Uploads it now, and not in the frame that shows it first.
                texture->DriverName();
                return texture;
            },
            {}};
}

// Null means that there is no source, no such asset, or one that isn't a texture. It is logged
// here, and callers only have to cope with the null.
std::shared_ptr<Texture> FindTexture(const std::string& name, const std::string& file, const AssetSource& assets) {
    auto texture = std::dynamic_pointer_cast<Texture>(assets ? assets(name, typeid(Texture)) : nullptr);
    if (!texture) LogError(file + ": there is no texture " + name);
    return texture;
}

/// {"right": "Sky/Right.png", "left": …, "top": …, "bottom": …, "front": …, "back": …}: a cube for `samplerCube`.
std::shared_ptr<Asset> ReadCube(const std::shared_ptr<const Json>& json, const std::string& file,
                                const AssetSource& assets) {
    std::array<Picture, 6> sides;
    // The position of a name is the index of its side in the array that the texture receives, so
    // the order must stay.
    constexpr std::array names = {"right", "left", "top", "bottom", "front", "back"};
    for (std::size_t i = 0; i < sides.size(); ++i) {
        const auto texture = FindTexture(json->value(names[i], ""), file, assets);
        if (!texture) return nullptr;
        sides[i] = texture->Read();
        // Both sides are compared with the width of the first picture, which also checks that the
        // first is square. After one of 256 x 256, a picture of 256 x 128 throws.
        if (sides[i].width != sides[0].width || sides[i].height != sides[0].width)
            throw std::runtime_error(std::string(names[i]) + ": the sides of a cube are squares of one size");
    }
    return std::make_shared<Texture>(sides);
}

/// A number, up to four numbers, a picture, or {"picture": "…", "wrap": "Clamp"}, which holds for all that show it.
PropertyValue ReadProperty(const Json& json, const std::string& file, const AssetSource& assets) {
    if (json.is_number()) return json.get<float>();
    if (json.is_string()) return FindTexture(json, file, assets);
    if (json.is_object()) {
        // A missing "picture" throws, unlike a missing "wrap", which is logged below and leaves
        // the texture's wrap as it was.
        const auto texture = FindTexture(json.at("picture"), file, assets);
        const std::string wrap = json.value("wrap", "");
        TextureWrap known{};
        if (!boost::describe::enum_from_string(wrap.c_str(), known))
            LogError(file + ": no picture ends with \"" + wrap + "\"");
        else if (texture)
            texture->SetWrap(known);
        return texture;
    }
    // What isn't given stays at these values: [0.5, 0.2, 0.1] becomes (0.5, 0.2, 0.1, 1), an
    // opaque colour, and [2] becomes (2, 0, 0, 1).
    glm::vec4 vector(0, 0, 0, 1);
    if (!json.is_array() || json.empty() || json.size() > 4)
        throw std::runtime_error("a property is a number, up to four numbers or a texture");
    for (std::size_t i = 0; i < json.size(); ++i) vector[int(i)] = json[i].get<float>();
    return vector;
}

/// {"shader": "Shader/Lit.shader", "queue": 2500, "keywords": […], "properties": {"_Color": […], "_MainTex": "…"}}; a
/// shader without a folder is one of the engine's own.
std::shared_ptr<Asset> ReadMaterial(const std::shared_ptr<const Json>& json, const std::string& file,
                                    const AssetSource& assets) {
    constexpr std::string_view fields[] = {"shader", "queue", "keywords", "properties"};
    // A misspelt field would otherwise go unnoticed, since the reads below fall back to defaults.
    for (const auto& [field, value] : json->items())
        if (std::ranges::find(fields, field) == std::end(fields)) LogError(file + ": there is no field " + field);
    const std::string name = json->value("shader", "");
    // The engine's own shaders come first; only a name unknown there is looked up among the
    // assets. If neither has it, the material is still made, with a null shader.
    auto shader = Shader::BuiltIn(name);
    if (!shader && assets) shader = std::dynamic_pointer_cast<Shader>(assets(name, typeid(Shader)));
    if (!shader) LogError(file + ": there is no shader " + name);
    auto material = std::make_shared<Material>(shader);
    material->SetQueue(json->value("queue", -1));
    for (const Json& keyword : json->value("keywords", Json::array())) material->SetKeyword(keyword, true);
    // A named copy, because items() only refers to its object and a temporary would be gone during
    // the loop.
    const Json properties = json->value("properties", Json::object());
    for (const auto& [property, value] : properties.items()) {
        // The code may use what the head of the shader does not declare, such as the tiling `_MainTex_ST`.
        if (shader && !material->HasProperty(property) && !shader->Mentions(property))
            LogError(file + ": the shader " + name + " has no property " + property);
        // Set even when the check above has complained. A value that ReadProperty refuses throws,
        // and then the whole material fails.
        material->Set(property, ReadProperty(value, file, assets));
    }
    return material;
}

// Fills the parameters of one component in place. Unknown names are logged and skipped.
void ReadComponent(VolumeComponent& component, const Json& values, const std::string& place) {
    const auto parameters = component.Parameters();
    for (const auto& [name, value] : values.items()) {
        const auto row = std::ranges::find(parameters, std::string_view(name), &NamedParameter::name);
        if (row == parameters.end()) {
            LogError(place + " has no parameter " + name);
            continue;
        }
        VolumeParameterBase& parameter = *row->parameter;
        // ReadValue writes straight to the parameter's address, and its result decides whether the
        // parameter overrides. A value that can't be read thus doesn't take effect.
        parameter.overrideState = ReadValue(value, parameter.Type(), parameter.Address(), place + "." + name);
        // The direct write went past Override, so a clamped parameter now takes its value once
        // more through it.
        if (auto* clamped = dynamic_cast<ClampedParameter*>(&parameter); clamped && clamped->overrideState)
            clamped->Override(clamped->value);
    }
}

/// {"Tonemapping": {"mode": "ACES"}}: what is given overrides. What is wrong is left out, and the rest works.
std::shared_ptr<Asset> ReadProfile(const std::shared_ptr<const Json>& json, const std::string& file,
                                   const AssetSource&) {
    auto profile = std::make_shared<VolumeProfile>();
    for (const auto& [type, values] : json->items()) {
        const TypeInfo* info = Types::All().Find(type);
        // The type must be registered, be one that can be made as an asset, and be a volume
        // component; otherwise its entry is skipped.
        const auto component =
            info && info->makeAsset ? std::dynamic_pointer_cast<VolumeComponent>(info->makeAsset()) : nullptr;
        if (!component) {
            LogError(file + ": there is no volume component " + type);
            continue;
        }
        // Must come before the reading, so that only the parameters named in the file override.
        component->SetAllOverrides(false);
        ReadComponent(*component, values, file + ": " + type);
        profile->components.push_back(component);
    }
    return profile;
}

PreparedAsset PrepareModel(const AssetFile& file) {
    // Model::Prepare runs now, while the file's bytes are at hand; what it returns makes the model
    // later.
    return {[make = Model::Prepare(file.bytes, file.name)](const AssetSource&) { return make(); }, {}};
}

/// The first mesh of a model, which is loaded before.
PreparedAsset PrepareMesh(const AssetFile& file) {
    // The bytes aren't used: the mesh is taken from the model of the same name, which is listed
    // below as a file to load first. No model gives null, while a model without meshes is an
    // error.
    return {[name = file.name](const AssetSource& assets) -> std::shared_ptr<Asset> {
                const auto model = std::dynamic_pointer_cast<Model>(assets(name, typeid(Model)));
                if (!model) return nullptr;
                if (model->meshes.empty()) throw std::runtime_error("there is no mesh");
                return model->meshes.front();
            },
            {file.name}};
}

}  // namespace

// The names given here are those that files use; ReadProfile, for one, finds "Tonemapping" through
// this registry. A type that is left out can't be found there.
void RegisterRenderTypes(Types& types) {
    // Nested enumerations get their full name, since plain ones would clash: both Camera and Light
    // have a Kind.
    types.Add<Camera::Kind>("Camera.Kind");
    types.Add<Camera::Clear>("Camera.Clear");
    types.Add<Camera::Path>("Camera.Path");
    types.Add<Camera>();
    types.Add<CameraSkybox>();
    types.Add<CameraType>();
    types.Add<CameraResolutionType>();
    types.Add<Antialiasing>();
    types.Add<CameraPipelineData>();
    types.Add<Light::Kind>("Light.Kind");
    types.Add<Light::Shadows>("Light.Shadows");
    types.Add<Light::Importance>("Light.Importance");
    types.Add<Light>();
    types.Add<Halo>();
    types.Add<LightMaps>();
    types.Add<Collider>();
    types.Add<MeshCollider>();
    types.Add<SceneSky>();
    types.Add<MaskInteraction>();
    types.Add<ShadowCasting>();
    types.Add<LightProbes>();
    types.Add<ReflectionProbes>();
    types.Add<MotionVectors>();
    types.Add<Renderer>();
    types.Add<MeshRenderer>();
    types.Add<SkinnedMeshRenderer>();
    types.Add<Sprite>();
    types.Add<SpriteMask>();
    types.Add<EmitterKind>();
    types.Add<ParticleScaling>();
    types.Add<EmitterShape>();
    types.Add<ParticleSystem>();
    types.Add<TrailRenderer>();
    types.Add<CompareFunction>();
    types.Add<StencilOperation>();
    types.Add<VideoPlayer::Source>("VideoPlayer.Source");
    types.Add<VideoPlayer::RenderMode>("VideoPlayer.RenderMode");
    types.Add<VideoPlayer::AspectRatio>("VideoPlayer.AspectRatio");
    types.Add<VideoPlayer::AudioOutput>("VideoPlayer.AudioOutput");
    types.Add<VideoPlayer>();
    types.Add<ForwardRendererConfig>();
    types.Add<Volume>();
    // A new volume component has to be added to this group before a .volume file can name it.
    types.Add<VolumeComponent>();
    types.Add<TonemappingMode>();
    types.Add<Tonemapping>();
    types.Add<RadialBlurQuality>();
    types.Add<RadialBlur>();
    types.Add<Distortion>();
    types.Add<Bloom>();
    types.Add<DepthOfFieldMode>();
    types.Add<DepthOfField>();
    types.Add<ColorAdjustments>();
}

void RegisterRenderAssets(AssetKinds& kinds) {
    // Pictures and cubes are one kind, as both become a Texture, and the ending picks the reader.
    // It is compared exactly, so only a lower-case ".cube" is read as JSON.
    kinds.Add(typeid(Texture), {".png", ".jpg", ".jpeg", ".cube"}, [cube = JsonReader(ReadCube)](AssetFile file) {
        return file.name.ends_with(".cube") ? cube(std::move(file)) : PreparePicture(file);
    });
    kinds.Add(typeid(Shader), {".shader"}, [](AssetFile file) -> PreparedAsset {
        // The function keeps the file itself, because the shader is parsed only when it is called
        // and needs the bytes then.
        return {[file = std::move(file)](const AssetSource&) { return Shader::Parse(file.bytes, file.name); }, {}};
    });
    kinds.Add(typeid(Material), {".mat"}, JsonReader(ReadMaterial));
    kinds.Add(typeid(Model), {".glb", ".gltf"}, PrepareModel);
    // No ending belongs to meshes: they are asked for by type, under the name of a model file.
    kinds.Add(typeid(Mesh), {}, PrepareMesh);
    kinds.Add(typeid(VolumeProfile), {".volume"}, JsonReader(ReadProfile));
    RegisterWarmUps(kinds);
}

}  // namespace engine
