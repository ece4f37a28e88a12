/*
 * Looks for names and ids in the fight tables that lead nowhere. The constructor collects the
 * animator parameters and states that may be named; Run then rebuilds the action dictionaries and
 * walks the tables row by row. Two members tie the checks together: mPlace holds the row being
 * checked and begins the lines about its cells, and mTold lets each fault through once. The tables
 * have to be loaded before, since ids that point into an empty table are told as faults unless
 * that table is listed as damaged.
 */
#include "client/editortables/FightCheck.h"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "client/editortables/EditorTable.h"
#include "client/editortables/ProjectFiles.h"
#include "engine/base/Format.h"
#include "engine/base/Numbers.h"

namespace client::DataTableEditor {
namespace {

namespace fs = std::filesystem;
using engine::Format;

/// The parameters that the animator controllers of the project declare.
std::set<std::string> AnimatorParameters() {
    // One set for all controllers: a parameter counts as known as soon as one of them declares it,
    // whichever model the action is played on.
    std::set<std::string> names;
    ForEachJson(EditorTable::ModelPathBase, EditorTable::ControllerEndPath,
                [&](const std::string&, const engine::Json& controller) {
                    // Also false for a file whose root is no object, so at() is reached only when
                    // the key is there.
                    if (!controller.contains("parameters")) return;
                    for (const auto& [name, value] : controller.at("parameters").items()) names.insert(name);
                });
    return names;
}

class FightCheck {
public:
    // Keeps both arguments by reference, so they have to outlive the check. The initializer of
    // mParameters has run before this body. "inplace" is added only to a filled set, because an
    // empty one turns the check of parameters off.
    FightCheck(const DamagedRows& damaged, const std::function<void(const std::string& fault)>& tell)
        : mDamaged(damaged), mTell(tell) {
        // The fight itself reads this one: the attacker stays where it is.
        if (!mParameters.empty()) mParameters.insert("inplace");
        // A damaged table leaves mStates empty, and CheckStates then checks nothing. Otherwise the
        // lost states would be told as faults of the rows that use them.
        if (!mDamaged.tables.contains(LayoutOf<FightAniStateRecord>.name))
            for (const auto& row : EditorTable::RowsOf<FightAniStateRecord>) mStates.insert(row->Name);
    }

    void Run() {
        // AddFightAction refuses a name that is there already, so actions from an earlier load
        // have to go first.
        EditorTable::DicFightActionRecord.Clear();
        EditorTable::DicFightActionData.Clear();
        // Comes before the walks, so that a fault in an attack or defence row is told together
        // with an action that uses it. CheckAttack and CheckDefence find the same fault again and
        // stay silent; they tell it only for rows that no action brought up.
        for (const auto& row : EditorTable::RowsOf<FightActionRecord>) AddAction(row);
        ForEachWhole<FightActionRecord>([this](const auto& row) { CheckAction(row); });
        ForEachWhole<FightAttActionRecord>([this](const auto& row) { CheckAttack(row); });
        ForEachWhole<FightDefActionRecord>([this](const auto& row) { CheckDefence(row); });
        ForEachWhole<FightEffectRecord>([this](const auto& row) { CheckId<AttachPointRecord>("Mount", row.Mount); });
        ForEachWhole<FightBulletRecord>([this](const auto& row) { CheckBullet(row); });
        ForEachWhole<FightCameraExRecord>([this](const auto& row) { CheckCamera(row); });
        ForEachWhole<FightTextureRecord>([this](const auto& row) { CheckPicture(row); });
    }

private:
    template <class Row>
    bool IsDamaged(const Row& row) const {
        // The table belongs to the key, because different tables can use the same id.
        return mDamaged.rows.contains({LayoutOf<Row>.name, row.Id});
    }
    /// Each row that was read to its end. Its place begins the lines about it.
    template <class Row, class Visit>
    void ForEachWhole(const Visit& visit) {
        for (const auto& row : EditorTable::RowsOf<Row>) {
            if (IsDamaged(*row)) continue;
            mPlace = Format("{0}[{1}]", {LayoutOf<Row>.name, row->Id});
            visit(*row);
        }
    }
    void Tell(const std::string& fault) {
        if (mTold.insert(fault).second) mTell(fault);
    }
    // Gives lines such as "FightBullet[7] EndEffect: FightEffect has no row 9".
    void TellCell(const char* column, const std::string& fault) { Tell(mPlace + " " + column + ": " + fault); }

