/*
 * Turns the result of a draw into loads, and puts what arrives into the scene. States choose
 * pictures from the scene's lists and rows of a table, the rows lead to asset paths, and a
 * callback for each path sets a texture or creates a node. The constructor starts all of this, and
 * ChangeCardBackTextureAndFaZhen later repeats the part for the back of one card. Created nodes
 * are registered with the scene, which destroys them, while the tickets belong to this object and
 * end with it.
 */
#include "client/summon/CardDraw.h"

#include <algorithm>

#include "client/core/Logger.h"
#include "client/summon/CallKnightLogic.h"
#include "client/summon/TimelineController.h"
#include "client/tables/Table.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace client {

using engine::Node;
using engine::Ref;

namespace {

/// Rows of the table "LuckyCardEffect". Where there are three, one for each grade, this is the first.
namespace EffectPath {
// A grade from 0 to 2 is added to the first row of a group, so effectPath7 covers 61, 62 and 63.
// The sum is not checked here; a row that the table lacks ends in GetEffectPath with an error
// line.
enum : int {
    effectPath1 = 10,
    effectPath2 = 11,
    effectPath3 = 21,
    effectPath5 = 41,
    effectPath6 = 51,
    effectPath7 = 61,
    effectPath8 = 71,
    effectPath10 = 80,
    effectPath9 = 91,
    cardBackFaZhen = 101,
    equipBackFaZhen = 111
};
}

constexpr glm::vec3 itemCallScale(300);

/// The lowest two states look alike.
int GetEffecIdAddValue(int state) {
    // States 0 and 1 give 0, state 2 gives 1 and state 3 gives 2, which is the offset within a
    // group of three rows. Values of changeStates are such offsets already and do not go through
    // here.
    return state < 2 ? 0 : state - 1;
}

// Goes through two tables: the row of LuckyCardEffect names an effect, and the row of that effect
// has the path. If either is missing, there is an error line and the path is empty.
std::string GetEffectPath(int effectId) {
    const auto place = Table::LuckyCardEffect.Get(effectId);
    if (!place) {
        Logger::Error(" CallKnightLogic  LuckyCardEffect is null  id == {0}", effectId);
        return "";
    }
    const auto effect = Table::Effect.Get(place->EffectId);
    if (!effect) Logger::Error(" CallKnightLogic  Effect is null  id == {0}", place->EffectId);
    return effect ? effect->Path : "";
}

}  // namespace

// The callbacks keep a pointer to this object, so it must not be copied or moved once it is built.
// The scene has to outlive it.
CardDraw::CardDraw(CallKnightLogic& scene, CardResult result) : mScene(scene), mResult(std::move(result)) {
    // Each card has an entry.
    mResult.changeStates.resize(mResult.cardStates.size());
    // Short lists are filled with 0, which stands for no change and for a character, and long ones
    // are cut. The loops below use one index for all three lists without checking it.
    mResult.itemFlags.resize(mResult.cardStates.size());
    LoadFirstCardTextureAndFaZhen();
    LoadCardBackListFaZhen();
    LoadCardBackListTexture();
    InitCardBack();
    CreateNodeEffect();
    LoadCardBackBeforeEffect();
    LoadItemCallEffect();
}

template <class T>
T CardDraw::At(const std::vector<T>& list, std::size_t index, const char* name) {
    // An empty string counts as an entry and is returned without an error line, while an empty
    // reference counts as missing. A negative number cast to the index is beyond the end too.
    if constexpr (std::is_same_v<T, std::string>) {
        if (index < list.size()) return list[index];
    } else {
        if (index < list.size() && list[index]) return list[index];
    }
    Logger::Error("CallKnightLogic {0} has no {1}", name, index);
    return T();
}

// Pictures and circles.

void CardDraw::LoadFirstCardTextureAndFaZhen() {
    const bool isItem = mResult.callType != 0;
    // callState counts one lower than the states of the cards. With 1 a character gets picture 2
    // and circle row 102, the same as a card of state 2.
    LoadPicture(isItem ? mScene.equipBackPathList : mScene.cardBackPathList, mResult.callState + 1, 0);
    LoadCircle(0, CircleOf(isItem, mResult.callState));
}

void CardDraw::LoadCardBackListFaZhen() {
    // Card k of the result has place k + 1, since place 0 is the large card. An item of state 3
    // gets row 111 + 2 = 113.
    for (std::size_t k = 0; k < mResult.cardStates.size(); ++k)
        LoadCircle(k + 1, CircleOf(mResult.itemFlags[k] != 0, GetEffecIdAddValue(mResult.cardStates[k])));
}

void CardDraw::LoadCardBackListTexture() {
    // Pictures go by the plain state, so states 0 and 1 can differ here although they share a
    // circle.
    for (std::size_t k = 0; k < mResult.cardStates.size(); ++k)
        LoadPicture(mResult.itemFlags[k] != 0 ? mScene.equipBackPathList : mScene.cardBackPathList,
                    mResult.cardStates[k], k + 1);
}

