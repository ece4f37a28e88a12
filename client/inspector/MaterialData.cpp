/*
 * Supplies the material viewer with the shaders to choose from and the properties to show for each
 * shader. Instance loads the record once from the content, and OnEnable fills empty lists from the
 * built-in JSON and makes the property ids. GetPropertyData relies on those ids and keeps its
 * result for each shader. The remaining functions collect shader names from files for writing such
 * a record.
 */
#include "client/inspector/MaterialData.h"

#include <algorithm>
#include <fstream>

#include "client/resources/AssetFile.h"
#include "engine/base/Text.h"
#include "engine/object/Template.h"
#include "engine/render/Material.h"

namespace client {
namespace {

/// Properties of the engine's own shaders.
constexpr std::string_view jsonData = R"({"MaterialData": {
    "propertyDatas": [
        {"propertyName": "_Color"},
        {"propertyName": "_MainTex", "propertyType": "Texture"},
        {"propertyName": "_LightMap", "propertyType": "Texture"},
        {"propertyName": "_TopColor"},
        {"propertyName": "_HorizonColor"},
        {"propertyName": "_GroundColor"},
        {"propertyName": "_SrcBlend", "propertyType": "Float"},
        {"propertyName": "_DstBlend", "propertyType": "Float"},
        {"propertyName": "_Cutoff", "propertyType": "Float"}
    ],
    "shaderNames": ["Lit", "Unlit", "Blended", "Mask", "Sky"]
}})";

}  // namespace

MaterialData& MaterialData::Instance() {
    static std::shared_ptr<MaterialData> instance;
    if (!instance) {
        // The cast gives null for a missing record as well as for one of another class. Both lead
        // to an empty record, which OnEnable then fills.
        instance = std::dynamic_pointer_cast<MaterialData>(ReadAsset("Material/MaterialData.asset"));
        if (!instance) instance = std::make_shared<MaterialData>();
        instance->OnEnable();
    }
    return *instance;
}

void MaterialData::OnEnable() {
    // Each list is filled on its own: a record that names shaders but no properties keeps its
    // names and gets only the built-in properties.
    if (propertyDatas.empty() || shaderNames.empty()) {
        const auto own = std::dynamic_pointer_cast<MaterialData>(engine::ReadRecord(jsonData, "MaterialData", {}));
        if (propertyDatas.empty()) propertyDatas = own->propertyDatas;
        if (shaderNames.empty()) shaderNames = own->shaderNames;
    }
    // The id is not among the described members, so reading a record does not set it. This has to
    // run before HasProperty is asked with it.
    for (PropertyData& property : propertyDatas) property.propertyId = property.propertyName;
}

std::shared_ptr<engine::Shader> MaterialData::FindShader(const std::string& name) {
    // Built-in shaders come first, so an asset of the same name is not looked for.
    auto shader = engine::Shader::BuiltIn(name);
    return shader ? shader : std::dynamic_pointer_cast<engine::Shader>(ReadAsset(name));
}

const std::vector<MaterialData::PropertyData>* MaterialData::GetPropertyData(const engine::Material& material) {
    if (!material.GetShader()) return nullptr;
    // Only a new shader has its list filled. Entries of a std::map stay in place when others are
    // added, so callers may keep the returned pointer. No matching property gives an empty list,
    // not null.
    const auto [place, isNew] = propertyMap.try_emplace(material.GetShader());
    if (isNew)
        std::ranges::copy_if(propertyDatas, std::back_inserter(place->second),
                             [&](const PropertyData& property) { return material.HasProperty(property.propertyId); });
    return &place->second;
}

void MaterialData::GetShaderNamesRecursively(const std::filesystem::path& path, std::set<std::string>& results) {
    if (std::filesystem::is_regular_file(path) && path.extension() == ".shader")
        ParseShaderNameInEditor(path, results);
    else if (std::filesystem::is_directory(path))
        for (const auto& entry : std::filesystem::directory_iterator(path))
            GetShaderNamesRecursively(entry.path(), results);
}

void MaterialData::ParseShaderNameInEditor(const std::filesystem::path& path, std::set<std::string>& results) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (!engine::Lower(engine::Trimmed(line)).starts_with("shader")) continue;
        // In `Shader "A/B"` the quotes are at 7 and 11, so 3 characters from 8 on are taken: A/B.
        // With one quote or none, both searches give the same result and nothing is added.
        const auto first = line.find('"'), last = line.rfind('"');
        if (first != last) results.insert(line.substr(first + 1, last - first - 1));
        // The search ends at the first such line, even if it held no name.
        return;
    }
}

bool MaterialData::ContainsProperty(const std::vector<PropertyData>& list, const std::string& propertyName) {
    return std::ranges::any_of(list, [&](const PropertyData& one) { return one.propertyName == propertyName; });
}

}  // namespace client
