#include "client/tables/FightActionData.h"

#include <algorithm>
#include <stdexcept>

#include "client/tables/Table.h"
#include "client/tables/TableText.h"
#include "engine/base/Format.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

template <class T>
using ByState = FightActionData::ByState<T>;

/// Takes one cell after the other; throws where one is missing or no number.
class Cells {
public:
    explicit Cells(std::string_view text) : mText(text), mCells(SplitText(text, ';')) {}

    std::string_view Text() {
        if (!HasMore()) throw std::out_of_range("An entry has too few values.");
        return mCells[mNext++];
    }
    int Int() { return StrictInt(Text()); }
    float Float() { return StrictFloat(Text()); }
    /// "1", and nothing else.
    bool Flag() { return Text() == "1"; }

    /// What was not taken, as it stands in the text.
    std::string_view Rest() const {
        return HasMore() ? mText.substr(static_cast<std::size_t>(mCells[mNext].data() - mText.data())) : "";
    }

    bool HasMore() const { return mNext < mCells.size(); }
    std::size_t Count() const { return mCells.size(); }

private:
    std::string_view mText;
    std::vector<std::string_view> mCells;
    std::size_t mNext = 0;
};

template <class Key, class T>
void AddOnce(std::map<Key, T>& map, std::type_identity_t<Key> key, T value) {
    if (!map.try_emplace(std::move(key), std::move(value)).second) throw std::invalid_argument("A key occurs twice.");
}

template <class T>
T Number(std::string_view cell) {
    if constexpr (std::is_same_v<T, int>)
        return StrictInt(cell);
    else
        return StrictFloat(cell);
}

/// The numbers in the cells that are left; empty cells are passed over.
template <class T>
std::vector<T> Numbers(Cells& cells) {
    std::vector<T> numbers;
    while (cells.HasMore())
        if (const auto cell = cells.Text(); !cell.empty()) numbers.push_back(Number<T>(cell));
    return numbers;
}

/// "name;1;name;0.5:name;1"
FightActionData::Steps ReadSteps(std::string_view text) {
    FightActionData::Steps steps;
    for (const auto entry : SplitText(text, ':')) {
        if (entry.empty()) continue;
        auto& step = steps.emplace_back();
        for (Cells cells(entry); cells.HasMore();) {
            const auto name = cells.Text();
            if (!name.empty())
                step.emplace_back(name, cells.Float());
            else if (cells.HasMore())
                cells.Text();
        }
    }
    return steps;
}

/// "state;1;2:state;3". Of two entries for one state the first counts.
template <class T = int>
ByState<std::vector<T>> ReadNumbers(std::string_view text) {
    ByState<std::vector<T>> all;
    for (const auto piece : SplitText(text, ':')) {
        if (piece.empty()) continue;
        Cells cells(piece);
        std::string state(cells.Text());
        if (!all.contains(state)) all[std::move(state)] = Numbers<T>(cells);
    }
    return all;
}

/// "1;2::3", by place.
std::map<int, std::vector<int>> ReadNumbersByPlace(std::string_view text) {
    std::map<int, std::vector<int>> all;
    int place = 0;
    for (const auto piece : SplitText(text, ':')) {
        if (Cells cells(piece); !piece.empty()) all[place] = Numbers<int>(cells);
        ++place;
    }
    return all;
}

/// "state;1;2:3;4#state;5;6": groups of entries, each with the fields that `read` takes.
template <class Read>
auto ReadGroups(std::string_view text, const Read& read) {
    using Entry = decltype(read(std::declval<Cells&>()));
    ByState<std::vector<Entry>> all;
    for (const auto group : SplitText(text, '#')) {
        if (group.empty()) continue;
        std::string state;
        std::vector<Entry> entries;
        bool isFirst = true;
        for (const auto segment : SplitText(group, ':')) {
            if (!segment.empty()) {
                Cells cells(segment);
                if (isFirst) state = cells.Text();
                entries.push_back(read(cells));
            }
            isFirst = false;
        }
        AddOnce(all, std::move(state), std::move(entries));
    }
    return all;
}

/// "state;1;2#state;3": one entry for each group, read from all its cells behind the state.
template <class Read>
auto ReadLines(std::string_view text, const Read& read) {
    ByState<decltype(read(std::declval<Cells&>()))> all;
    for (const auto group : SplitText(text, '#')) {
        if (group.empty()) continue;
        Cells cells(group);
        std::string state(cells.Text());
        AddOnce(all, std::move(state), read(cells));
    }
    return all;
}

