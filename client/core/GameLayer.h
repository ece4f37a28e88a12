#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string_view>

/// The layers of the game's scenes. Their numbers follow from the order of the table.
namespace client::GAMELAYER {

inline constexpr std::string_view Default = "Default", UIPlayer = "UIPlayer", Terrain = "Terrain",
                                  ShadowReceiver = "ShadowReceiver", Mirror = "Mirror", UI = "UI",
                                  NewShadowReceiver = "NewShadowReceiver", InvisibleObj = "InvisibleObj",
                                  FightCell = "FightCell", FightCellEx = "FightCellEx", Effect = "Effect",
                                  EffectMid = "EffectMid", EffectHigh = "EffectHigh", Timeline = "Timeline",
                                  TimelineUI = "TimelineUI", ObjPlayer = "ObjPlayer", Monster = "Monster",
                                  PostProcessing = "PostProcessing", VirCam1 = "VirCam1", VirCam2 = "VirCam2";

/// Content counts on two places: mirrors leave out the fifth, models in windows stand on the sixth.
inline constexpr std::array Names = {Default,   UIPlayer,          Terrain,        ShadowReceiver, Mirror,
                                     UI,        NewShadowReceiver, InvisibleObj,   FightCell,      FightCellEx,
                                     Effect,    EffectMid,         EffectHigh,     Timeline,       TimelineUI,
                                     ObjPlayer, Monster,           PostProcessing, VirCam1,        VirCam2};

constexpr int Number(std::string_view name) {
    return static_cast<int>(std::find(Names.begin(), Names.end(), name) - Names.begin());
}
constexpr std::uint32_t Mask(std::string_view name) {
    return 1u << Number(name);
}

/// The layers of effects, from the level of quality 1 on.
inline constexpr std::array EffectLayers = {Effect, EffectMid, EffectHigh};
inline constexpr std::uint32_t EffectMask = Mask(Effect) | Mask(EffectMid) | Mask(EffectHigh);

// Numbers, not masks.
inline constexpr int EffectLayer = Number(Effect), EffectMidLayer = Number(EffectMid),
                     EffectHighLayer = Number(EffectHigh), PostLayer = Number(PostProcessing),
                     Timelinelayer = Number(Timeline);

inline constexpr std::uint32_t PostMask = Mask(PostProcessing);
inline constexpr std::uint32_t TimelineMask = Mask(Timeline) | PostMask;

/// Makes the names known to the engine and to templates; at start-up.
void Register();

}  // namespace client::GAMELAYER
