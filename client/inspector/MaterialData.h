#pragma once

#include <boost/describe.hpp>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/render/Properties.h"

namespace engine {
class Material;
class Shader;
}  // namespace engine

namespace client {

/// Describes shaders to the material viewer: "Material/MaterialData.asset" in the content.
class MaterialData : public engine::DataRecord {
public:
    enum class PropertyType { Color = 0, Vector = 1, Float = 2, Texture = 4 };
    BOOST_DESCRIBE_NESTED_ENUM(PropertyType, Color, Vector, Float, Texture)
    struct PropertyData {
        std::string propertyName;
        PropertyType propertyType = PropertyType::Color;
        /// Made from the name.
        engine::PropertyId propertyId = "";

        BOOST_DESCRIBE_CLASS(PropertyData, (), (propertyName, propertyType), (), ())
    };

    /// All properties that a shader may have. Empty: those of the engine's own shaders.
    std::vector<PropertyData> propertyDatas;
    /// Shaders that a material can be given, named as in material files.
    std::vector<std::string> shaderNames;

    /// Without such a record in the content, it describes the engine's own shaders.
    static MaterialData& Instance();
    static std::shared_ptr<engine::Shader> FindShader(const std::string& name);
    /// The properties that the material has. Null without a shader.
    const std::vector<PropertyData>* GetPropertyData(const engine::Material& material);

    // For those who write the record.

    /// Adds the names of all shaders in a file or below a folder.
    static void GetShaderNamesRecursively(const std::filesystem::path& path, std::set<std::string>& results);
    /// Adds what stands in quotes in the first line that begins with "shader".
    static void ParseShaderNameInEditor(const std::filesystem::path& path, std::set<std::string>& results);
    static bool ContainsProperty(const std::vector<PropertyData>& list, const std::string& propertyName);

private:
    void OnEnable();

    /// Found once for each shader.
    std::map<std::weak_ptr<engine::Shader>, std::vector<PropertyData>, std::owner_less<>> propertyMap;

    BOOST_DESCRIBE_CLASS(MaterialData, (DataRecord), (propertyDatas, shaderNames), (), ())
};

}  // namespace client
