/*
 * Fills the shared RowsOf tables and derives lookups from them: models by file name, dialogue
 * lines by group and step, and fight actions by name. To gather files, the code starts at the id
 * lists of an action, follows the ids to their rows, and adds the file names found there to a
 * FightResource. The order counts: the fight tables have to be loaded before the actions are taken
 * apart, and the actions have to be in their dictionaries before files are gathered.
 */
#include "client/editortables/EditorTable.h"

#include <algorithm>
#include <boost/unordered/unordered_flat_map.hpp>
#include <filesystem>
#include <stdexcept>

#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace client::DataTableEditor::EditorTable {
namespace {

// Behind the action's name this makes the key of the assistant's version: "Slash" is also stored
// as "SlashAssist".
constexpr const char* Assist = "Assist";

/// By group and step. Loads only add to it.
boost::unordered_flat_map<std::pair<int, int>, std::shared_ptr<TimelineDialogueRecord>> TimelineDialogueTableEx;

template <class Row>
void AddNew(KeyedRows<std::string, Row>& rows, const std::string& name, std::shared_ptr<Row> row) {
    // Checked before Set, so the entry that came first stays as it is when a second one wants its
    // name.
    if (rows.Find(name)) throw std::invalid_argument("There are two fight actions " + name);
    rows.Set(name, std::move(row));
}

// Both versions of an action come from the same row, and only the flag differs. The attack and
// defence rows are looked up in the global tables, which therefore have to be loaded.
std::shared_ptr<const FightActionDataEditor> ReadAction(const FightActionRecord& row, bool isAssist) {
    return std::make_shared<const FightActionDataEditor>(row, isAssist, GetFightAttAction, GetFightDefAction);
}

/// Follows the ids of an action through the tables.
class Gatherer {
public:
    // Keeps references only, so both arguments have to outlive the gatherer. Files go straight
    // into the caller's lists, next to what is there already.
    Gatherer(FightResource& all, const MissingRow& missing) : mAll(all), mMissing(missing) {}

    // Effects of the attack and of the defence end up in the same list, and so do both kinds of
    // sounds.
    void Add(const FightActionDataEditor& action) {
        const auto effect = [this](int id) { AddEffect(id, "攻击特效:"); };
        const auto sound = [this](int id) { AddSound(id); };
        ForEach(action.attEffectList, effect);
        ForEach(action.bulletList, [this](int id) { AddBullet(id); });
        ForEach(action.defEffectList, effect);
        ForEach(action.textureList, [this](int id) { AddPicture(id); });
        ForEach(action.soundList, sound);
        ForEach(action.defSoundList, sound);
        ForEach(action.camList, [this](int id) { AddCamera(id); });
    }

private:
    template <class Lists, class Visit>
    static void ForEach(const Lists& lists, const Visit& visit) {
        for (const auto& [key, ids] : lists)
            for (const int id : ids) visit(id);
    }

    // An id of -1 means none and is not passed to the callback, which may be empty. Null tells the
    // caller to skip the id.
    template <class Row>
    std::shared_ptr<Row> Find(int id) const {
        auto row = RowsOf<Row>.Find(id);
        if (!row && id != -1 && mMissing) mMissing(LayoutOf<Row>.name, id);
        return row;
    }
    void AddPath(ResourcePaths& paths, const std::string& folder, const std::string& name, const std::string& ending,
                 const char* label) {
        // Without this, an empty cell would give a path of folder and ending alone.
        if (name.empty()) return;
        // With the default folders, an effect "Fire" becomes "Res/Effect_/Skill/Fire.prefab".
        mPath.assign(folder).append(name).append(ending);
        // OnLog tests LogOpenState too. Testing it here saves joining the text while the log is
        // off.
        if (paths.Add(mPath, false) && LogOpenState) OnLog(label + mPath);
    }
    void AddEffectFile(const std::string& name, const char* label) {
        AddPath(mAll.EffList, EffectPathBase, name, ResEndPath, label);
    }

    void AddEffect(int id, const char* label) {
        if (const auto row = Find<FightEffectRecord>(id)) AddEffectFile(row->Name, label);
    }
    // A bullet leads to two effects: its own Name is a file in the effect folder, while EndEffect
    // is an id that takes one more step through FightEffect.
    void AddBullet(int id) {
        const auto row = Find<FightBulletRecord>(id);
        if (!row) return OnLog("找不到 FightBullet:" + std::to_string(id));
        AddEffectFile(row->Name, "子弹发射特效:");
        AddEffect(row->EndEffect, "子弹结束特效:");
    }
    void AddPicture(int id) {
        const auto row = Find<FightTextureRecord>(id);
        if (!row) return;
        for (const auto& name : {row->Effect, row->EffectExtra.first, row->EffectExtra.second})
            AddEffectFile(name, "立绘特效:");
        for (const auto& name : {row->Icon, row->Icon1})
            AddPath(mAll.TextureList, TexturePathBase, name, "", "立绘图片:");
    }
    void AddSound(int id) {
        if (const auto row = Find<SoundRecord>(id))
            AddPath(mAll.SoundList, ResPathBase, row->FullPathName, "", "声音:");
    }
    void AddCamera(int id) {
        if (const auto row = Find<FightCameraExRecord>(id))
            AddPath(mAll.CamList, CameraPathBase, row->Name, ResEndPath, "摄像机:");
    }

