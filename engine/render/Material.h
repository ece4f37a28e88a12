#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/render/Properties.h"
#include "engine/render/Shader.h"

namespace engine {

/// A shader with values for its properties. Renderers share it; see Renderer::OwnMaterial for changing one of them
/// only.
class Material : public Asset, public PropertySet {
public:
    /// Without a shader everything drawn with it shows the error colour.
    explicit Material(std::shared_ptr<Shader> shader = nullptr) : mShader(std::move(shader)) {}

    const std::shared_ptr<Shader>& GetShader() const { return mShader; }
    /// The values stay, also those that the new shader does not know.
    void SetShader(std::shared_ptr<Shader> shader);

    int Queue() const {
        if (mQueue >= 0) return mQueue;
        return mShader ? mShader->Queue() : 0;
    }
    /// A negative one stands for that of the shader.
    void SetQueue(int queue) { mQueue = queue; }

    /// Whether the shader declares it or the material sets it.
    bool HasProperty(PropertyId id) const;

    void SetKeyword(const std::string& keyword, bool on);
    bool HasKeyword(std::string_view keyword) const;
    const std::vector<std::string>& Keywords() const { return mKeywords; }
    /// Its own keywords and the global ones, as bits of the shader.
    KeywordBits ActiveKeywords() const;

    void SetPassEnabled(const std::string& tag, bool enabled);
    bool IsPassEnabled(std::string_view tag) const;
    /// The first pass whose program is not compiled yet, so that its first draw would hold up a frame. It may get more
    /// keywords until then.
    std::optional<int> ColdPass(VertexForm form, const std::vector<std::string>& more = {}) const;

protected:
    const PropertySet* Defaults() const override { return mShader ? &mShader->Defaults() : nullptr; }

private:
    std::shared_ptr<Shader> mShader;
    int mQueue = -1;
    std::vector<std::string> mKeywords;
    std::vector<std::string> mDisabledPasses;
    mutable KeywordBits mKeywordBits = 0;
    mutable unsigned mKeywordVersion = 0;
};

}  // namespace engine
