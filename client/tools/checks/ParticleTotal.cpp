/*
 * Pairs the number of a text with a function that finds the nodes to count below. OnStart fetches
 * the texts in the order of this table, and OnFrame walks the table again, so an index means the
 * same entry in both. The roots are looked up anew in each frame, so objects that come and go need
 * no bookkeeping here.
 */
#include "client/tools/checks/ParticleTotal.h"

#include "client/core/Game.h"
#include "client/field/RoundFightCamera.h"
#include "client/field/VirCamManager.h"
#include "client/story/TimelineMgr.h"
#include "client/tables/TableHelper.h"
#include "client/ui/UIRootLua.h"
#include "engine/object/World.h"
#include "engine/render/ParticleSystem.h"

namespace client {
namespace {

using engine::Node;
using engine::Ref;

// Holds a plain function pointer, so the lambdas in the table must not capture anything.
struct Source {
    int text;
    std::vector<Ref<Node>> (*roots)();
};

// A missing component gives an empty list, for which OnFrame writes no line at all.
template <class T>
std::vector<Ref<Node>> NodeOf(Ref<T> component) {
    if (!component) return {};
    return {&component->GetNode()};
}

// Without a game the list is empty and the line is left out. In a running game a root that is null
// still makes a list of one, which CountBelow counts as 0, so its line stays.
template <Ref<Node> Game::*Root>
std::vector<Ref<Node>> PartOfGame() {
    if (!Game::Instance) return {};
    return {(*Game::Instance).*Root};
}

std::vector<Ref<Node>> RootsOfScenes() {
    std::vector<Ref<Node>> roots;
    for (const engine::SceneHandle scene : engine::World::Current().Scenes())
        if (scene.IsLoaded())
            for (const Ref<Node> root : scene.Roots()) roots.push_back(root);
    return roots;
}

const Source sources[] = {
    {671801, [] { return NodeOf(Game::Instance); }},
    {671802, PartOfGame<&Game::EffectRoot>},
    {671803, PartOfGame<&Game::NpcRoot>},
    {671804, PartOfGame<&Game::OtherPlayerRoot>},
    {671805, [] { return NodeOf(RoundFightCamera::Intance); }},
    {671806, [] { return NodeOf(UIRootLua::Instance); }},
    {671807, [] { return NodeOf(TimelineMgr::Instance); }},
    {671808, [] { return NodeOf(VirCamManager::Instance); }},
    {671809, RootsOfScenes},
};

int CountBelow(const std::vector<Ref<Node>>& roots) {
    int count = 0;
    for (const Ref<Node> root : roots)
        if (root)
            for (const auto system : root->GetAllBelow<engine::ParticleSystem>()) count += system->ParticleCount();
    return count;
}

}  // namespace

// A missing text is stored as an empty string rather than skipped, so that mTexts keeps the
// indices of `sources`.
void ParticleTotal::OnStart() {
    // Once: each look-up of a text that is missing is a line in the log.
    for (const Source& source : sources) mTexts.push_back(TTF::getLocalText(source.text).value_or(""));
}

void ParticleTotal::OnFrame() {
    OutPut.clear();
    TotalCount = 0;
    for (std::size_t i = 0; i < std::size(sources); ++i) {
        const auto roots = sources[i].roots();
        if (roots.empty()) continue;
        const int count = CountBelow(roots);
        // Without a text only the line is dropped; its particles still go into the total.
        if (!mTexts[i].empty()) OutPut.push_back(mTexts[i] + std::to_string(count));
        TotalCount += count;
    }
}

}  // namespace client
