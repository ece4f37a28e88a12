/*
 * Takes a request from the scripts through its checks to the units that play it. StartPlayAction
 * first brings back the default camera where another one shows, then hands on to PlayAction.
 * TryPlayAction checks the whole request and looks up its rows before the first unit begins, so a
 * refusal leaves no half-begun action. A refusal ends in TellRefused, and so does AnswerFor when
 * nobody else has answered. Both routines enter their request in one list, from which LeaveWaiting
 * takes the runs of units that are cleared or begin something newer.
 */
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

// Zero has to stay the success value: PlayAction treats each other result as a refusal and tells
// the scripts.
enum Refusal { None = 0, NobodyThere = -1, NoTarget = -2, NoRecord = -3, HelpForMany = -4 };

/// Requests that owe the scripts something without a unit that plays: they wait for the usual camera, or have done so,
/// or somebody else answers them. The oldest first.
std::vector<std::weak_ptr<FightRequest>> waiting;

/// The unit is skipped, or begins that action: what was asked of it before does not begin any more.
void LeaveWaiting(std::uint64_t unit, const FightRequest* next = nullptr) {
    // The list holds its requests weakly, so those that are gone are swept out here, before the
    // walk.
    std::erase_if(waiting, [](const auto& one) { return one.expired(); });
    for (const auto& weak : waiting) {
        const auto request = weak.lock();
        if (!request) continue;
        // The list is in order of age, so reaching the beginning request means that the rest is
        // newer and keeps its runs.
        if (request.get() == next) return;
        for (const auto& run : request->Runs())
            if (run->unit == unit && run->action.expired()) request->Leave(*run);
    }
}

/// "Atk_3_X" has its changed show in "Atk_AC103_X", if there is such an action.
std::string ChangedName(const std::string& name) {
    // "Atk_3_X" gives 3 and so "Atk_AC103_X"; "Atk" alone keeps the 1 and gives "Atk_AC101". Of
    // more than three parts only the first, the number and the last survive. Without a record for
    // the new name the old one stays.
    const auto parts = SplitText(name, '_');
    int number = 1;
    if (parts.size() > 1) {
        std::string digits(parts[1]);
        std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
        if (!digits.empty()) number = engine::ParseInt32(digits).value_or(0);
    }
    // Widened before the addition, because a number near the upper limit of an int would overflow
    // with 100 more.
    std::string changed = std::string(parts[0]) + "_AC" + std::to_string(std::int64_t{number} + 100);
    if (parts.size() > 2) changed += "_" + std::string(parts.back());
    return TableHelper::GetFightActionRecord(changed) ? changed : name;
}

std::vector<int> ReadBullets(const std::string& text) {
    // A cell that is no number is dropped without a trace, and those after it move up one place.
    std::vector<int> multi;
    for (const auto cell : SplitText(text, ','))
        if (const auto number = engine::ParseInt32(cell)) multi.push_back(*number);
    return multi;
}

/// False when a row is missing.
bool FindRows(FightRun& run, std::string_view row, const std::string& data) {
    // Data that is not found leaves the run with what it had, so the check at the end looks at
    // whatever data is set by then.
    const FightWish& wish = run.request.wish;
    if (const auto found = TableHelper::GetFightActionData(data)) run.fightActionData = found;
    if (const auto id = engine::ParseInt32(row)) run.data = Table::FightAttAction.Get(*id);
    run.multiBullet = ReadBullets(run.ActionType == eActionType::ASSIST ? wish.assistBulletStr : wish.bulletStr);
    return run.data && !run.fightActionData->attList.empty();
}

/// False when one of those who take part has no row to play.
bool FindRows(const FightRequest& request, const FightActionRecord& record) {
    // Rows go by the position of the run: the first takes the head of AttStr, the second AssistID,
    // the others AssistIDGroup from its start. With "7|8" the third run gets 7, the fourth 8, and
    // a fifth an empty row. This relies on the order in which FightRequest adds its runs.
    const auto assistants = SplitText(record.AssistIDGroup, '|');
    const std::string first = std::to_string(record.AssistID), data = record.Name + "Assist";
    const auto& runs = request.Runs();
    bool isComplete = FindRows(*runs[0], SplitText(record.AttStr, ';')[0], record.Name);
    for (std::size_t i = 1; i < runs.size(); ++i) {
        const std::string_view row = i == 1 ? first : i - 2 < assistants.size() ? assistants[i - 2] : "";
        // The call stands before the && so that the remaining runs are still looked up after one
        // has failed.
        isComplete = FindRows(*runs[i], row, data) && isComplete;
    }
    return isComplete;
}

int Refuse(Refusal why, const std::string& line) {
    engine::LogError(line);
    return why;
}

}  // namespace

engine::Routine FightEntry::StartPlayAction(std::shared_ptr<FightRequest> request) {
    if (const auto cameras = VirCamManager::Instance; cameras && !cameras->IsDefaultCam()) {
        // Entered before the wait, so that LeaveWaiting can take units out of the request during
        // these 0.3 seconds. If all of them have left by then, nothing is played and nothing is
        // told.
        waiting.push_back(request);
        cameras->PlayeDefaultVirtualCam();
        co_await engine::Seconds(0.3);
        if (request->IsDeserted()) co_return;
    }
    PlayAction(request);
}

