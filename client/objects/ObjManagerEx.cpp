/*
 * Holds the living scene objects in the tables Datas, DatasForUI and DatasForCG, with a second
 * index from scene nodes to objects. Objects are asked for by handing in their data: usually they
 * are built at once, but while Update walks Datas the data wait in AddDatas until the end of that
 * Update. Removal takes an object out of its table and the node index, lets it remove itself and
 * then retires it. LateUpdate then works on Datas alone, with one set of view planes for the whole
 * frame.
 */
#include "client/objects/ObjManagerEx.h"

#include <algorithm>
#include <utility>

#include "client/camera/CameraManager.h"
#include "client/core/CoroutineMgr.h"
#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/objects/InitBaseData.h"
#include "client/objects/MainSceceModelBind.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/RoleFightEffect.h"
#include "client/render/CameraStackManager.h"
#include "client/scenes/GameLogic.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"

namespace client {
namespace {

/// Null for a type that has no place: the object then is a root of the scene.
engine::Ref<engine::Node> RootOf(OBJ::TYPE type) {
    if (!Game::Instance) return nullptr;
    switch (type) {
        case OBJ::OTHERPLAYER:
            return Game::Instance->OtherPlayerRoot;
        // Without a bound main scene these objects stand below the NPC root instead.
        case OBJ::MAINSCENE:
            if (MainSceceModelBind::Instance) return MainSceceModelBind::Instance->GetNode();
            [[fallthrough]];
        case OBJ::NPC:
        case OBJ::RETINUE:
        case OBJ::SCENEMODEL:
        case OBJ::INVISIBLE:
            return Game::Instance->NpcRoot;
        default:
            return nullptr;
    }
}

// Keeps a failing object from stopping the others: what its step throws is logged with its id, and
// the walk over the table goes on.
void Guard(const ObjBaseEx& object, const auto& step) {
    try {
        step();
    } catch (...) {
        engine::LogCaught("scene object " + std::to_string(object.GetObjId()));
    }
}

}  // namespace

// Coming.

ObjBaseEx& ObjManagerEx::Create(ObjTable& table, std::uint64_t id) {
    // The pointer is copied into the table, not moved, since the return still reads through it.
    const auto object = std::make_shared<ObjBaseEx>(id);
    Retire(table.Add(id, object));
    return *object;
}

// An object that exists takes the new data even during a tick, as that leaves the table alone.
// Only a missing one has to wait while Datas is walked. Waiting data are unique by id: if 7 is
// asked for twice in one tick, the second request replaces the first and one object is built.
void ObjManagerEx::AddObj(std::shared_ptr<InitBaseData> data) {
    ObjBaseEx* object = GetObj(data->ObjId);
    if (object && !object->ObjTransform()) {
        // Its node went with a scene.
        RemoveObj(data->ObjId);
        object = nullptr;
    }
    if (!object && !isTicking) return Build(data);
    // Asked for only where the object is built at once.
    data->IsAddShadowBox = false;
    if (object) return object->RefreshObjData(data);
    const auto waiting = std::ranges::find(AddDatas, data->ObjId, &InitBaseData::ObjId);
    if (waiting == AddDatas.end())
        AddDatas.push_back(std::move(data));
    else
        *waiting = std::move(data);
}

void ObjManagerEx::Build(const std::shared_ptr<InitBaseData>& data) {
    CreateObj(data->ObjId).InitByBase(RootOf(data->Type), data);
}

// The result belongs to AddDatas and is good only while the entry stays in it.
InitBaseData* ObjManagerEx::GetAddData(std::uint64_t id) const {
    const auto waiting = std::ranges::find(AddDatas, id, &InitBaseData::ObjId);
    return waiting == AddDatas.end() ? nullptr : waiting->get();
}

// The index shares ownership, so an entry keeps its object alive until Release or RemoveEverything
// erases it. A node that is registered again gets the new object.
void ObjManagerEx::AddGo2ObjMap(engine::Ref<engine::Node> node, std::shared_ptr<ObjBaseEx> object) {
    Go2Objs[node] = std::move(object);
}

// Finding.

ObjBaseEx* ObjManagerEx::GetObj(engine::Ref<engine::Node> node) const {
    const auto found = Go2Objs.find(node);
    return found == Go2Objs.end() ? nullptr : found->second.get();
}

// The index knows the node above the one that carries the animator, hence the step up to the
// parent.
ObjBaseEx* ObjManagerEx::GetObj(const engine::Animator& animator) const {
    return GetObj(animator.GetNode().Parent());
}

// Going.

void ObjManagerEx::Release(std::shared_ptr<ObjBaseEx> object) {
    // The node is the key here, so the entry is erased before RemoveSelf runs.
    Go2Objs.erase(object->ObjTransform());
    object->RemoveSelf();
    Retire(std::move(object));
}

void ObjManagerEx::Remove(ObjTable& table, std::uint64_t id) {
    // Data wait for Datas only. Without this, an object asked for and removed within the same tick
    // would still be built at its end.
    if (&table == &Datas) std::erase_if(AddDatas, [id](const auto& data) { return data->ObjId == id; });
    if (auto object = table.Take(id)) Release(std::move(object));
}

void ObjManagerEx::RemoveAll(ObjTable& table) {
    for (auto& object : table.TakeAll()) Release(std::move(object));
}

// Only reason 2 lets an existing object fade out, and then it stays registered for the time being.
// If there is no such object, the plain removal runs all the same.
void ObjManagerEx::RemoveObj(std::uint64_t id, int reason, int dieAnimation) {
    ObjBaseEx* object = reason == 2 ? GetObj(id) : nullptr;
    object ? object->PlayFadeOutAnimationAndRemove(dieAnimation) : RemoveObj(id);
}

// Leaves the objects in DatasForUI in place, unlike RemoveEverything. The routines stopped below
// include the ones that would have shown those previews, so these are started again.
void ObjManagerEx::RemovefAllObj() {
    AddDatas.clear();
    RemoveAll(Datas);
    RemoveAll(DatasForCG);
    if (!CoroutineMgr::Instance || !CoroutineMgr::Instance->Obj) return;

    // Previews that are about to show must still do so.
    std::vector<ObjBaseEx*> waiting;
    // This has to be gathered before the routines stop, since IsAboutToShow only asks whether the
    // routine is still running.
    DatasForUI.ForEach([&](ObjBaseEx& object) {
        if (object.IsAboutToShow()) waiting.push_back(&object);
    });
    engine::StopRoutines(CoroutineMgr::Instance->Obj);
    // What the stopped routines would have taken back.
    RoleFightEffect::isPauseWarningSign = false;
    if (const auto stack = CameraStackManager::Instance) stack->OnResetRadialBlur();
    for (ObjBaseEx* object : waiting) object->ShowSoon();
}

void ObjManagerEx::RemoveEverything() {
    AddDatas.clear();
    for (ObjTable* table : {&Datas, &DatasForUI, &DatasForCG}) RemoveAll(*table);
    Go2Objs.clear();
    mParentObjDicForUI.clear();
    // Flashes that have begun end with the game, too early to take it back.
    RoleFightEffect::isPauseWarningSign = false;
}

// Ids.

void ObjManagerEx::ChangeObjId(const std::vector<std::uint64_t>& fromIds, const std::vector<std::uint64_t>& toIds) {
    if (fromIds.empty() || toIds.empty()) return;
    const std::size_t pairs = std::min(fromIds.size(), toIds.size());
    if (pairs < fromIds.size())
        Logger::Error("ChangeObjId: {0} ids, but only {1} new ones", fromIds.size(), toIds.size());

    // All old ids go before the first new one comes, so that objects can change places.
    std::vector<std::pair<std::uint64_t, std::shared_ptr<ObjBaseEx>>> renamed;
    // The new ids are written only after the loop, or a later GetAddData could find data that have
    // just been renamed.
    std::vector<std::pair<std::uint64_t, InitBaseData*>> waiting;
    for (std::size_t i = 0; i < pairs; ++i) {
        if (InitBaseData* data = GetAddData(fromIds[i])) waiting.emplace_back(toIds[i], data);
        auto object = Datas.Take(fromIds[i]);
        // Nothing has this id, or it was listed twice and its object is already taken.
        if (!object) continue;
        // Of two for one id the later one has it.
        const auto same = std::ranges::find(renamed, toIds[i], [](const auto& one) { return one.first; });
        if (same == renamed.end())
            renamed.emplace_back(toIds[i], std::move(object));
        else
            Release(std::exchange(same->second, std::move(object)));
    }
    // Those that are built at the end of the tick.
    for (const auto& [id, data] : waiting) data->ObjId = id;
    for (auto& [id, object] : renamed) {
        // The id still belongs to an object that was not renamed. That one keeps it, and the
        // newcomer is released.
        if (GetObj(id)) {
            Release(std::move(object));
            continue;
        }
        object->SetObjId(id);
        Datas.Add(id, std::move(object));
    }
}

// Stores the parent under the same id that it returns: with the counter at 7, the parent goes
// under 7, 7 is returned and the next call uses 8.
std::uint64_t ObjManagerEx::CreatePlayerForUI(engine::Ref<engine::Node> parent) {
    mParentObjDicForUI[mGUIId] = parent;
    return mGUIId++;
}

engine::Ref<engine::Node> ObjManagerEx::GetParentObjForUI(std::uint64_t id) const {
    const auto parent = mParentObjDicForUI.find(id);
    return parent == mParentObjDicForUI.end() ? nullptr : parent->second;
}

// The frame.

void ObjManagerEx::Update() {
    // The member is already empty when the old contents are let go, so whatever a destructor adds
    // goes to the new list and not to the one being cleared.
    std::exchange(mRemoved, {}).clear();
    const auto tick = [](ObjBaseEx& object) { Guard(object, [&] { object.Update(); }); };
    // Makes AddObj queue new objects instead of changing the table under the walk. Guard swallows
    // what an Update throws, so the flag is cleared again afterwards. The other two tables are
    // walked without it.
    isTicking = true;
    Datas.ForEach(tick);
    isTicking = false;
    DatasForUI.ForEach(tick);
    DatasForCG.ForEach(tick);
    // Comes last, so an object built here gets its first Update in the next frame.
    CreateWaiting();
}

void ObjManagerEx::CreateWaiting() {
    // The list is swapped out first, so nothing that happens while building can disturb this loop.
    // Each entry has its own try, and one that fails does not cost the others their turn.
    for (const auto& data : std::exchange(AddDatas, {})) {
        try {
            // Somebody may have got the id meanwhile.
            AddObj(data);
        } catch (...) {
            engine::LogCaught("scene object " + std::to_string(data->ObjId));
        }
    }
}

void ObjManagerEx::LateUpdate() {
    if (Datas.IsEmpty()) return;
    // Computed once for all objects, and left empty when there is no game logic or no current
    // camera.
    std::optional<std::array<engine::Plane, 6>> seen;
    if (GameLogic::Instance && CameraManager::Instance && CameraManager::Instance->HasCurCamera())
        seen = CameraManager::Instance->CurCameraCalculateFrustumPlanes();
    Datas.ForEach([&](ObjBaseEx& object) { Guard(object, [&] { object.LateUpdate(seen); }); });
}

// Operations on many objects.

void ObjManagerEx::SetFightNameBoardHide(bool hide) {
    Datas.ForEach([hide](ObjBaseEx& object) { object.SetFightNameBoardHide(hide); });
}

void ObjManagerEx::ResetBlobShadow() {
    Datas.ForEach([](ObjBaseEx& object) { object.ResetBlobShadow(); });
}

void ObjManagerEx::OnSetIdelPosture(std::uint64_t id, bool state) {
    ObjBaseEx* object = GetObj(id);
    if (!object) return engine::LogError("player is mising id = " + std::to_string(id));
    object->OnSetPostureState(state);
}

void ObjManagerEx::OnSetAnimatorLayerState(std::uint64_t id, bool state, const std::string& layer) {
    ObjBaseEx* object = GetObj(id);
    if (!object) return engine::LogError("player is mising id = " + std::to_string(id));
    object->OnSetAnimatorLayerState(state, layer);
}

// Gives the name back only if the tables know it as a fight state.
std::optional<std::string> ObjManagerEx::GetAnimatorStateInfoName(const engine::AnimatorState& state) {
    return TableHelper::IsFightAniState(state.name) ? std::optional(state.name) : std::nullopt;
}

// Filled on the first call and kept, so later changes of the table are not seen. If the table had
// no rows then, the next call tries again.
const std::unordered_set<std::string>& ObjManagerEx::OnGetSpecialBonesList() {
    if (SpecialBonesList.empty())
        for (const auto& point : Table::AttachPoint.Rows()) SpecialBonesList.insert(point->Path);
    return SpecialBonesList;
}

}  // namespace client