    /// -1 means none.
    template <class Row>
    void CheckId(const char* column, int id) {
        const std::string_view table = LayoutOf<Row>.name;
        // A damaged table may have lost just this row, so nothing is told about it.
        if (id != -1 && !EditorTable::RowsOf<Row>.Find(id) && !mDamaged.tables.contains(table))
            TellCell(column, Format("{0} has no row {1}", {table, id}));
    }
    // For these cells 0 means none as well, besides the -1 that CheckId passes over.
    void CheckSound(const char* column, int id) {
        if (id != 0) CheckId<SoundRecord>(column, id);
    }
    template <class Row, class Lists>
    void CheckIds(const char* column, const Lists& lists) {
        // An id that stands under several keys gives the same text each time, and Tell lets only
        // the first through.
        for (const auto& [key, ids] : lists)
            for (const int id : ids) CheckId<Row>(column, id);
    }

    void AddAction(const std::shared_ptr<FightActionRecord>& row) {
        try {
            EditorTable::AddFightAction(row);
        } catch (...) {
            // Several actions can use the row that is at fault.
            const std::string fault = engine::CaughtText();
            // The bare fault goes into mTold, without the action in front. If three actions use
            // one faulty row, only the first is named. IsDamaged is asked first, so that a damaged
            // action does not use up a fault that a whole one should be told with.
            if (!IsDamaged(*row) && mTold.insert(fault).second)
                mTell(Format("FightAction[{0}] {1}: {2}", {row->Id, row->Name, fault}));
        }
    }
    void CheckAction(const FightActionRecord& row) {
        // Only the part before the first semicolon is looked up: "101;205" checks 101. A part that
        // is no number is passed over here.
        if (const auto attack = engine::ParseInt32(SplitText(row.AttStr, ';')[0]))
            CheckId<FightAttActionRecord>("AttStr", *attack);
        CheckId<FightDefActionRecord>("DefId", row.DefId);
        CheckId<FightAttActionRecord>("AssistID", row.AssistID);
        // "7||9" checks 7 and 9. A part that is no number is looked up as 0, and so is told as a
        // missing row 0 unless the table has one.
        for (const std::string_view id : SplitText(row.AssistIDGroup, '|'))
            if (!id.empty()) CheckId<FightAttActionRecord>("AssistIDGroup", engine::ParseInt32(id).value_or(0));
    }

    /// An action of these rows alone. Null, after a fault was told, when a cell cannot be read.
    std::unique_ptr<FightActionData> Parse(std::shared_ptr<const FightAttActionRecord> attack,
                                           std::shared_ptr<const FightDefActionRecord> defence) {
        try {
            // A made-up action carries the rows. Its AttStr only has to be a number, as both
            // lookups answer with the given row whatever id they are asked for. That way a row can
            // be read even if no action uses it.
            FightActionRecord action;
            action.AttStr = "0";
            return std::make_unique<FightActionData>(
                action, false, [&](int) { return attack; }, [&](int) { return defence; });
        } catch (...) {
            // Told without mPlace, so that the text can match the one that AddAction noted in
            // mTold.
            Tell(engine::CaughtText());
            return nullptr;
        }
    }
    void CheckParameters(const char* column, const FightActionData::Steps& steps) {
        for (const auto& step : steps)
            for (const auto& [name, value] : step)
                if (!mParameters.empty() && !mParameters.contains(name))
                    TellCell(column, "no animator has the parameter " + name);
    }
    void CheckStates(const FightAttActionRecord& row, const FightActionData& data) {
        if (mStates.empty()) return;
        // The keys of these lists are state names. A list may allow one other key besides the
        // states: for TextureStr that is the row's own SkillBeginPic.
        const auto check = [this](const char* column, const auto& lists, const std::string& other = "") {
            for (const auto& [state, entries] : lists)
                if (!mStates.contains(state) && state != other) TellCell(column, "FightAniState has no state " + state);
        };
        check("EffStr", data.attEffectList);
        check("BulletStr", data.bulletList);
        check("CamStr", data.camList);
        check("SoundStr", data.soundList);
        check("SoundHitStr", data.soundHitList);
        check("Face", data.faceList);
        check("Shield", data.shieldList);
        check("TextureStr", data.textureList, row.SkillBeginPic);
        check("ChangeScreen", data.splitSreenList);
        check("SlowSpeed", data.slowDownList);
        check("LightControl", data.lightList);
        check("DrawTime", data.cardShowCut);
        check("ShieldPlayer", data.hideList);
        check("SceneModelData", data.sceneModelDataList);
        check("SkyAndAmbientLight", data.skyAndAmbientLightList);
        check("ShowMainLight", data.showMainLightList);
        check("ACESData", data.acesList);
        check("Shock", data.shakeList);
        check("RadialBlur", data.radialBlurList);
        check("HandBookNode", data.archiveCut);
    }
    void CheckAttack(const FightAttActionRecord& row) {
        // The walk hands out a reference, but Parse needs a shared pointer, hence the copy. The
        // defence stays null.
        const auto data = Parse(std::make_shared<FightAttActionRecord>(row), nullptr);
        if (!data) return;
        CheckParameters("ActStr", data->attList);
        CheckStates(row, *data);
        CheckIds<FightEffectRecord>("EffStr", data->attEffectList);
        CheckIds<FightBulletRecord>("BulletStr", data->bulletList);
        CheckIds<FightCameraExRecord>("CamStr", data->camList);
        CheckIds<FightTextureRecord>("TextureStr", data->textureList);
        CheckIds<SoundRecord>("SoundStr", data->soundList);
    }
    void CheckDefence(const FightDefActionRecord& row) {
        const auto data = Parse(nullptr, std::make_shared<FightDefActionRecord>(row));
        if (!data) return;
        CheckParameters("DefStr", data->defList);
        CheckIds<FightEffectRecord>("EffStr", data->defEffectList);
        CheckIds<SoundRecord>("HitSound", data->defSoundList);
    }

