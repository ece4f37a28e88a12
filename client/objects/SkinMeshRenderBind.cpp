/*
 * Loads the materials that a character's parts are to wear and puts them on as they arrive.
 * StartLoad turns names into asset paths and counts them, PutOn dresses one part for each arrival,
 * and the last arrival sets isLoad and calls back. IsLoad compares what the renderers wear with
 * the names asked for.
 */
#include "client/objects/SkinMeshRenderBind.h"

#include "engine/base/Log.h"

namespace client {
namespace {

std::string PathOf(const std::string& name) {
    return "Material/" + name + ".mat";
}

const char* TextOf(bool value) {
    return value ? "True" : "False";
}

}  // namespace

engine::Ref<engine::Renderer> SkinMeshRenderBindBase::Renderer() const {
    if (mesh) return mesh;
    return meshRenderer;
}

bool SkinMeshRenderBind::IsLoad(const Names& names) const {
    // The flag alone does not tell which names were loaded: with Material/a.mat on a part, asking
    // for "b" gives false. A part without a name or a renderer has nothing to compare.
    return isLoad && std::ranges::all_of(skinMeshList, [&](const SkinMeshRenderBindBase& part) {
               const std::string& name = names[static_cast<std::size_t>(part.type)];
               const auto renderer = part.Renderer();
               if (name.empty() || !renderer) return true;
               const auto worn = renderer->SharedMaterial();
               return worn && worn->AssetName().ends_with(PathOf(name));
           });
}

void SkinMeshRenderBind::StartLoad(const Names& names, std::function<void()> done) {
    // All are counted before the first one comes: that may be at once.
    std::vector<std::pair<const SkinMeshRenderBindBase*, std::string>> wanted;
    // The pointers aim into skinMeshList, so the list must stay as it is until the last load has
    // come.
    for (const SkinMeshRenderBindBase& part : skinMeshList)
        if (const std::string& name = names[static_cast<std::size_t>(part.type)]; !name.empty())
            wanted.emplace_back(&part, PathOf(name));
    loadCount = static_cast<int>(wanted.size());
    isLoad = wanted.empty();
    if (isLoad) return done();

    for (const auto& [part, path] : wanted)
        mLoads.emplace_back(path, [this, self = engine::Ref(this), part = part, path = path, done](const auto& asset) {
            // The memory of a character that has gone stays until the frame ends.
            if (!self) return;
            // Comes before the countdown, so that done finds all parts handled; with two materials
            // loadCount goes 2, 1, 0.
            PutOn(*part, path, asset);
            if (--loadCount > 0) return;
            isLoad = true;
            done();
        });
}

void SkinMeshRenderBind::PutOn(const SkinMeshRenderBindBase& part, const std::string& path,
                               const std::shared_ptr<engine::Asset>& asset) const {
    // Null for an asset of another type as well as for none; both end in the error line.
    const auto material = std::dynamic_pointer_cast<engine::Material>(asset);
    if (const auto renderer = part.Renderer(); renderer && material) return renderer->SetSharedMaterial(material);
    engine::LogError("Mesh Load Error name = " + path + "    material == null " + TextOf(!material) +
                     "    pm == null " + TextOf(!part.mesh));
}

}  // namespace client
