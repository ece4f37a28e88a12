/*
 * Unpacks the text cells of a fight action's attack and defence rows into lists keyed by state,
 * hit number or place. The separators nest: '#' outside, then ':', then ';' between single values,
 * with '|' inside a shake and ',' inside a vector. Small readers take one entry from Cells,
 * ReadGroups and ReadLines repeat them over a whole column, and RowCells adds table, row and
 * column to what they throw. One damaged cell thus ends the constructor, save in the columns of
 * ReadAssistOffset and ReadProcessMove, which fall back to defaults.
 */
#include "client/tables/FightActionData.h"

#include <algorithm>
#include <stdexcept>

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
    // The cells are views into `text`, which must outlive this object.
    explicit Cells(std::string_view text) : mText(text), mCells(SplitText(text, ';')) {}

    std::string_view Text() {
        if (!HasMore()) throw std::out_of_range("An entry has too few values.");
        return mCells[mNext++];
    }
    int Int() { return StrictInt(Text()); }
    float Float() { return StrictFloat(Text()); }
    /// "1", and nothing else.
    bool Flag() { return Text() == "1"; }

    /// The rest of the text.
    std::string_view Rest() const {
        // Each cell points into mText, so its distance from the start tells where the rest begins.
        // After the first cell of "1;0.1;0.2" the rest is "0.1;0.2", separators included.
        return HasMore() ? mText.substr(static_cast<std::size_t>(mCells[mNext].data() - mText.data())) : "";
    }

    bool HasMore() const { return mNext < mCells.size(); }
    std::size_t Count() const { return mCells.size(); }

private:
    std::string_view mText;
    std::vector<std::string_view> mCells;
    std::size_t mNext = 0;
};

// The key's type is taken from the map alone, so an argument of another type is converted instead
// of confusing the deduction. Two groups without a state share the empty key and count as a
// repeat.
template <class Key, class T>
void AddOnce(CellMap<Key, T>& map, std::type_identity_t<Key> key, T value) {
    if (map.find(key)) throw std::invalid_argument("A key occurs twice.");
    map.emplace_back(std::move(key), std::move(value));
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
        // An empty entry makes no step, so the steps behind it move up; the readers by place count
        // such gaps instead.
        if (entry.empty()) continue;
        auto& step = steps.emplace_back();
        for (Cells cells(entry); cells.HasMore();) {
            const auto name = cells.Text();
            // A name must have a number behind it. An empty name passes over its value unread,
            // which keeps the pairs aligned, and the empty cell after a trailing ';' simply ends
            // the entry.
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
        // The numbers of a repeated state are not even read, so damage in them goes unnoticed. A
        // state without numbers gets an empty list.
        if (!all.find(state)) all.emplace_back(std::move(state), Numbers<T>(cells));
    }
    return all;
}

/// "1;2::3", by place.
CellMap<int, std::vector<int>> ReadNumbersByPlace(std::string_view text) {
    CellMap<int, std::vector<int>> all;
    int place = 0;
    for (const auto piece : SplitText(text, ':')) {
        // Empty pieces still count: "1;2::3" gives 0 the numbers 1 and 2, and 2 the number 3,
        // while 1 has no entry.
        if (Cells cells(piece); !piece.empty()) all.emplace_back(place, Numbers<int>(cells));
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
                // Only the first segment carries the state. With a reader of two numbers,
                // "idle;1;2:3;4" gives idle the entries (1, 2) and (3, 4). Cells that `read` does
                // not take are ignored.
                if (isFirst) state = cells.Text();
                entries.push_back(read(cells));
            }
            // Cleared even when the first segment was empty: the state then stays empty, and the
            // next segment is read as values only.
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
        // Taken before the call below, because the order in which arguments are evaluated is not
        // fixed and `read` must start behind the state.
        std::string state(cells.Text());
        AddOnce(all, std::move(state), read(cells));
    }
    return all;
}

// Reads threes of delay, duration and one more value up to the end of the line. An empty delay
// drops its whole three, so "0.5;1;0.2;;;;2;1;0.3" gives two entries, and a trailing ';' does no
// harm.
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
    // A trailing ';' makes a third cell, so "state;1.5;" gives nothing as well. With exactly two
    // cells, a second one that is no number throws.
    if (cells.Count() != 2) return {};
    ByState<float> moment;
    std::string state(cells.Text());
    moment.emplace_back(std::move(state), cells.Float());
    return moment;
}

