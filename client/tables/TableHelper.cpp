/*
 * Answers questions about the loaded tables: fight actions by name, the resources they need, skill
 * values by level, colours, texts and icons. InitDictionary turns the fight tables into one shared
 * index, and the lookups of actions and states read that index. It must therefore run after those
 * tables are loaded, and again when they change. The other methods ask their table on every call
 * and choose what to return for a missing id. GetFightResource walks the index and lets a Gatherer
 * follow the ids in the action data into further tables.
 */
#include "client/tables/TableHelper.h"

#include <cstdint>
#include <unordered_map>
#include <unordered_set>

#include "client/core/GameUtils.h"
#include "client/core/Logger.h"
#include "client/tables/Table.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

// The pointers are shared, so a caller may keep what it was given after the index is rebuilt.
struct NamedAction {
    std::shared_ptr<const FightActionRecord> record;
    std::shared_ptr<const FightActionData> main;
    /// Null for an action that nobody assists.
    std::shared_ptr<const FightActionData> assist;
};

/// All actions in the order of their table, and where each name stands.
struct ActionIndex {
    std::vector<NamedAction> actions;
    // Holds places in the list above, so entries there must not be moved or removed on their own.
    std::unordered_map<std::string, std::size_t> byName;
    std::unordered_set<std::string> states;

    // The pointer is good until InitDictionary replaces the index; callers copy the shared
    // pointers out of it.
    const NamedAction* Find(const std::string& name) const {
        const auto found = byName.find(name);
        return found == byName.end() ? nullptr : &actions[found->second];
    }
};
ActionIndex index;

constexpr std::string_view Assist = "Assist";

// Script numbers have 32 bits and wrap around.

int Times(int a, int b) {
    // Multiplied without sign because signed overflow is undefined in C++. 65536 times 65536 gives
    // 0.
    return static_cast<int>(static_cast<std::uint32_t>(a) * static_cast<std::uint32_t>(b));
}
int Plus(int a, int b) {
    return static_cast<int>(static_cast<std::uint32_t>(a) + static_cast<std::uint32_t>(b));
}
// Squares the base for each binary digit of the count and multiplies in those that are set. For 3
// to the 5th, the power becomes 3, the base goes through 9 to 81, and 3 times 81 is 243. A count
// of 0 or less gives 1.
int Power(int base, int count) {
    int power = 1;
    for (; count > 0; count /= 2) {
        if (count % 2) power = Times(power, base);
        base = Times(base, base);
    }
    return power;
}

/// The value that belongs to a level in a list of thresholds, each followed by its value.
int ValueAtLevel(const std::vector<int>& pairs, int level) {
    if (pairs.size() < 2) return 0;
    // The first threshold above the level ends the search, and the value just before it counts.
    // With 1, 10, 5, 20, 9, 30, level 5 stops at 9 and gives 20. Level 0 lies below the first
    // threshold and still gets its value, 10; from level 9 on the last value, 30, holds.
    for (std::size_t i = 0; i < pairs.size(); i += 2)
        if (pairs[i] > level) return pairs[i == 0 ? 1 : i - 1];
    return pairs.back();
}

/// Collects what one action needs.
class Gatherer {
public:
    Gatherer(FightResource& all, bool isAttack) : mAll(all), mIsAttack(isAttack) {}

    // Effects and sounds of the attacking and the defending side go into the same lists; the flag
    // of the Gatherer goes along with each path.
    void Add(const FightActionData& action) {
        ForEach(action.attEffectList, [this](int id) { AddEffect(id); });
        ForEach(action.bulletList, [this](int id) { AddBullet(id); });
        ForEach(action.defEffectList, [this](int id) { AddEffect(id); });
        ForEach(action.textureList, [this](int id) { AddPicture(id); });
        ForEach(action.soundList, [this](int id) { AddSound(id); });
        ForEach(action.defSoundList, [this](int id) { AddSound(id); });
        ForEach(action.camList, [this](int id) {
            if (const auto row = Table::FightCameraEx.Get(id)) mAll.CamList.Add(row->Name, mIsAttack);
        });
        const auto addShake = [this](const ShakeParentData& shake) { AddShake(shake); };
        ForEach(action.shakeList, addShake);
        ForEach(action.defShakeList, addShake);
        const auto addSky = [this](const auto& entry) { AddNamed(mAll.MaterialList, entry.skyBoxName); };
        ForEach(action.skyAndAmbientLightList, addSky);
        ForEach(action.shieldList, addSky);
    }

private:
    // The lists are grouped under keys, which play no part here: each entry of each group is
    // visited.
    template <class Lists, class Visit>
    static void ForEach(const Lists& lists, const Visit& visit) {
        for (const auto& [key, list] : lists)
            for (const auto& entry : list) visit(entry);
    }
    void AddNamed(ResourcePaths& paths, const std::string& path) {
        if (!path.empty()) paths.Add(path, mIsAttack);
    }

