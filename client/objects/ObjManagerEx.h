#pragma once

#include <boost/unordered/unordered_flat_map.hpp>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "client/core/Singleton.h"
#include "client/objects/ObjTable.h"
#include "engine/object/Ref.h"

namespace engine {
class Animator;
class Node;
struct AnimatorState;
}  // namespace engine

namespace client {

struct InitBaseData;

/// All scene objects, by the ids that scripts choose: those of the world and of fights, previews in windows, and those
/// of cut-scenes. Each of the three has ids of its own.
///
/// Objects may come and go at any time, also while they are ticked. A pointer to one is good until the next frame:
/// remember the id.
class ObjManagerEx : public Singleton<ObjManagerEx> {
public:
    /// The maker calls InitByBase next. An object that has the id already is left alone, but no longer found by it.
    ObjBaseEx& CreateObj(std::uint64_t id) { return Create(Datas, id); }
    ObjBaseEx& CreateObjForUI(std::uint64_t id) { return Create(DatasForUI, id); }
    ObjBaseEx& CreateObjForCG(std::uint64_t id) { return Create(DatasForCG, id); }
    /// An object of the world, below the node for its type. One that has the id already takes the new data; while
    /// objects are ticked, a new one comes at the end of that.
    void AddObj(std::shared_ptr<InitBaseData> data);
    /// The data of an object that waits to be made, or null.
    InitBaseData* GetAddData(std::uint64_t id) const;

    // Null for an unknown id.

    ObjBaseEx* GetObj(std::uint64_t id) const { return Datas.Find(id); }
    ObjBaseEx* GetObjForUI(std::uint64_t id) const { return DatasForUI.Find(id); }
    ObjBaseEx* GetObjForCG(std::uint64_t id) const { return DatasForCG.Find(id); }
    /// Finds an object of any kind by its root node.
    ObjBaseEx* GetObj(engine::Ref<engine::Node> node) const;
    /// Finds the object by the animator of its model.
    ObjBaseEx* GetObj(const engine::Animator& animator) const;
    /// The objects of the world.
    ObjTable& GetObjs() { return Datas; }

    void RemoveObj(std::uint64_t id) { Remove(Datas, id); }
    /// Removes an object. With the reason 2 it dies first, as ModelViewEx::PlayFadeOutAnimationAndRemove says.
    void RemoveObj(std::uint64_t id, int reason, int dieAnimation);
    void RemoveObjForUI(std::uint64_t id) { Remove(DatasForUI, id); }
    void RemoveObjForCG(std::uint64_t id) { Remove(DatasForCG, id); }
    void ClearAllObjForCG() { RemoveAll(DatasForCG); }
    /// Before a fight is played again: only the previews in windows stay. Ends the routines of fights and models.
    void RemovefAllObj();
    /// The game ends.
    void RemoveEverything();

    /// Gives objects of the world new ids, pair by pair; they may change places. Who has one of the new ids and keeps
    /// it stays, and the other object goes.
    void ChangeObjId(const std::vector<std::uint64_t>& fromIds, const std::vector<std::uint64_t>& toIds);

    /// An id for a preview, which will stand below that node. Windows ask for it, scripts make the object.
    std::uint64_t CreatePlayerForUI(engine::Ref<engine::Node> parent);
    engine::Ref<engine::Node> GetParentObjForUI(std::uint64_t id) const;
    void DeleteParentObjForUI(std::uint64_t id) { mParentObjDicForUI.erase(id); }

    /// Ticks all objects, once a frame. An exception in one is logged, and the others go on.
    void Update();
    /// Shows and hides head boards; called when the cameras stand where they are in this frame.
    void LateUpdate();

    void SetFightNameBoardHide(bool hide);
    /// Makes the blob shadows anew, after the scene or the player's settings have changed.
    void ResetBlobShadow();
    // Both log an unknown id.
    void OnSetIdelPosture(std::uint64_t id, bool state);
    void OnSetAnimatorLayerState(std::uint64_t id, bool state, const std::string& layer);

    /// The name of a state that fight actions know; empty for any other.
    static std::optional<std::string> GetAnimatorStateInfoName(const engine::AnimatorState& state);
    /// The names of all nodes to which something may be fixed.
    const std::unordered_set<std::string>& OnGetSpecialBonesList();

    // For objects.

    void AddGo2ObjMap(engine::Ref<engine::Node> node, std::shared_ptr<ObjBaseEx> object);
    /// Keeps what was removed until the next frame: it may be running just now.
    void Retire(std::shared_ptr<void> removed) { mRemoved.push_back(std::move(removed)); }

private:
    ObjBaseEx& Create(ObjTable& table, std::uint64_t id);
    void Build(const std::shared_ptr<InitBaseData>& data);
    void Remove(ObjTable& table, std::uint64_t id);
    void RemoveAll(ObjTable& table);
    void Release(std::shared_ptr<ObjBaseEx> object);
    void CreateWaiting();

    ObjTable Datas, DatasForUI, DatasForCG;
    /// Asked for while objects are ticked. A later one with the same id takes the place of the first.
    std::vector<std::shared_ptr<InitBaseData>> AddDatas;
    bool isTicking = false;
    /// Objects whose id no longer finds them.
    boost::unordered_flat_map<engine::Ref<engine::Node>, std::shared_ptr<ObjBaseEx>,
                              std::hash<engine::Ref<engine::Node>>>
        Go2Objs;
    std::vector<std::shared_ptr<void>> mRemoved;

    std::uint64_t mGUIId = 100;
    boost::unordered_flat_map<std::uint64_t, engine::Ref<engine::Node>> mParentObjDicForUI;
    std::unordered_set<std::string> SpecialBonesList;
};

}  // namespace client