/// Up to four directions with "|" between them; an empty one stays as it is.
ShakeParentData ReadShake(std::string_view text) {
    ShakeParentData shake;
    ShakeChildData* const directions[] = {&shake.HorizontalShakeData, &shake.VerticalShakeData, &shake.RotateShakeData,
                                          &shake.FovShakeData};
    std::size_t next = 0;
    for (const auto part : SplitText(text, '|')) {
        // The place of a part chooses its direction, and an empty part uses up its place: "A||B"
        // sets the horizontal and the rotating shake. A fifth part and those after it land on the
        // last direction again and overwrite it.
        ShakeChildData& to = *directions[std::min<std::size_t>(next++, 3)];
        if (part.empty()) continue;
        Cells cells(part);
        // All seven cells must be there, in this order; only the curve's name is taken as plain
        // text.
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
        // Leading ':' are cut off so that the state comes first. Where the group holds nothing
        // else, the search finds no place, and the minimum cuts off the whole group.
        group.remove_prefix(std::min(group.find_first_not_of(':'), group.size()));
        if (group.empty()) continue;
        const auto end = group.find(';');
        // The state ends at the first ';', which must come before any ':'. "a:b;1" fails, since
        // its first segment would have no state.
        if (end == group.npos || end > group.find(':')) throw std::invalid_argument("A shake has no state.");
        // What follows the state is cut into shakes as text, because each shake splits at '|'
        // before it splits at ';'.
        AddOnce(all, std::string(group.substr(0, end)), ReadShakes(group.substr(end + 1)));
    }
    return all;
}

CellMap<int, std::vector<ShakeParentData>> ReadShakesByPlace(std::string_view text) {
    CellMap<int, std::vector<ShakeParentData>> all;
    int place = 0;
    for (const auto group : SplitText(text, '#')) {
        if (!group.empty()) all.emplace_back(place, ReadShakes(group));
        // Empty groups count too, so the key is the group's position in the cell.
        ++place;
    }
    return all;
}

/// "state;1;0.1;0.2:2;0.3": for each hit the texts behind its number.
CellMap<int, std::string> ReadHitDelays(std::string_view text) {
    CellMap<int, std::string> all;
    for (const auto group : SplitText(text, '#')) {
        bool isFirst = true;
        for (const auto segment : SplitText(group, ':')) {
            // The first segment of a group uses up this flag even when it is empty; the one behind
            // it then starts with the hit number.
            const bool hasState = std::exchange(isFirst, false);
            if (segment.empty()) continue;
            Cells cells(segment);
            if (hasState) cells.Text();
            const int hit = cells.Int();
            // The state is dropped and all groups share one map, so a hit number may occur once in
            // the whole cell. "atk;1;0.1;0.2:2;0.3" gives 1 the text "0.1;0.2" and 2 the text
            // "0.3".
            AddOnce(all, hit, std::string(cells.Rest()));
        }
    }
    return all;
}

// Commas keep the three numbers within one ';' cell, so to Cells the vector is a single value.
// Parts beyond the third are ignored.
glm::vec3 ReadVector(std::string_view text) {
    const auto parts = SplitText(text, ',');
    if (parts.size() < 3) throw std::out_of_range("A rotation has too few values.");
    return {StrictFloat(parts[0]), StrictFloat(parts[1]), StrictFloat(parts[2])};
}

// Braces read their values from left to right.

FaceData ReadFace(Cells& c) {
    return {c.Int(), c.Float(), c.Float()};
}
bool ReadFlag(Cells& c) {
    return c.Flag();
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

// The first three cells are required and the last two may be left out from the end: a fuse time
// needs the cell of the sky box before it.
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
    // The order of this list is the order of the cells, and all eight are required.
    for (float* field : {&blur.duration, &blur.delay, &blur.startFuse, &blur.endFuse, &blur.Intensity, &blur.StartWidth,
                         &blur.StartPosX, &blur.StartPosY})
        *field = cells.Float();
    return blur;
}

// These two keep their defaults when they cannot be read.

/// "1.5:-2"
void ReadAssistOffset(std::string_view text, FightActionData& data) {
    const auto offset = SplitText(text, ':');
    // Both numbers must be readable, or neither is used. "1.5:-2" becomes (1.5, 0, -2).
    const auto x = engine::ParseReal(offset[0]), z = engine::ParseReal(offset.size() > 1 ? offset[1] : "");
    if (x && z) data.AssistOffset = {*x, 0, *z};
}

/// "goSpeed;backSpeed;goType;backType"
void ReadProcessMove(std::string_view text, FightActionData& data) {
    const auto process = SplitText(text, ';');
    if (process.size() < 4) return;
    const auto goSpeed = engine::ParseReal(process[0]), backSpeed = engine::ParseReal(process[1]);
    const auto goType = engine::ParseInt32(process[2]), backType = engine::ParseInt32(process[3]);
    // All four are checked before the first is stored, so the data never holds a mix of read
    // values and defaults.
    if (!goSpeed || !backSpeed || !goType || !backType) return;
    data.processGoSpeed = static_cast<float>(*goSpeed);
    data.processBackSpeed = static_cast<float>(*backSpeed);
    data.processGoType = static_cast<MoveType>(*goType);
    data.processBackType = static_cast<MoveType>(*backType);
}

/// Reads the cells of one row. The exception for a damaged cell names its table, row and column.
struct RowCells {
    const char* table;
    int id;