CardDraw::Circle CardDraw::CircleOf(bool isItem, int grade) const {
    if (isItem) return {EffectPath::equipBackFaZhen + grade, mScene.virtuePos, mScene.virtueFazhenScale};
    return {EffectPath::cardBackFaZhen + grade, mScene.ssrPos, mScene.CardFazhenScale};
}

void CardDraw::LoadCircle(std::size_t card, const Circle& circle) {
    const auto back = At(mScene.cardBacklist, card, "cardBacklist");
    const std::string path = GetEffectPath(circle.effect);
    if (!back) return;
    // Replacing the ticket drops a circle that is still loading for this card, so the old one
    // cannot turn up beside that of the better card.
    mCircles[card] = LoadTicket(path, [=, this](const std::shared_ptr<engine::Asset>& asset) {
        const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
        if (!source) return engine::LogError("res is null, nowPath:" + path);
        // Placed beside the back and not below it, so the scale of the back does not stretch the
        // circle. ChangeCardBackTextureAndFaZhen looks for it there.
        const Ref<Node> node = engine::Instantiate(source->Root(), back->GetNode().Parent());
        node->SetLocalPosition(circle.position);
        node->SetLocalScale(circle.scale);
        mScene.NeedDestoryEffectAdd(node);
    });
}

void CardDraw::LoadPicture(const std::vector<std::string>& pictures, int grade, std::size_t card, bool withPlace) {
    const auto back = At(mScene.cardBacklist, card, "cardBacklist");
    const std::string path = At(pictures, static_cast<std::size_t>(grade), "BackPathList");
    if (!back || path.empty()) return;
    const bool isItemDraw = mResult.callType != 0;
    // Noted before the load starts, because the callback compares its path with this entry.
    mPictures[card] = path;
    mLoads.emplace_back(path, [=, this](const std::shared_ptr<engine::Asset>& asset) {
        const auto picture = std::dynamic_pointer_cast<engine::Texture>(asset);
        if (!picture) return engine::LogError("res is null, nowPath:" + path);
        const auto material = back ? back->SharedMaterial() : nullptr;
        if (!material) return;
        // Done even if the picture itself is out of date: the load for a better card comes without
        // a layout and relies on this one. If the better picture arrives first, the late one still
        // sets scale and offset but leaves the texture alone.
        if (withPlace) {
            material->SetTextureScale("_BaseMap", isItemDraw ? glm::vec2(0.99f, 1.01f) : glm::vec2(0.91f, 0.87f));
            material->SetTextureOffset("_BaseMap", isItemDraw ? glm::vec2(0.012f, -0.005f) : glm::vec2(0.05f, 0.08f));
        }
        if (mPictures[card] == path) material->SetTexture("_BaseMap", picture);
    });
}

void CardDraw::InitCardBack() {
    // The type of the whole draw decides the size, not the flag of a single card. The controller
    // of the turn gets the same size below, so the two must change together.
    const glm::vec3 size = mResult.callType != 0 ? glm::vec3(60, 60, 0) : glm::vec3(70, 99, 0);
    const auto place = [](Node& node, glm::vec3 scale) {
        node.SetLocalScale(scale);
        node.SetLocalPosition(glm::vec3(0));
    };
    for (std::size_t i = 0; i < mScene.cardBacklist.size(); ++i) {
        if (mScene.cardBacklist[i]) place(mScene.cardBacklist[i]->GetNode(), size);
        if (const auto card = At(mScene.turnCardlist, i, "turnCardlist")) place(*card, {99, 70, 0});
    }
    if (const auto controller = mScene.CardBackController()) controller->CardFinalScale = size;
    // Each slot gets its own depth, from 1 for the first to 11 for an eleventh, so the effects do
    // not lie in one plane.
    for (std::size_t i = 0; i < mScene.effect7.size(); ++i)
        if (const auto slot = At(mScene.effect7, i, "effect7")) slot->SetLocalPosition({0, 0, i + 1});
}

void CardDraw::ChangeCardBackTextureAndFaZhen(int nIndex) {
    const auto card = static_cast<std::size_t>(nIndex);
    // Card 3 reads changeStates[2]. A number below 1 or beyond the draw counts as no change, and
    // the check on nIndex comes first so that card - 1 cannot wrap around.
    const int change = nIndex > 0 && card <= mResult.changeStates.size() ? mResult.changeStates[card - 1] : 0;
    if (change == 0) return Logger::Error("第{0}个未变卡， 却要换卡背图和法阵", nIndex);
    // A change of 1 takes picture 2 and, below, circle row 102, like a card of state 2. The layout
    // stays as the first load sets it.
    LoadPicture(mScene.cardBackPathList, change + 1, card, false);
    const auto back = At(mScene.cardBacklist, card, "cardBacklist");
    if (!back) return;
    const Ref<Node> parent = back->GetNode().Parent();
    // Child 1 is taken to be the circle that LoadCircle has added. It is only hidden here and goes
    // with the other effects of the draw. If it has not arrived yet, there is just the error line,
    // and the new ticket takes the place of the old one.
    if (parent && parent->ChildCount() > 1)
        parent->Child(1)->SetActive(false);
    else
        Logger::Error("子物体 为空");
    LoadCircle(card, CircleOf(false, change));
}

