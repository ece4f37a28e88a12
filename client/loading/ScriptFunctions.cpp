#include "client/loading/ScriptFunctions.h"

#include "client/loading/LoadingLogic.h"
#include "client/lua/HostTable.h"

namespace client {
namespace {

using Real = Strict<double>;
using Texts = std::vector<std::string>;
using Ints = std::vector<int>;

/// A list that the script may leave out.
template <class List>
List ReadReserved(const HostCall& call, int position) {
    return position <= call.Count() ? call.Read<List>(position) : List();
}

}  // namespace

const HostTable LoadingFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.FightStartPreLoad({"Model/Anna", …}, {}, {}, functionWhenDone): the effects that the attacks
        // of these controllers show; calls functionWhenDone()
        {"FightStartPreLoad",
         [](Texts animations, Ints, Texts, std::string functionWhenDone) {
             LoadingLogic::Instance->FightStartPreLoad(animations, functionWhenDone);
         }},
        // EngineFunction.FightEndUnLoad(): gives back what SetPreLoad and FightStartPreLoad have loaded, but not what
        // is reserved
        {"FightEndUnLoad", [] { LoadingLogic::Instance->FightEndUnLoad(); }},
        // EngineFunction.PreLoadCallCavalier({"Model/Anna", …}, {"Anna", …}, {"Anna01", …}): controllers, models, and
        // the effects of these actions
        {"PreLoadCallCavalier",
         [](Texts animations, Texts models, Texts actions) {
             LoadingLogic::Instance->PreLoadCallCavalier(animations, models, actions);
         }},
        // EngineFunction.UnLoadCallCavalier({"Model/Anna", …}, {"Anna", …}, {"Anna01", …}): gives them back
        {"UnLoadCallCavalier",
         [](Texts animations, Texts models, Texts actions) {
             LoadingLogic::Instance->UnLoadCallCavalier(animations, models, actions);
         }},
        // EngineFunction.ShowLoadingNormalMode(picture, tipTextId, 0): until HideLoading
        {"ShowLoadingNormalMode",
         [](std::string picture, int tipTextId, int) {
             if (const auto loading = LoadingLogic::Instance) loading->ShowLoadingNormalMode(picture, tipTextId);
         }},
        // EngineFunction.ShowLoadingCharacterMode(switchCharacter, isLeft, portrait, name, introduction, voiceActor,
        //                                         typeIcon, qualityIcon, scale, x, y)
        {"ShowLoadingCharacterMode",
         [](bool switchCharacter, bool isLeft, std::string portrait, std::string name, std::string introduction,
            std::string voiceActor, int typeIcon, int qualityIcon, Real scale, Real x, Real y) {
             const auto loading = LoadingLogic::Instance;
             if (!loading) return;
             loading->ShowLoadingCharacterMode(switchCharacter, {.isLeft = isLeft,
                                                                 .portrait = portrait,
                                                                 .position = {x, y, 0},
                                                                 .scale = static_cast<float>(scale),
                                                                 .name = name,
                                                                 .introduction = introduction,
                                                                 .cvName = voiceActor,
                                                                 .typeIcon = typeIcon,
                                                                 .qualityIcon = qualityIcon});
         }},
        // EngineFunction.SetPreLoad({"Anna", …}, {"Model/Anna", …}, [{}, {}, reservedModels, reservedControllers,
        //                           reservedSoundIds, reservedEffects]): models, controllers and the effects of their
        // attacks, which the next scenes wait for. What is reserved stays after the next FightEndUnLoad
        {"SetPreLoad",
         [](HostCall& call, Texts models, Texts animations) {
             if (const auto loading = LoadingLogic::Instance)
                 loading->SetPreLoad(animations, models, ReadReserved<Texts>(call, 5), ReadReserved<Texts>(call, 6),
                                     ReadReserved<Ints>(call, 7), ReadReserved<Texts>(call, 8));
         }},
        // EngineFunction.HideLoading(): the loading screen goes
        {"HideLoading", [] { LoadingLogic::Instance->HideLoading(); }},
        // EngineFunction.UnLoadLoadHandBook(): gives back what PreLoadHandBook has loaded
        {"UnLoadLoadHandBook", [] { LoadingLogic::Instance->UnLoadLoadHandBook(); }},
        // EngineFunction.PreLoadHandBook({"Model/Anna", …}, {"Anna", …}, functionWhenDone): controllers, models, and
        // what their actions show but for attacks; calls functionWhenDone()
        {"PreLoadHandBook",
         [](Texts animations, Texts models, std::string functionWhenDone) {
             LoadingLogic::Instance->PreLoadHandBook(animations, models, functionWhenDone);
         }},
    },
    /*isLiteral=*/true};

}  // namespace client