std::vector<SlowDownData> ReadSlowDowns(Cells& cells) {
    std::vector<SlowDownData> all;
    while (cells.HasMore()) {
        const auto delay = cells.Text();
        if (!delay.empty()) {
            const float duration = cells.Float();
            all.push_back({StrictFloat(delay), duration, cells.Float()});
        } else {
            for (int i = 0; i < 2 && cells.HasMore(); ++i) cells.Text();
        }
    }
    return all;
}

/// "state;1.5"; anything else is nothing.
ByState<float> ReadMoment(std::string_view text) {
    Cells cells(text);
    if (cells.Count() != 2) return {};
    std::string state(cells.Text());
    return {{std::move(state), cells.Float()}};
}

/// Up to four directions with "|" between them; an empty one stays as it is.
ShakeParentData ReadShake(std::string_view text) {
    ShakeParentData shake;
    ShakeChildData* const directions[] = {&shake.HorizontalShakeData, &shake.VerticalShakeData, &shake.RotateShakeData,
                                          &shake.FovShakeData};
    std::size_t next = 0;
    for (const auto part : SplitText(text, '|')) {
        ShakeChildData& to = *directions[std::min<std::size_t>(next++, 3)];
        if (part.empty()) continue;
        Cells cells(part);
        to.gDelay = cells.Float();
        to.gTime = cells.Float();
        to.gNumber = cells.Int();
        to.gRange = cells.Float();
        to.gRangeType = cells.Int();
        to.gDoubleDirection = cells.Flag();
        to.CurveName = cells.Text();
    }
    return shake;
}

std::vector<ShakeParentData> ReadShakes(std::string_view group) {
    std::vector<ShakeParentData> shakes;
    for (const auto segment : SplitText(group, ':'))
        if (!segment.empty()) shakes.push_back(ReadShake(segment));
    return shakes;
}

/// "state;SHAKE:SHAKE#state;SHAKE"
ByState<std::vector<ShakeParentData>> ReadShakesByState(std::string_view text) {
    ByState<std::vector<ShakeParentData>> all;
    for (auto group : SplitText(text, '#')) {
        group.remove_prefix(std::min(group.find_first_not_of(':'), group.size()));
        if (group.empty()) continue;
        const auto end = group.find(';');
        if (end == group.npos || end > group.find(':')) throw std::invalid_argument("A shake has no state.");
        AddOnce(all, std::string(group.substr(0, end)), ReadShakes(group.substr(end + 1)));
    }
    return all;
}

std::map<int, std::vector<ShakeParentData>> ReadShakesByPlace(std::string_view text) {
    std::map<int, std::vector<ShakeParentData>> all;
    int place = 0;
    for (const auto group : SplitText(text, '#')) {
        if (!group.empty()) all[place] = ReadShakes(group);
        ++place;
    }
    return all;
}

/// "state;1;0.1;0.2:2;0.3": for each hit the texts behind its number.
std::map<int, std::string> ReadHitDelays(std::string_view text) {
    std::map<int, std::string> all;
    for (const auto group : SplitText(text, '#')) {
        bool isFirst = true;
        for (const auto segment : SplitText(group, ':')) {
            const bool hasState = std::exchange(isFirst, false);
            if (segment.empty()) continue;
            Cells cells(segment);
            if (hasState) cells.Text();
            const int hit = cells.Int();
            AddOnce(all, hit, std::string(cells.Rest()));
        }
    }
    return all;
}

glm::vec3 ReadVector(std::string_view text) {
    const auto parts = SplitText(text, ',');
    return {StrictFloat(parts.at(0)), StrictFloat(parts.at(1)), StrictFloat(parts.at(2))};
}

// Braces read their values from left to right.

FaceData ReadFace(Cells& c) {
    return {c.Int(), c.Float(), c.Float()};
}
HidePlayer ReadHide(Cells& c) {
    return {c.Float(), c.Float()};
}
LightData ReadLight(Cells& c) {
    return {c.Float(), ReadVector(c.Text()), c.Float()};
}
ACESData ReadToneMapping(Cells& c) {
    return {c.Float(), c.Flag(), c.Float()};
}
SkyAndAmbientLightData ReadSky(Cells& c) {
    return {std::string(c.Text()), std::string(c.Text())};
}