    void CheckBullet(const FightBulletRecord& row) {
        CheckId<AttachPointRecord>("Mount", row.Mount);
        CheckId<FightEffectRecord>("EndEffect", row.EndEffect);
        CheckSound("BeginSound", row.BeginSound);
        CheckSound("EndSound", row.EndSound);
        const std::string& route = row.BulletName;
        std::error_code missing;
        // The three words stand for routes without a file. Anything else has to be a file name
        // with its ending. With the error code, a path that cannot be examined counts as missing
        // instead of throwing.
        if (route != "Line" && route != "Rotate" && route != "NONE" &&
            !fs::is_regular_file(TalbeHelper::Path1 + "BezierData/" + route, missing))
            TellCell("BulletName", "there is no route \"" + route + "\" in Table/BezierData");
    }

    /// "name;1;1;2;1;1;2;…": seven cells for each camera.
    void CheckCamera(const FightCameraExRecord& row) {
        const auto cells = SplitText(row.BindParam, ';');
        // In "CamA;1;1;2;1;1;2;CamB;1" the second camera starts at cell 7. Its cell 9 is beyond
        // the end, so CamB is told. The size is tested before the cell is read, and the first
        // fault ends the check of this row.
        for (std::size_t i = 0; i < cells.size(); i += 7) {
            if (cells[i].empty()) continue;
            for (std::size_t cell = i + 1; cell < i + 7; ++cell)
                if (cell >= cells.size() || !engine::ParseInt32(cells[cell]))
                    return TellCell("BindParam", "six whole numbers belong behind " + std::string(cells[i]));
        }
    }
    void CheckPicture(const FightTextureRecord& row) {
        // "3;x;5" looks up 3 and 5 and tells of x; empty steps are passed over.
        for (const std::string_view step : SplitText(row.Display, ';')) {
            if (step.empty()) continue;
            if (const auto id = engine::ParseInt32(step))
                CheckId<FightTextureActionRecord>("Display", *id);
            else
                TellCell("Display", "Not a whole number: " + std::string(step));
        }
    }

    const DamagedRows& mDamaged;
    const std::function<void(const std::string& fault)>& mTell;
    // Empty, and then not checked, in a project that has none or whose table is damaged.
    std::set<std::string> mParameters = AnimatorParameters();
    std::set<std::string> mStates;

    // Set by ForEachWhole for each row. TellCell is of use only inside such a walk, as it would
    // name the row before otherwise.
    std::string mPlace;
    // Holds whole lines from Tell and bare faults from AddAction.
    std::set<std::string> mTold;
};

}  // namespace

void CheckFights(const DamagedRows& damaged, const std::function<void(const std::string& fault)>& tell) {
    // Each call starts afresh: it reads the controllers again, and tells again what an earlier
    // call told.
    FightCheck(damaged, tell).Run();
}

}  // namespace client::DataTableEditor
