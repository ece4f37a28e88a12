#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace client {

/// A part of a character that gets a material of its own.
enum class SkinMeshRenderBindType { Hair, Face, Body, OtherOne, OtherTwo };
BOOST_DESCRIBE_ENUM(SkinMeshRenderBindType, Hair, Face, Body, OtherOne, OtherTwo)

struct SkinMeshRenderBindBase {
    SkinMeshRenderBindType type = SkinMeshRenderBindType::Hair;
    /// The renderer of the part. If both are set, the first counts.
    engine::Ref<engine::SkinnedMeshRenderer> mesh;
    engine::Ref<engine::MeshRenderer> meshRenderer;

    engine::Ref<engine::Renderer> Renderer() const;
    BOOST_DESCRIBE_CLASS(SkinMeshRenderBindBase, (), (type, mesh, meshRenderer), (), ())
};

/// On the root of a character's template: which renderers are its parts. Characters that share a template differ in the
/// materials that it puts on them, and which it holds for as long as it lives.
class SkinMeshRenderBind : public engine::Component {
public:
    /// The names of the materials, by the numbers of the types. A part with an empty name keeps what it has.
    using Names = std::array<std::string, 5>;

    bool IsLoad(const Names& names) const;
    /// Calls back once, when all have come or failed.
    void StartLoad(const Names& names, std::function<void()> done);

    std::vector<SkinMeshRenderBindBase> skinMeshList;

private:
    void PutOn(const SkinMeshRenderBindBase& part, const std::string& path,
               const std::shared_ptr<engine::Asset>& asset) const;

    bool isLoad = false;
    int loadCount = 0;
    std::vector<LoadTicket> mLoads;

    BOOST_DESCRIBE_CLASS(SkinMeshRenderBind, (Component), (skinMeshList), (), ())
};

}  // namespace client
