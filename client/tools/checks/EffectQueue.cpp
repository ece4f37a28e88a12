/*
 * Feeds the ParticleCheckReport on the same node. OnCreate puts the file name of each effect into
 * its list; when the report begins one, ShowNext finds the effect by that name and puts an
 * instance below this node. Both sides build the name with FileOf, which is why they match.
 */
#include "client/tools/checks/EffectQueue.h"

#include "client/tables/Table.h"
#include "client/tools/checks/ParticleCheckReport.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace client {
namespace {

std::string FileOf(const engine::Template& effect) {
    return std::string(engine::ResourceFolder) + effect.AssetName();
}

}  // namespace

void EffectQueue::OnCreate() {
    // A table that already has rows is left as it is.
    if (dictionary && Table::Dictionary.Rows().empty()) Table::Dictionary.Parse(dictionary->Text());
    const auto report = GetNode().Get<ParticleCheckReport>();
    // Effects that could not be loaded are in the log already.
    std::erase(effects, nullptr);
    for (const auto& effect : effects) report->psFileList.push_back(FileOf(*effect));
}

void EffectQueue::OnEnable() {
    GetNode().Get<ParticleCheckReport>()->onNextEffect.Add(this, [this] { ShowNext(); });
}

void EffectQueue::OnDisable() {
    if (const auto report = GetNode().Get<ParticleCheckReport>()) report->onNextEffect.Remove(this);
}

void EffectQueue::ShowNext() {
    const auto report = GetNode().Get<ParticleCheckReport>();
    const auto next =
        std::ranges::find(effects, report->EffectName, [](const auto& effect) { return FileOf(*effect); });
    // Once it is in goPs, the report destroys the instance before the next effect. Without a match
    // goPs stays unchanged.
    if (next != effects.end()) report->goPs = engine::Instantiate((*next)->Root(), &GetNode());
}

}  // namespace client
