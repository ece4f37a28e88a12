#pragma once

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

class Texture;

/// A shader property by name. Making one looks the name up; keep it where that counts.
class PropertyId {
public:
    PropertyId(std::string_view name);
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
    const std::string& Name() const;
    auto operator<=>(const PropertyId&) const = default;

private:
    int mIndex;
};

using PropertyValue = std::variant<float, glm::vec4, glm::mat4, std::shared_ptr<Texture>>;

/// Values for shader properties: those of a material, of one renderer, or of all shaders.
class PropertySet {
public:
    virtual ~PropertySet() = default;

    void SetFloat(PropertyId id, float value) { Set(id, value); }
    void SetVector(PropertyId id, glm::vec4 value) { Set(id, value); }
    void SetColor(PropertyId id, Color value) { Set(id, glm::vec4(value)); }
    void SetMatrix(PropertyId id, const glm::mat4& value) { Set(id, value); }
    void SetTexture(PropertyId id, std::shared_ptr<Texture> value) { Set(id, std::move(value)); }
    void SetTextureScale(PropertyId texture, glm::vec2 scale);
    void SetTextureOffset(PropertyId texture, glm::vec2 offset);
    void Set(PropertyId id, PropertyValue value);
    void Remove(PropertyId id);
    void Clear();

    // Missing values, and values of another kind, read as zero or null.

    float GetFloat(PropertyId id) const;
    glm::vec4 GetVector(PropertyId id) const;
    Color GetColor(PropertyId id) const;
    std::shared_ptr<Texture> GetTexture(PropertyId id) const;
    glm::vec2 GetTextureScale(PropertyId texture) const;
    glm::vec2 GetTextureOffset(PropertyId texture) const;

    /// Only what was set here.
    const PropertyValue* FindOwn(PropertyId id) const;
    bool IsEmpty() const { return mRows.empty(); }
    /// Never the same for two different contents.
    unsigned Version() const { return mVersion; }

protected:
    /// Where to look for what is not set here.
    virtual const PropertySet* Defaults() const { return nullptr; }
    const PropertyValue* Find(PropertyId id) const;
    void MarkChanged();

private:
    struct Row {
        PropertyId id;
        PropertyValue value;
    };
    glm::vec4 ScaleAndOffset(PropertyId texture) const;

    std::vector<Row>::const_iterator Place(PropertyId id) const;

    /// In the order of the ids.
    std::vector<Row> mRows;
    unsigned mVersion = 0;
};

/// Reaches every shader whose material does not set the name itself.
PropertySet& GlobalProperties();

}  // namespace engine
