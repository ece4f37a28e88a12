#pragma once

#include <memory>
#include <vector>

#include "engine/object/Component.h"
#include "engine/render/Shader.h"

namespace client {

/// Names that the shaders of characters share with the code.
namespace ShaderDefine {
inline constexpr const char *AddColorShaderName = "_AddColor", *AddColorPowerShaderName = "_AddColorPower",
                            *MainColorShaderName = "_Color", *ShelterName = "_shelter",
                            *DefaultShaderName = "ZazudIduviz/Character/skin_shelter";
}

/// Shaders that are needed together, as a data asset.
class ShaderVariantCollection : public engine::DataRecord {
public:
    std::vector<std::shared_ptr<engine::Shader>> shaders;

private:
    BOOST_DESCRIBE_CLASS(ShaderVariantCollection, (DataRecord), (shaders), (), ())
};

/// Keeps shaders loaded.
class Shaders : public engine::Component {
public:
    std::vector<std::shared_ptr<engine::Shader>> AutoShaders;
    std::shared_ptr<ShaderVariantCollection> collection;
    std::vector<std::shared_ptr<ShaderVariantCollection>> svcs;

private:
    BOOST_DESCRIBE_CLASS(Shaders, (Component), (AutoShaders, collection, svcs), (), ())
};

}  // namespace client