void FightEntry::PlayAction(const std::shared_ptr<FightRequest>& request) {
    engine::LogInfo("PlayAction " + request->wish.name);
    if (TryPlayAction(request) != None) TellRefused(*request);
}

void FightEntry::TellRefused(const FightRequest& request) {
    LuaCall::Do(LuaFunc::PlayCardShowCut);
    LuaCall::Do(LuaFunc::HitOver, request.wish.objId);
    LuaCall::Do(LuaFunc::OnCastOver, request.wish.objId);
}

engine::Routine FightEntry::AnswerFor(std::shared_ptr<FightRun> run, std::weak_ptr<ObjBaseEx> unit) {
    FightRequest& request = run->request;
    const auto isAnswered = [&] { return request.stage == FightRequest::Stage::Answered; };
    // FightRequest::Leave takes this mark away again, which silences the answer below.
    run->isOwed = true;
    // Put at the front as the oldest: LeaveWaiting stops at the request that begins, and has to
    // reach this one before it.
    waiting.insert(waiting.begin(), request.weak_from_this());
    do {
        co_await engine::NextFrame();
    } while (!isAnswered() && !request.IsAbandoned());
    const auto object = unit.lock();
    // Looks up the id the object has now and compares the objects themselves, since the id alone
    // may belong to another one.
    const bool isThere = object && ObjManagerEx::Instance().GetObj(object->GetObjId()) == object.get();
    if (isAnswered() || !run->isOwed || !isThere) co_return;
    // Set before the scripts are told, so that a second routine for the same request finds it
    // answered and stays silent.
    request.stage = FightRequest::Stage::Answered;
    TellRefused(request);
}

int FightEntry::TryPlayAction(const std::shared_ptr<FightRequest>& request) {
    // A reference into the request: the helper and the changed name set below are seen by the runs
    // as well.
    FightWish& asked = request->wish;
    if (asked.helpObjId && asked.targetList.size() > 1) return Refuse(HelpForMany, "More than one dozen And Help");
    const auto& runs = request->Runs();
    constexpr const char* lines[] = {"player is mising id = ", "assist is mising id = ", "assist i  is mising id = "};
    for (std::size_t i = 0; i < runs.size(); ++i)
        if (runs[i]->IsUnderWay() && !ObjManagerEx::Instance().GetObj(runs[i]->unit))
            return Refuse(NobodyThere, lines[std::min<std::size_t>(i, 2)] + std::to_string(runs[i]->unit));
    // Both coordinates must be given. A point is needed only where there are no targets.
    const bool hasPoint = asked.x != FightWish::NoPoint && asked.z != FightWish::NoPoint;
    if (asked.targetList.empty() && !hasPoint) return Refuse(NoTarget, "Action NO Target And Pos Is Error");
    // The helper becomes the last target of the only group; more than one group with a helper was
    // refused above.
    if (!asked.targetList.empty() && asked.helpObjId) asked.targetList[0].push_back(asked.helpObjId);
    if (asked.bChangeShow || asked.isSkipSkill) asked.name = ChangedName(asked.name);

    const auto record = TableHelper::GetFightActionRecord(asked.name);
    if (!record || !FindRows(*request, *record))
        return Refuse(NoRecord, "FightActionRecord Is nil name = " + asked.name);
    // The scripts may remove or skip some when others begin.
    for (const auto& run : runs) {
        if (!run->IsUnderWay()) continue;
        // Older requests lose this unit, while this one is passed as the stop and keeps its runs.
        LeaveWaiting(run->unit, request.get());
        if (FightAction* action = FightAction::Of(run->unit))
            action->PlayAction(request->Share(*run));
        else
            request->Leave(*run);
    }
    return None;
}

void FightEntry::OnPlayDefHit(std::uint64_t defId, std::uint64_t attId, float defSlowdown, float defDelay) {
    // A hit is dropped in silence when the defender has no action or the attacker's object is
    // gone.
    FightAction* defender = FightAction::Of(defId);
    if (defender && ObjManagerEx::Instance().GetObj(attId)) defender->defence.OnHit(attId, defSlowdown, -1, defDelay);
}

void FightEntry::OnClearAllSkillEffect(std::uint64_t objId) {
    // No stop is given here, so the unit leaves each waiting request in which it has not begun.
    LeaveWaiting(objId);
    if (FightAction* action = FightAction::Of(objId)) {
        action->Run().request.OnClearFightHitData(action->Run());
        action->BreakAnimation();
        action->OnReplaySkill(true);
    }
    // The shake belongs to the current camera and not to the object, so it is stopped even if the
    // object has no action.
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
    // Sets the normal speed, whatever was set before the pause.
    TimeScaleMgr::Instance.SetGameScale(1);
}

}  // namespace client