// Effects.

void CardDraw::CreateNodeEffect() {
    // The large card gets only these two effects, in slot 0.
    LoadCardEffect1(EffectPath::effectPath1, mScene.effect1, 0, mScene.dakabeichuxian);
    LoadCardEffect1(EffectPath::effectPath10, mScene.effect10, 0, mScene.tenCallCenterBigEffect);
    for (std::size_t k = 0; k < mResult.cardStates.size(); ++k) {
        const int grade = GetEffecIdAddValue(mResult.cardStates[k]), change = mResult.changeStates[k];
        LoadCardEffect1(EffectPath::effectPath1, mScene.effect1, k + 1, mScene.dakabeichuxian);
        LoadCardEffect1(EffectPath::effectPath2, mScene.effect2, k + 1, mScene.xiaokachuxian);
        if (mResult.callType != 0)
            LoadCardEffect1(EffectPath::effectPath9 + grade, mScene.effect3, k + 1, mScene.zhengmiansaoguangVir);
        else
            LoadCardEffect1(EffectPath::effectPath3 + grade, mScene.effect3, k + 1, mScene.zhengmiansaoguang);
        // Only cards that change get these. The change is added as it is, so 1 takes rows 42 and
        // 52.
        if (change != 0) {
            LoadCardEffect1(EffectPath::effectPath5 + change, mScene.effect5, k + 1, mScene.dakaposuibaozha);
            LoadCardEffect1(EffectPath::effectPath6 + change, mScene.effect6, k + 1, mScene.kabeisaoguang);
        }
        // Shows the grade that the card ends with: a card of state 1 that changes to 2 takes row
        // 63, and without a change row 61.
        LoadCardEffect1(EffectPath::effectPath7 + (change != 0 ? change : grade), mScene.effect7, k + 1, mScene.kaika);
    }
}

void CardDraw::LoadCardEffect1(int effect, const Nodes& slots, std::size_t slot, glm::vec3 scale) {
    LoadEffect(GetEffectPath(effect), slots, slot, scale, "UIEffectInstance", true);
}

void CardDraw::LoadCardBackBeforeEffect() {
    for (std::size_t k = 0; k < mResult.cardStates.size(); ++k) {
        // A change raises the state by one here, whatever it changes to. State 1 takes row 71, or
        // 72 if the card changes; state 0 takes 71 either way.
        const int state = mResult.cardStates[k] + (mResult.changeStates[k] > 0 ? 1 : 0);
        const std::string path = GetEffectPath(EffectPath::effectPath8 + std::max(state - 1, 0));
        // Uses slot k, so the first card of the draw is at 0 in this list. The slot is not hidden.
        LoadEffect(path, mScene.effect8, k, glm::vec3(1), "LoadCardBackBeforeEffect", false);
    }
}

void CardDraw::LoadItemCallEffect() {
    const std::string path = GetEffectPath(EffectPath::effectPath2);
    // Every slot gets the same effect, whatever the result says. They are not hidden, because
    // PlayOneCallEffect has no type number to show them with.
    for (std::size_t i = 0; i < mScene.itemCallEffect.size(); ++i)
        LoadEffect(path, mScene.itemCallEffect, i, itemCallScale, "LoadItemCallEffect", false);
}

void CardDraw::LoadEffect(const std::string& path, const Nodes& slots, std::size_t slot, glm::vec3 scale,
                          const std::string& line, bool hides) {
    const Ref<Node> place = At(slots, slot, "slots");
    if (!place) return;
    mLoads.emplace_back(path, [=, this](const std::shared_ptr<engine::Asset>& asset) {
        const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
        // The word tells the two cases apart: "resObj" when nothing was loaded, "goRes" when the
        // asset is not a template.
        if (!source) return engine::LogError(line + (asset ? " goRes" : " resObj") + " is null ; bundle:" + path);
        // Before the effect is created in the slot, so that it does not show until the scripts ask
        // for it.
        if (hides) place->SetActive(false);
        const Ref<Node> node = engine::Instantiate(source->Root(), place);
        node->SetLocalScale(scale);
        node->SetLocalPosition(glm::vec3(0));
        mScene.NeedDestoryEffectAdd(node);
    });
}

}  // namespace client
