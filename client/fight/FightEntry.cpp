#include "client/fight/FightEntry.h"

#include <algorithm>

#include "client/camera/CameraManager.h"
#include "client/camera/CameraShake.h"
#include "client/core/TimeScaleMgr.h"
#include "client/field/VirCamManager.h"
#include "client/fight/FightAction.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/tables/TableText.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

enum Refusal { None = 0, NobodyThere = -1, NoTarget = -2, NoRecord = -3, HelpForMany = -4 };

/// Who takes part, and how.
struct Participant {
    std::uint64_t id;
    std::shared_ptr<FightRun> run;
};

/// "Atk_3_X" has its changed show in "Atk_AC103_X", if there is such an action.
std::string ChangedName(const std::string& name) {
    const auto parts = SplitText(name, '_');
    int number = 1;
    if (parts.size() > 1) {
        std::string digits(parts[1]);
        std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
        if (!digits.empty()) number = engine::ParseInt32(digits).value_or(0);
    }
    std::string changed = std::string(parts[0]) + "_AC" + std::to_string(number + 100);
    if (parts.size() > 2) changed += "_" + std::string(parts.back());
    return TableHelper::GetFightActionRecord(changed) ? changed : name;
}

std::vector<int> ReadBullets(const std::string& text) {
    std::vector<int> multi;
    for (const auto cell : SplitText(text, ','))
        if (const auto number = engine::ParseInt32(cell)) multi.push_back(*number);
    return multi;
}

/// Null when a row is missing.
std::shared_ptr<FightRun> MakeRun(const std::shared_ptr<const FightRequest>& request, eActionType role,
                                  std::string_view row, const std::string& data) {
    auto run = std::make_shared<FightRun>();
    run->request = request;
    run->ActionType = role;
    run->fightActionData = TableHelper::GetFightActionData(data);
    if (const auto id = engine::ParseInt32(row)) run->data = Table::FightAttAction.Get(*id);
    if (!run->data || !run->fightActionData || run->fightActionData->attList.empty()) return nullptr;
    const bool assists = role == eActionType::ASSIST;
    run->multiBullet = ReadBullets(assists ? request->assistBulletStr : request->bulletStr);
    (assists ? run->MainAttackId : run->AssistId) = assists ? request->objId : request->assistId;
    run->AssistGroup = request->assistIdList;
    return run;
}

/// Empty when one of them has no row to play.
std::vector<Participant> FindParticipants(const std::shared_ptr<const FightRequest>& request,
                                          const FightActionRecord& record) {
    std::vector<Participant> all = {
        {request->objId, MakeRun(request, eActionType::MAINATTACK, SplitText(record.AttStr, ';')[0], record.Name)}};
    if (request->isGroupSkill) {
        const std::string data = record.Name + "Assist";
        const auto rows = SplitText(record.AssistIDGroup, '|');
        all.push_back(
            {request->assistId, MakeRun(request, eActionType::ASSIST, std::to_string(record.AssistID), data)});
        for (std::size_t i = 0; i < request->assistIdList.size(); ++i)
            all.push_back({request->assistIdList[i],
                           MakeRun(request, eActionType::ASSIST, i < rows.size() ? rows[i] : "", data)});
    }
    const bool isComplete = std::ranges::all_of(all, [](const Participant& one) { return one.run != nullptr; });
    return isComplete ? all : std::vector<Participant>();
}

int Refuse(Refusal why, const std::string& line) {
    engine::LogError(line);
    return why;
}

}  // namespace

engine::Routine FightEntry::StartPlayAction(std::shared_ptr<FightRequest> request) {
    if (const auto cameras = VirCamManager::Instance; cameras && !cameras->IsDefaultCam()) {
        cameras->PlayeDefaultVirtualCam();
        co_await engine::Seconds(0.3);
    }
    PlayAction(request);
}

void FightEntry::PlayAction(const std::shared_ptr<FightRequest>& request) {
    engine::LogInfo("PlayAction " + request->name);
    if (TryPlayAction(request) == None) return;
    LuaCall::Do(LuaFunc::PlayCardShowCut);
    LuaCall::Do(LuaFunc::HitOver, request->objId);
    LuaCall::Do(LuaFunc::OnCastOver, request->objId);
}

int FightEntry::TryPlayAction(const std::shared_ptr<FightRequest>& request) {
    FightRequest& asked = *request;
    const ObjManagerEx& objects = ObjManagerEx::Instance();
    if (asked.helpObjId && asked.targetList.size() > 1) return Refuse(HelpForMany, "More than one dozen And Help");
    if (!objects.GetObj(asked.objId))
        return Refuse(NobodyThere, "player is mising id = " + std::to_string(asked.objId));
    if (asked.isGroupSkill) {
        if (!objects.GetObj(asked.assistId))
            return Refuse(NobodyThere, "assist is mising id = " + std::to_string(asked.assistId));
        for (const std::uint64_t id : asked.assistIdList)
            if (!objects.GetObj(id)) return Refuse(NobodyThere, "assist i  is mising id = " + std::to_string(id));
    }
    const bool hasPoint = asked.x != FightRequest::NoPoint && asked.z != FightRequest::NoPoint;
    if (asked.targetList.empty() && !hasPoint) return Refuse(NoTarget, "Action NO Target And Pos Is Error");
    if (!asked.targetList.empty() && asked.helpObjId) asked.targetList[0].push_back(asked.helpObjId);
    if (asked.bChangeShow || asked.isSkipSkill) asked.name = ChangedName(asked.name);

    const auto record = TableHelper::GetFightActionRecord(asked.name);
    const auto participants = record ? FindParticipants(request, *record) : std::vector<Participant>();
    if (participants.empty()) return Refuse(NoRecord, "FightActionRecord Is nil name = " + asked.name);
    // The scripts may remove some when others begin.
    for (const auto& [id, run] : participants)
        if (FightAction* action = FightAction::Of(id)) action->PlayAction(run);
    return None;
}

void FightEntry::OnPlayDefHit(std::uint64_t defId, std::uint64_t attId, float defSlowdown, float defDelay) {
    FightAction* defender = FightAction::Of(defId);
    if (defender && ObjManagerEx::Instance().GetObj(attId)) defender->defence.OnHit(attId, defSlowdown, -1, defDelay);
}

void FightEntry::OnClearAllSkillEffect(std::uint64_t objId) {
    if (FightAction* action = FightAction::Of(objId)) {
        action->OnClearFightHitData();
        action->OnSetSkipSkillName();
        action->Player()->ResetAnimator();
        action->OnReplaySkill(true);
    }
    const auto cameras = CameraManager::Instance;
    const auto shake = cameras ? cameras->GetCurCameraShakeComponent() : nullptr;
    if (shake && shake->IsShaking()) shake->OpenShake = false;
}

void FightEntry::SetAllPlayerActionSpeed(float speed) {
    TimeScaleMgr::Instance.SetGameScale(speed);
}
void FightEntry::PauseAction() {
    TimeScaleMgr::Instance.SetGameScale(0);
}
void FightEntry::ResumeAction() {
    TimeScaleMgr::Instance.SetGameScale(1);
}

}  // namespace client
