/*
 * Makes missing shader programs ahead of drawing, in small steps. WarmUpLater wraps a list of
 * surfaces in an operation that handles one surface per Advance, while RegisterWarmUps gives loads
 * a function for templates and one for materials that stop at the first program made and report
 * true. Both ways go through WarmUpNext, which asks IsWarm first.
 */
#include "engine/render/WarmUp.h"

#include <algorithm>
#include <utility>

#include "engine/asset/AssetKinds.h"
#include "engine/object/Node.h"
#include "engine/object/Template.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Renderer.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

// A surface without a material counts as warm, so empty slots are passed over.
bool IsWarm(const Surface& surface) {
    return !surface.material || !surface.material->ColdPass(surface.form, surface.keywords);
}

/// Makes one program; false when none is missing.
bool WarmUpNext(const Surface& surface) {
    if (IsWarm(surface)) return false;
    // The extra keywords go on a copy, so the shared material keeps its own.
    Material worn = *surface.material;
    for (const std::string& keyword : surface.keywords) worn.SetKeyword(keyword, true);
    return RenderPipeline::Current().Context().WarmUpNext(worn, surface.form);
}

class WarmingUp : public Operation {
public:
    // Dropping warm surfaces already here completes an operation without work, and WarmUpLater
    // then does not hand it to the loop.
    explicit WarmingUp(std::vector<Surface> surfaces) : mSurfaces(std::move(surfaces)) { DropWarmOnes(); }

    void Finish() override {
        while (!IsDone()) Advance();
    }
    bool Advance() override {
        // The surface stays at the back until IsWarm says so; one with several cold passes takes
        // several steps.
        if (!mSurfaces.empty()) WarmUpNext(mSurfaces.back());
        DropWarmOnes();
        return IsDone();
    }

private:
    void DropWarmOnes() {
        while (!mSurfaces.empty() && IsWarm(mSurfaces.back())) mSurfaces.pop_back();
        if (mSurfaces.empty()) Complete();
    }

    std::vector<Surface> mSurfaces;
};

/// A material that has just been loaded, also with the keywords of effects between widgets.
bool WarmUpLoaded(const std::shared_ptr<const Material>& material, VertexForm form) {
    // Tried in this order, from the start on each call; sets that are warm by then are passed
    // over.
    static const std::vector<std::string> inPanels[] = {{}, {"_UICLIP"}, {"_UICLIP", "_UIBLEND"}};
    return std::ranges::any_of(inPanels, [&](const auto& more) { return WarmUpNext({material, form, more}); });
}

bool WarmUpTemplate(const Template& loaded) {
    for (const Node* root : loaded.Roots())
        for (const Ref<Renderer> renderer : root->GetAllBelow<Renderer>(Search::All))
            for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
                if (WarmUpLoaded(renderer->SharedMaterial(slot), renderer->Vertices())) return true;
    return false;
}

/// Nothing wears it yet. Where its shader has only come with bones or particles so far, it will do so again.
bool WarmUpMaterial(const std::shared_ptr<const Material>& loaded) {
    // If Skinned is warm and Plain is cold, nothing is made. If all three are cold, or Plain is
    // warm already, the keyword sets are tried for Plain.
    const auto isWarm = [&](VertexForm form) { return IsWarm({loaded, form}); };
    const bool isForOthers = isWarm(VertexForm::Skinned) || isWarm(VertexForm::Facing);
    return (!isForOthers || isWarm(VertexForm::Plain)) && WarmUpLoaded(loaded, VertexForm::Plain);
}

}  // namespace

std::shared_ptr<Operation> WarmUpLater(std::vector<Surface> surfaces) {
    const auto operation = std::make_shared<WarmingUp>(std::move(surfaces));
    if (!operation->IsDone()) Loop::Current().FinishLater(operation);
    return operation;
}

void RegisterWarmUps(AssetKinds& kinds) {
    kinds.AddWarmUp(typeid(Template), [](const std::shared_ptr<const Asset>& asset) {
        return WarmUpTemplate(dynamic_cast<const Template&>(*asset));
    });
    kinds.AddWarmUp(typeid(Material), [](const std::shared_ptr<const Asset>& asset) {
        return WarmUpMaterial(std::dynamic_pointer_cast<const Material>(asset));
    });
}

}  // namespace engine
