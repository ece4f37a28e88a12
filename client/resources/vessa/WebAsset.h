#pragma once

#include "client/resources/vessa/Asset.h"

namespace engine {
class WebRequest;
}

namespace client::vessa {

/// An asset whose path is an address: a picture or a clip becomes an asset, a text asset's text and other bytes are
/// kept as they come.
class WebAsset : public Asset {
public:
    void Load() override;
    void Unload() override;
    void Finish() override;
    bool isDone() override;
    float progress() const override;
    std::string error() const override;
    bool IsOutdated() const override { return false; }

private:
    void Take();

    std::shared_ptr<engine::WebRequest> _www;
};

}  // namespace client::vessa
