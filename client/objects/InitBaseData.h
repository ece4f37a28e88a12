#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Ref.h"

namespace client {

/// Kinds of scene objects, as scripts number them.
struct OBJ {
    enum TYPE : std::int32_t {
        INVALID = -1,
        OTHERPLAYER = 0,
        NPC = 1,
        RETINUE = 2,
        AUTOPLAYER = 3,
        UIPlayer = 5,
        UIPlayerName = 6,
        SCENEMODEL = 7,
        MAINSCENE = 8,
        INVISIBLE = 9,
        DROPITEM = 100,
        FAKE_CHARACTER = 101,
        ACTOR = 102,
        ELF = 103
    };
};

/// Where somebody stands with the player's quests.
enum class MissionState : std::int32_t { None = -1, Unfinish = 0, Finish = 1, Quest = 3, Fight = 4 };

/// The icons over somebody's head: the same place in each list is one of them.
struct BuffLists {
    std::vector<int> buffList;
    std::vector<int> timeList;
    std::vector<int> countList;
};

/// Creation data of an object, as scripts pass it. The object keeps it for as long as it lives.
struct InitBaseData {
    OBJ::TYPE Type = OBJ::OTHERPLAYER;
    std::string Name;
    std::uint64_t ObjId = 0;

    /// A model by its name below "Model", without the ending.
    std::string ResPath;
    /// A controller without its ending; empty for what does not move.
    std::string ACPath;
    float Scale = 0;
    float X = 0, Y = 0, Z = 0;
    float DirX = 0, DirZ = 0;
    /// Height of the head board over the top of the model.
    float HeadInfoHeight = 0;
    bool IsAddShadowBox = false;

    /// The names of the materials for hair, face, body and two further parts.
    std::array<std::string, 5> Meshes;

    std::int32_t Camp = 0;
    std::uint64_t nowHp = 1, maxHp = 1;
    std::uint64_t nowMp = 1, maxMp = 1;
    std::int32_t nowEp = 0, maxEp = 0;
    std::uint64_t nowSp = 0, maxSp = 1;
    /// 1: without a head board.
    std::int32_t bloodType = 0;
    /// The object has the very same lists until it gets new ones.
    std::shared_ptr<BuffLists> Buffs = std::make_shared<BuffLists>();
    MissionState Mission = MissionState::None;
    std::int32_t RoleType = 0;
    std::int32_t MustCardType = 0;
    /// The seat in a fight.
    std::int32_t playerIndex = -1;
    bool IsShowHp = false;

    // Scripts pass these too, and nothing here needs them.

    std::int32_t EffectId = -1;
    std::int32_t hpSliderCount = 1;
    std::array<std::string, 2> fightOutHide, fightHide;
};

}  // namespace client