    template <class Read>
    auto operator()(const char* column, const std::string& cell, const Read& read) const {
        // Whatever standard exception the reader throws comes out as one type, with a text such as
        // "FightAction[12] AttStr: ..." that leads to the cell.
        try {
            return read(cell);
        } catch (const std::exception& error) {
            throw std::invalid_argument(engine::Format("{0}[{1}] {2}: {3}", {table, id, column, error.what()}));
        }
    }
};

}  // namespace

FightActionData::FightActionData(const FightActionRecord& record, bool isAssist, const FindAttack& findAttack,
                                 const FindDefence& findDefence) {
    const RowCells read{"FightAction", record.Id};
    // An assist takes its attack row straight from AssistID, and AttStr is then not read at all;
    // otherwise the first cell of AttStr names the row.
    const int attack =
        isAssist ? record.AssistID : read("AttStr", record.AttStr, [](const auto& cell) { return Cells(cell).Int(); });
    // A row that is not found leaves its half of the data at the defaults and is no error.
    if (const auto row = findAttack(attack)) ReadAttack(*row);
    if (record.DefId == -1) return;
    if (const auto row = findDefence(record.DefId)) ReadDefence(*row);
}

void FightActionData::ReadAttack(const FightAttActionRecord& row) {
    const RowCells read{"FightAttAction", row.Id};
    // These turn a reader of one entry into a reader of a whole column. The entry reader is
    // captured by value, since the returned function outlives the parameter.
    const auto groups = [](const auto& entry) { return [entry](const auto& cell) { return ReadGroups(cell, entry); }; };
    const auto lines = [](const auto& entry) { return [entry](const auto& cell) { return ReadLines(cell, entry); }; };

    attList = read("ActStr", row.ActStr, ReadSteps);
    attEffectList = read("EffStr", row.EffStr, ReadNumbers<int>);
    bulletList = read("BulletStr", row.BulletStr, ReadNumbers<int>);
    camList = read("CamStr", row.CamStr, ReadNumbers<int>);
    soundList = read("SoundStr", row.SoundStr, ReadNumbers<int>);
    soundHitList = read("SoundHitStr", row.SoundHitStr, ReadNumbers<float>);
    faceList = read("Face", row.Face, groups(ReadFace));
    shieldList = read("Shield", row.Shield, groups(ReadShield));
    hideList = read("ShieldPlayer", row.ShieldPlayer, groups(ReadHide));
    textureList = read("TextureStr", row.TextureStr, lines(Numbers<int>));
    splitSreenList = read("ChangeScreen", row.ChangeScreen, ReadNumbers<int>);
    slowDownList = read("SlowSpeed", row.SlowSpeed, lines(ReadSlowDowns));
    lightList = read("LightControl", row.LightControl, groups(ReadLight));
    cardShowCut = read("DrawTime", row.DrawTime, ReadMoment);
    archiveCut = read("HandBookNode", row.HandBookNode, ReadMoment);
    sceneModelDataList = read("SceneModelData", row.SceneModelData, groups(ReadSceneModel));
    skyAndAmbientLightList = read("SkyAndAmbientLight", row.SkyAndAmbientLight, groups(ReadSky));
    showMainLightList = read("ShowMainLight", row.ShowMainLight, groups(ReadFlag));
    acesList = read("ACESData", row.ACESData, groups(ReadToneMapping));
    shakeList = read("Shock", row.Shock, ReadShakesByState);
    radialBlurList = read("RadialBlur", row.RadialBlur, groups(ReadRadialBlur));
    HitDelayList = read("HitDelay", row.HitDelay, ReadHitDelays);

    // Gathers into mStates the keys of the lists passed below. A new list keyed by state adds its
    // states only when it is passed here too.
    const auto note = [this](const auto&... lists) {
        (std::ranges::for_each(lists, [this](const auto& entry) { mStates.insert(entry.first); }), ...);
    };
    note(attEffectList, camList, soundList, soundHitList, faceList, shieldList, hideList, textureList, slowDownList,
         lightList, cardShowCut, archiveCut, sceneModelDataList, skyAndAmbientLightList, showMainLightList, acesList,
         shakeList, radialBlurList);

    // Called without `read`, as these two leave the defaults in place when their text cannot be
    // used.
    ReadAssistOffset(row.AssistOffset, *this);
    ReadProcessMove(row.ProcessMoveData, *this);
}

void FightActionData::ReadDefence(const FightDefActionRecord& row) {
    const RowCells read{"FightDefAction", row.Id};
    defList = read("DefStr", row.DefStr, ReadSteps);
    // The defence lists for effects, shakes and sounds are keyed by place from 0, not by state, so
    // they add nothing to mStates.
    defEffectList = read("EffStr", row.EffStr, ReadNumbersByPlace);
    defShakeList = read("ShakeStr", row.ShakeStr, ReadShakesByPlace);
    defSoundList = read("HitSound", row.HitSound, ReadNumbersByPlace);
}

}  // namespace client