    void AddEffect(int id) {
        if (const auto row = Table::FightEffect.Get(id)) AddNamed(mAll.EffList, row->Name);
    }
    void AddBullet(int id) {
        const auto row = Table::FightBullet.Get(id);
        if (!row) return;
        const std::string& track = row->BulletName;
        // These three words stand in the column in place of a path, so they must not be gathered
        // as one. The effects of the bullet are needed in either case.
        if (track != "NONE" && track != "Rotate" && track != "Line") AddNamed(mAll.BulletList, track);
        AddNamed(mAll.EffList, row->Name);
        AddEffect(row->EndEffect);
    }
    void AddPicture(int id) {
        const auto row = Table::FightTexture.Get(id);
        if (!row) return;
        for (const auto& effect : {row->Effect, row->EffectExtra.first, row->EffectExtra.second})
            AddNamed(mAll.EffList, effect);
        for (const auto& icon : {row->Icon, row->Icon1}) AddNamed(mAll.TextureList, icon);
    }
    void AddSound(int id) {
        if (const auto row = Table::Sound.Get(id)) mAll.SoundList.Add(row->FullPathName, mIsAttack);
    }
    void AddShake(const ShakeParentData& shake) {
        // Each direction of a shake names its own curve, and an empty name adds nothing.
        for (const auto* direction :
             {&shake.HorizontalShakeData, &shake.VerticalShakeData, &shake.RotateShakeData, &shake.FovShakeData})
            AddNamed(mAll.CurveList, direction->CurveName);
    }

    FightResource& mAll;
    bool mIsAttack;
};

// Maps 0 to 255 onto 0 to 1, so 51 becomes 0.2. Alpha is passed separately because the callers
// differ: one uses the row's, the other is always opaque.
engine::Color ToColor(const ColorBaseRecord& row, int alpha) {
    const auto part = [](int value) { return static_cast<float>(value) / 255; };
    return {part(row.Red), part(row.Green), part(row.Blue), part(alpha)};
}

}  // namespace

void TableHelper::InitDictionary() {
    const auto read = [](const FightActionRecord& row, bool isAssist) {
        return std::make_shared<FightActionData>(
            row, isAssist, [](int id) { return Table::FightAttAction.Get(id); },
            [](int id) { return Table::FightDefAction.Get(id); });
    };
    // Starts from nothing, so that actions and states which have left the tables disappear.
    index = {};
    for (const auto& row : Table::FightAniState.Rows()) index.states.insert(row->Name);
    for (const auto& row : Table::FightAction.Rows()) {
        try {
            NamedAction action{row, read(*row, false), nullptr};
            if (row->AssistID != -1) action.assist = read(*row, true);
            // The size before the append is the place the action is about to take. For a name that
            // is there already nothing is inserted, so the first row keeps it and the later one is
            // only logged.
            if (index.byName.try_emplace(row->Name, index.actions.size()).second)
                index.actions.push_back(std::move(action));
            else
                Logger::Error("FightAction[{0}] has the name {1} of another one", row->Id, row->Name);
        } catch (...) {
            // Caught inside the loop, so that one unreadable action does not cost the others.
            Logger::Error("FightAction[{0}] {1}: {2}", row->Id, row->Name, engine::CaughtText());
        }
    }
}

bool TableHelper::IsFightAniState(const std::string& name) {
    return index.states.contains(name);
}

std::shared_ptr<const FightActionRecord> TableHelper::GetFightActionRecord(const std::string& name) {
    const auto* action = index.Find(name);
    return action ? action->record : nullptr;
}

std::shared_ptr<const FightActionData> TableHelper::GetFightActionData(const std::string& name) {
    // An action that really has this name goes first. Otherwise "HitAssist" means the assist data
    // of "Hit", which is null if that action has none.
    if (const auto* action = index.Find(name)) return action->main;
    if (!name.ends_with(Assist)) return nullptr;
    const auto* action = index.Find(name.substr(0, name.size() - Assist.size()));
    return action ? action->assist : nullptr;
}

const FightResource& TableHelper::GetFightResource(std::string_view acName) {
    // One object serves all calls: the next call clears it, so a caller must copy whatever it
    // wants to keep.
    static FightResource fr;
    fr.Clear();
    const std::string attack = std::string(acName) + "0";
    for (const auto& action : index.actions) {
        const std::string& name = action.record->Name;
        // The name may contain the text anywhere. For "Hero" both "Hero01" and "Hero1" are
        // gathered, but only the first contains "Hero0" and counts as an attack. An empty text
        // matches every action.
        if (name.find(acName) != name.npos) Gatherer(fr, name.find(attack) != name.npos).Add(*action.main);
    }
    return fr;
}