ShieldData ReadShield(Cells& cells) {
    ShieldData shield;
    shield.isShield = cells.Int() == 1;
    shield.delay = cells.Float();
    shield.param = cells.Text();
    if (cells.HasMore()) shield.skyBoxName = cells.Text();
    if (cells.HasMore()) shield.fuseTime = cells.Float();
    return shield;
}

SceneModelData ReadSceneModel(Cells& cells) {
    SceneModelData model;
    model.delay = cells.Float();
    model.modelName = cells.Text();
    // Only the first entry of a group has room for it beside its state.
    if (cells.Count() >= 4) model.time = cells.Float();
    return model;
}

RadialBlurData ReadRadialBlur(Cells& cells) {
    RadialBlurData blur;
    for (float* field : {&blur.duration, &blur.delay, &blur.startFuse, &blur.endFuse, &blur.Intensity, &blur.StartWidth,
                         &blur.StartPosX, &blur.StartPosY})
        *field = cells.Float();
    return blur;
}

}  // namespace

FightActionData::FightActionData(const FightActionRecord& record, bool isAssist) {
    const int attack = isAssist ? record.AssistID : Cells(record.AttStr).Int();
    if (const auto row = Table::FightAttAction.Get(attack)) ReadAttack(*row);
    if (record.DefId == -1) return;
    if (const auto row = Table::FightDefAction.Get(record.DefId)) ReadDefence(*row);
}

void FightActionData::ReadAttack(const FightAttActionRecord& row) {
    attList = ReadSteps(row.ActStr);
    attEffectList = ReadNumbers(row.EffStr);
    bulletList = ReadNumbers(row.BulletStr);
    camList = ReadNumbers(row.CamStr);
    soundList = ReadNumbers(row.SoundStr);
    soundHitList = ReadNumbers<float>(row.SoundHitStr);
    faceList = ReadGroups(row.Face, ReadFace);
    shieldList = ReadGroups(row.Shield, ReadShield);
    hideList = ReadGroups(row.ShieldPlayer, ReadHide);
    textureList = ReadLines(row.TextureStr, Numbers<int>);
    splitSreenList = ReadNumbers(row.ChangeScreen);
    slowDownList = ReadLines(row.SlowSpeed, ReadSlowDowns);
    lightList = ReadGroups(row.LightControl, ReadLight);
    cardShowCut = ReadMoment(row.DrawTime);
    archiveCut = ReadMoment(row.HandBookNode);
    sceneModelDataList = ReadGroups(row.SceneModelData, ReadSceneModel);
    skyAndAmbientLightList = ReadGroups(row.SkyAndAmbientLight, ReadSky);
    showMainLightList = ReadGroups(row.ShowMainLight, [](Cells& cells) { return cells.Flag(); });
    acesList = ReadGroups(row.ACESData, ReadToneMapping);
    shakeList = ReadShakesByState(row.Shock);
    radialBlurList = ReadGroups(row.RadialBlur, ReadRadialBlur);
    HitDelayList = ReadHitDelays(row.HitDelay);

    // These two keep their defaults when they cannot be read.
    const auto offset = SplitText(row.AssistOffset, ':');
    const auto x = engine::ParseReal(offset[0]), z = engine::ParseReal(offset.size() > 1 ? offset[1] : "");
    if (x && z) AssistOffset = {*x, 0, *z};

    const auto process = SplitText(row.ProcessMoveData, ';');
    if (process.size() < 4) return;
    const auto goSpeed = engine::ParseReal(process[0]), backSpeed = engine::ParseReal(process[1]);
    const auto goType = engine::ParseInt32(process[2]), backType = engine::ParseInt32(process[3]);
    if (!goSpeed || !backSpeed || !goType || !backType) return;
    processGoSpeed = static_cast<float>(*goSpeed);
    processBackSpeed = static_cast<float>(*backSpeed);
    processGoType = static_cast<MoveType>(*goType);
    processBackType = static_cast<MoveType>(*backType);
}

void FightActionData::ReadDefence(const FightDefActionRecord& row) {
    defList = ReadSteps(row.DefStr);
    defEffectList = ReadNumbersByPlace(row.EffStr);
    defShakeList = ReadShakesByPlace(row.ShakeStr);
    defSoundList = ReadNumbersByPlace(row.HitSound);
}

}  // namespace client