    FightResource& mAll;
    const MissingRow& mMissing;
    /// Reused for each path: most are known already, and need no text of their own.
    std::string mPath;
};

// Throws rather than answer null, so callers can use the result at once. An action that could not
// be read stands in DicFightActionRecord only, and ends here when its files are gathered.
const FightActionDataEditor& ActionOf(const std::string& name) {
    if (const auto action = DicFightActionData.Find(name)) return *action;
    throw std::out_of_range("There is no fight action " + name);
}

// The member pointer chooses the column, and the operation names the caller in the log. This line
// is written whatever LogOpenState says.
std::optional<std::string> OfModel(int id, std::string CharModelRecord::*path, const char* operation) {
    if (const auto row = GetCharModel(id)) return *row.*path;
    engine::LogError(engine::Format("Error : {0}    tbCharModel  have not data", {operation}));
    return std::nullopt;
}

}  // namespace

void OnLog(const std::string& text) {
    if (LogOpenState) engine::LogError(text);
}

void Init() {
    // Overrides the folder in the layout, which is Game. OnInitCharModelTable reads from there,
    // into the same RowsOf.
    Loader<CharModelRecord>::Load(TableFolder::Config);
    Loader<CharacterBaseRecord>::Load();
}

void InitTimelineTable() {
    OnInitCharModelTable();
    Loader<CreateTimelineRecord>::Load();
}

void InitFileName2DataTable() {
    OnInitCharModelTable();
    // The key is the file name without folder and ending: "Res/Model/Hero.prefab" gives "Hero".
    // Models that share a file stand together under one key.
    for (const auto& row : RowsOf<CharModelRecord>)
        DicFileName2CharModel[std::filesystem::path(row->ResPath).stem().string()].push_back(row);
}

void InitTimelineDialogueAndSound() {
    OnInitSoundTable();
    Loader<TimelineDialogueRecord>::Load();
    for (const auto& row : RowsOf<TimelineDialogueRecord>) TimelineDialogueTableEx[{row->GroupId, row->StepId}] = row;
}

void InitFightActionDictionary() {
    OnInitFightActionTable();
    OnInitFightAttActionTable();
    OnInitFightTextureTable();
    OnInitFightDefActionTable();
    OnInitFightCameraExTable();
    OnInitFightEffectTable();
    OnInitSoundTable();
    OnInitFightBulletTable();
    // Has to come last, because it looks up attack and defence rows while it reads the actions.
    InitFightActionDictionaryEx();
}

void InitFightActionDictionaryEx() {
    // Names left from an earlier call would make AddNew refuse the same actions now.
    DicFightActionRecord.Clear();
    DicFightActionData.Clear();
    for (const auto& row : RowsOf<FightActionRecord>) {
        try {
            AddFightAction(row);
        } catch (...) {
            // Whoever gathers its files shall not take it for one that needs none.
            if (!DicFightActionRecord.Find(row->Name)) DicFightActionRecord.Set(row->Name, row);
            // Ends the loop, so the rows behind this one are in neither dictionary.
            throw;
        }
    }
}

void AddFightAction(const std::shared_ptr<FightActionRecord>& row) {
    // Both versions are read before anything is stored, so a row that cannot be read leaves the
    // dictionaries untouched.
    auto action = ReadAction(*row, false);
    auto assist = row->AssistID != -1 ? ReadAction(*row, true) : nullptr;
    AddNew(DicFightActionRecord, row->Name, row);
    AddNew(DicFightActionData, row->Name, std::move(action));
    if (assist) AddNew(DicFightActionData, row->Name + Assist, std::move(assist));
}

std::shared_ptr<TimelineDialogueRecord> GetTimelineDialogue(int group, int step) {
    const auto found = TimelineDialogueTableEx.find({group, step});
    return found == TimelineDialogueTableEx.end() ? nullptr : found->second;
}

std::optional<std::string> GetCharModelPath(int id) {
    return OfModel(id, &CharModelRecord::ResPath, "GetCharModelPath");
}

std::optional<std::string> GetCharModelTimelineAnimPath(int id) {
    return OfModel(id, &CharModelRecord::AnimPath, "GetCharModelTimelineAnimPath");
}

std::vector<std::string> GetCardTextureByModelName(const std::string& fileName) {
    std::vector<std::string> pictures;
    const auto models = DicFileName2CharModel.find(fileName);
    // An unknown file name gives an empty list, without a line in the log.
    if (models == DicFileName2CharModel.end()) return pictures;
    for (const auto& row : models->second)
        for (const auto& name : {row->SkillResPath, row->CombinationSkillPic}) {
            const std::string path = TexturePathBase + "/" + name;
            // Models that share a file can also share a picture. It is listed once, at the place
            // where it came up first.
            if (!name.empty() && std::ranges::find(pictures, path) == pictures.end()) pictures.push_back(path);
        }
    return pictures;
}

FightResource GetFightResource(const std::string& acName, const MissingRow& missing) {
    FightResource all;
    Gatherer gatherer(all, missing);
    // Walks the records and not the data, so that an action that could not be read is met and
    // throws in ActionOf, instead of being passed over.
    for (const auto& row : DicFightActionRecord) {
        // An empty text is found in each name, and so gathers the files of all actions.
        if (row->Name.find(acName) == row->Name.npos) continue;
        gatherer.Add(ActionOf(row->Name));
        if (const auto assist = DicFightActionData.Find(row->Name + Assist)) gatherer.Add(*assist);
    }
    return all;
}

void GetFightResourceOperation(const std::string& acName, FightResource& fr, const MissingRow& missing) {
    // Takes this one entry only. The assistant's files need a call of their own, with "Assist"
    // behind the name.
    Gatherer(fr, missing).Add(ActionOf(acName));
}

}  // namespace client::DataTableEditor::EditorTable
