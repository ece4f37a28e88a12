#pragma once

#include "engine/render/ShadowMapPass.h"

namespace client {

/// The shadows that characters throw on themselves.
class PerObjectShadowCasterPass : public engine::ShadowMapPass {
public:
    PerObjectShadowCasterPass() : ShadowMapPass("PerObject Shadowmap", "_PerObject") {}
    /// False when this camera wants no such shadows, or sees nobody who throws one.
    bool Setup(const engine::RenderingData& data);
};

}  // namespace client
