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

/// Keeps shaders loaded.
class Shaders : public engine::Component {
public:
    std::vector<std::shared_ptr<engine::Shader>> AutoShaders;

private:
    BOOST_DESCRIBE_CLASS(Shaders, (Component), (AutoShaders), (), ())
};

}  // namespace client