int TableHelper::GetSkillUpgradingValue(const SkillUpgradingRecord& row, int level) {
    // Bound by position, so the names must follow the order of the fields in SkillUpgradingRecord.
    const auto& [id, type, values, param] = row;
    const auto valueAt = [&](std::int64_t place) {
        return place >= 0 && place < std::ssize(values) ? &values[static_cast<std::size_t>(place)] : nullptr;
    };
    // Stands in for any place outside the list, after a warning; an empty list gives 0.
    const int last = values.empty() ? 0 : values.back();
    switch (type) {
        case 0:
            if (const int* value = valueAt(level)) return *value;
            Logger::Warn("SkillUpgradingRecord=[{0}]  Level=[{1}]  is Out", id, level);
            return last;
        case 1:
            // Linear: with parameters 100 and 15, level 3 gives 145.
            return Plus(param[0], Times(level, param[1]));
        case 2:
            // Geometric from level 1: with parameters 5 and 2, level 4 gives 5 times 8, which is
            // 40. Below level 1 the parameters are ignored.
            return level < 1 ? 1 : Times(param[0], Power(param[1], level - 1));
        case 3:
            return ValueAtLevel(values, level);
        case 4: {
            // Several levels share a value: with a step of 5, level 12 uses place 2. A step of 0
            // would divide by zero, so it means the first place; 64 bits also hold the lowest
            // level divided by -1.
            const std::int64_t place = param[0] == 0 ? 0 : std::int64_t{level} / param[0];
            if (const int* value = valueAt(place)) return *value;
            Logger::Warn("SkillUpgradingRecord=[{0}]  Level=[{1}] valueLevel=[{2}]  is Out", id, level, place);
            return last;
        }
        default:
            return -1;
    }
}

std::string TableHelper::GetColorString(int id) {
    const auto row = Table::ColorBase.Get(id);
    if (!row) return "FFFFFF";
    std::string text;
    for (const int part : {row->Red, row->Green, row->Blue}) {
        // Two digits hold no more; the others are as long as they are.
        if (part < 0 || part > 255) return engine::Format("{0:X2}{1:X2}{2:X2}", {row->Red, row->Green, row->Blue});
        // High digit first; the mask below cuts each to four bits. 128 gives 8 and 0, so 255, 128,
        // 0 becomes "FF8000".
        for (const int digit : {part >> 4, part}) text += "0123456789ABCDEF"[digit & 15];
    }
    return text;
}

std::string TableHelper::GetDictionaryInfo(int id) {
    const auto row = Table::Dictionary.Get(id);
    return row ? row->Desc : "";
}

void TableHelper::SetSpriteIconId(engine::Ref<engine::WidgetSprite> sprite, int iconId) {
    // -1 stands for no icon: the sprite stays as it is, and no missing row is logged.
    if (iconId == -1) return;
    if (const auto row = Table::Icon.Get(iconId); row && sprite) sprite->SetAtlas(row->Atlas, row->Sprite);
}

void TableHelper::SetCicleSpriteIconId(engine::Ref<engine::WidgetSprite> sprite, int iconId) {
    if (const auto row = Table::Icon.Get(iconId); row && sprite) sprite->SetAtlas(row->Atlas + "Circle", row->Sprite);
}

std::optional<std::string> TTF::getLocalText(int id, engine::Ref<engine::Node> place) {
    if (const auto row = Table::Dictionary.Get(id)) return row->Desc;
    std::string complaint = std::to_string(id) + " Table: Dictionary not found ";
    if (place) {
        std::string path;
        // Builds the path from the inside out, without the root itself: a node C inside B gives
        // "B/C/". It also ends at a node without a parent.
        for (auto node = place; node && node->Name() != "UIRootLua"; node = node->Parent())
            path = node->Name() + "/" + path;
        complaint += "   path = " + path;
    }
    engine::LogError(complaint);
    return std::nullopt;
}

engine::Color TTF::GetTableColor(int id) {
    // The alpha of the row is ignored here, unlike in GameUtils::GetTableColor.
    if (const auto row = Table::ColorBase.Get(id)) return ToColor(*row, 255);
    Logger::Error("ColorBase.txt no find id:{0}", id);
    return {};
}

engine::Color GameUtils::GetTableColor(int id) {
    const auto row = Table::ColorBase.Get(id);
    return row ? ToColor(*row, row->Alpha) : engine::Color{};
}

}  // namespace client
