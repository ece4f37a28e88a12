/*
 * Lets sprite effects with the same batch name, layer and material share one renderer. An effect
 * finds its sprite in Begin, joins a batch in its first living frame and leaves it when its life
 * ends or it goes away. Joining and leaving only change a group's list and mark its mesh stale;
 * the batch rebuilds that mesh in OnLate and then writes the colours. An effect's place in the
 * list is also the number of its colour, so list, mesh and colours must keep the same order.
 */
#include "client/render/SpriteEffects.h"

#include "client/core/Logger.h"
#include "client/render/BatchedMesh.h"
#include "engine/math/Space.h"
#include "engine/object/Layers.h"
#include "engine/object/Node.h"
#include "engine/object/World.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Texture.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetAtlas.h"

namespace client {
namespace {

/// As many colours as shaders of sprites hold; further sprites keep whatever their vertices say.
const std::vector<engine::PropertyId>& ColorNames() {
    // Built once, because OnLate looks these names up for each effect in every frame.
    static const std::vector<engine::PropertyId> names = [] {
        std::vector<engine::PropertyId> all;
        for (int i = 0; i < 128; ++i) all.emplace_back("_Colors" + std::to_string(i));
        return all;
    }();
    return names;
}

}  // namespace

void SpriteEffect::Begin() {
    EffectLife::BeginLife();
    const engine::WidgetSpriteData* sprite = mAtlas ? mAtlas->GetSprite(mSpriteName) : nullptr;
    mMaterial = sprite && mAtlas->texture ? mAtlas->spriteMaterial : nullptr;
    // The null material also makes OnFrame return at once, so such an effect never joins a batch.
    if (!mMaterial)
        return Logger::Error("{0}: the atlas has no sprite {1}, or no material", Description(), mSpriteName);
    const auto width = static_cast<float>(mAtlas->texture->Width()),
               height = static_cast<float>(mAtlas->texture->Height());
    // The atlas counts y from the top, the texture from the bottom: a sprite 64 high at y 0 in a
    // texture 256 high starts at (256 - 64 - 0) / 256 = 0.75.
    mUvs = {sprite->x / width, (height - sprite->height - sprite->y) / height, sprite->width / width,
            sprite->height / height};
}

void SpriteEffect::Join() {
    mBatch = BatchedEffectRender::Instance(BatchName());
    // Remembered because layer and material are the key of the group: Leave must find the same one
    // even if the node has changed its layer since.
    mLayer = GetNode().Layer();
    mBatch->Add(mLayer, mMaterial, *this);
}

void SpriteEffect::Leave() {
    // Emptying mBatch first makes a second call harmless, as when an effect ends and is then
    // disabled or destroyed.
    if (const auto batch = std::exchange(mBatch, nullptr)) batch->Remove(mLayer, mMaterial, *this);
}

void SpriteEffect::OnFrame() {
    if (!mMaterial) return;
    const Stage stage = Advance();
    // A looping effect keeps its place in the batch, which spares a rebuild for each round.
    if (stage == Stage::Over && !Loop) Leave();
    if (stage != Stage::Living) return;
    if (!mBatch) Join();
    engine::Node& node = GetNode();
    node.SetLocalRotation(node.LocalRotation() * engine::FromAxis(engine::Time().delta * RotationSpeed, {0, 1, 0}));
    Apply(Progress());
}

void PlaneEffect::AddTo(BatchedMesh& mesh) {
    mesh.AddSquare(GetNode(), glm::vec2(0.5f), 0, mUvs);
}

void MeshEffect::AddTo(BatchedMesh& mesh) {
    static const engine::MeshData nothing;
    const auto own = GetNode().Get<engine::MeshRenderer>();
    // Without a mesh it still adds an empty one, so each effect in the list makes its call.
    mesh.AddMesh(GetNode(), own && own->mesh ? own->mesh->Data() : nothing, mUvs);
}

void MeshEffect::Join() {
    SpriteEffect::Join();
    // The batch draws the mesh from now on. The renderer is kept, since AddTo reads the mesh from
    // it at every rebuild.
    if (const auto own = GetNode().Get<engine::MeshRenderer>()) own->SetEnabled(false);
}

BatchedEffectRender& BatchedEffectRender::Instance(const std::string& name) {
    engine::Ref<BatchedEffectRender>& instance = sInstances[name];
    // Tests the component and not the map entry, so a name whose component is gone gets a new one.
    if (!instance) instance = engine::NewNode(name)->Add<BatchedEffectRender>();
    return *instance;
}

void BatchedEffectRender::Add(int layer, const std::shared_ptr<engine::Material>& material, SpriteEffect& effect) {
    Group& group = mGroups[{layer, material}];
    group.effects.push_back(&effect);
    group.needUpdateMesh = true;
}

void BatchedEffectRender::Remove(int layer, const std::shared_ptr<engine::Material>& material, SpriteEffect& effect) {
    Group& group = mGroups[{layer, material}];
    // Those behind it move down by one and so change their colour numbers, which is why the mesh
    // must be built again.
    std::erase(group.effects, engine::Ref<SpriteEffect>(effect));
    group.needUpdateMesh = true;
}

void BatchedEffectRender::Rebuild(int layer, const std::shared_ptr<engine::Material>& material, Group& group) {
    if (!group.renderer) {
        const auto node = engine::NewNode(engine::LayerName(layer) + "_" + material->AssetName(), GetNode());
        node->SetLayer(layer);
        group.renderer = node->Add<engine::SkinnedMeshRenderer>();
        WearOnBatch(group.renderer, material);
    }
    // Must come before the mesh is filled: a gap in the list would shift the colours against the
    // mesh.
    std::erase_if(group.effects, [](const auto& effect) { return !effect; });
    BatchedMesh mesh(*group.renderer);
    for (const auto& effect : group.effects) effect->AddTo(mesh);
    group.needUpdateMesh = false;
}

void BatchedEffectRender::OnLate() {
    for (auto& [key, group] : mGroups) {
        // Comes first because it also makes the renderer that the next line uses; a new group
        // starts out stale.
        if (group.needUpdateMesh) Rebuild(key.first, key.second, group);
        if (group.effects.empty() || !group.renderer->SharedMaterial()) continue;
        const auto material = group.renderer->OwnMaterial();
        const std::size_t count = std::min(group.effects.size(), ColorNames().size());
        // With 130 effects the last two get no colour here. An effect that is gone since the last
        // rebuild is skipped but keeps its number, so the others still match the mesh.
        for (std::size_t i = 0; i < count; ++i)
            if (group.effects[i]) material->SetColor(ColorNames()[i], group.effects[i]->CurrentColor());
    }
}

}  // namespace client
