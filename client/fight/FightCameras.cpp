/*
 * Shows the virtual camera that a table row names for a fight action and points it at the
 * fighters. PlayCam fetches the camera, swaps in its twins for the other side, moves its paths to
 * the attacker, binds it and then hands it to VirCamManager to play. Binder does the binding from
 * the row's BindParam and the action's present run. OnRefreshBindCameraTargets binds the playing
 * camera again, and LeaveCam goes back to the default one if this action's camera still plays.
 */
#include "client/fight/FightCameras.h"

#include <optional>

#include "client/core/Logger.h"
#include "client/field/VirCamManager.h"
#include "client/fight/FightAction.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/tables/Table.h"
#include "client/tables/TableText.h"
#include "engine/cinema/CameraCart.h"
#include "engine/cinema/CameraList.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace client {

using engine::Node;
using engine::Ref;

namespace {

// These numbers stand in the cells of BindParam, so changing them here would change what the table
// means. The follow cells use the same two sets.
enum LookType { MountPointOf = 1, RootOf = 2, FieldCentre = 3 };
/// From FirstOfGroup on, they count through the further assistants.
enum LookTarget { Attacker = 1, Target = 2, Assist = 3, FirstOfGroup = 4 };

/// "name;1;1;2;1;1;2:…": seven cells for each camera.
std::vector<CameraBind> ReadBinds(const FightCameraExRecord& row) {
    constexpr std::size_t width = 7;
    std::vector<CameraBind> binds;
    const auto cells = SplitText(row.BindParam, ';');
    // The cells behind the name are type, target and mount to look at, then the same three to
    // follow. "A;1;2;5;2;1;0" looks at mount 5 of the target and follows the root of the attacker.
    for (std::size_t i = 0; i < cells.size(); i += width) {
        // Without a name the whole group of seven is passed over, as with an empty cell left at
        // the end.
        if (cells[i].empty()) continue;
        try {
            const auto number = [&](std::size_t cell) { return StrictInt(cells.at(i + cell)); };
            binds.push_back({.name = std::string(cells[i]),
                             .lookType = number(1),
                             .followType = number(4),
                             .lookTarget = number(2),
                             .followTarget = number(5),
                             .lookMount = number(3),
                             .followMount = number(6)});
        } catch (const std::exception&) {
            // A missing cell ends up here too, because at() throws. The cameras read so far keep
            // their binds, and the rest of the row is dropped, as its groups may be out of step.
            Logger::Error("FightCameraEx[{0}] BindParam: six whole numbers belong behind {1}", row.Id, cells[i]);
            break;
        }
    }
    return binds;
}

/// Binds the cameras of one row to the fighters.
class Binder {
public:
    // Keeps references to the action and the row, so it must not outlive the call that makes it.
    Binder(FightAction& action, const FightCameraExRecord& row) : mAction(action), mRow(row), mBinds(ReadBinds(row)) {}

    void Bind(const Node& camera) const {
        TellStrangers(camera);
        const auto list = camera.Get<engine::CameraList>();
        // Without a list, or with an empty one, the node itself is taken as the camera.
        if (!list || list->entries.empty()) return BindCameraTargets(camera.Get<engine::VirtualCamera>());
        for (const auto& entry : list->entries) BindCameraTargets(entry.camera);
    }

private:
    /// A misspelt name would leave its camera with the usual targets.
    void TellStrangers(const Node& camera) const {
        const auto cameras = camera.GetAllBelow<engine::VirtualCamera>(engine::Search::All);
        // This reports and changes nothing: the binding goes on with the names that match.
        for (const CameraBind& bind : mBinds)
            if (std::ranges::none_of(cameras, [&](const auto& one) { return one->GetNode().Name() == bind.name; }))
                Logger::Error("FightCameraEx[{0}] BindParam: {1} has no camera {2}", mRow.Id, mRow.Name, bind.name);
    }
    void BindCameraTargets(Ref<engine::VirtualCamera> camera) const {
        if (!camera) return;
        const auto found = std::ranges::find(mBinds, camera->GetNode().Name(), &CameraBind::name);
        // A camera that BindParam does not name gets the default values of CameraBind.
        const CameraBind bind = found == mBinds.end() ? CameraBind() : *found;
        // An empty optional leaves lookAt alone, while an optional that holds a null reference
        // clears it. The same goes for follow below.
        if (const auto node = Find(bind.lookType, bind.lookTarget, bind.lookMount)) camera->lookAt = *node;
        const FightRun& run = mAction.Run();
        // The run's FovValue goes to cameras that look at the target; -1 leaves the camera's own.
        if (bind.lookTarget == Target && run.FovValue != -1) camera->fieldOfView = run.FovValue;
        // A camera that follows a cart must keep following it, so its rails are moved instead and
        // the follow cells are not used.
        const auto cart = camera->follow ? camera->follow->Get<engine::CameraCart>() : nullptr;
        if (cart)
            PlaceRails(*cart, bind);
        else if (const auto node = Find(bind.followType, bind.followTarget, bind.followMount))
            camera->follow = *node;
    }

    /// Nothing when the camera shall keep what it has.
    std::optional<Ref<Node>> Find(int type, int target, int mount) const {
        if (type == FieldCentre) return VirCamManager::Instance->GetCellGameObj(-9999, -9999, 0);
        if (type != MountPointOf && type != RootOf) return Ref<Node>();
        if (type == MountPointOf && target == Attacker) return mAction.GetMountPointDefault(mount);
        if (type == MountPointOf && target == Target) return mAction.GetTargetPointDefault(mount);
        // Assistants have no mount points here: even with MountPointOf the camera gets their root.
        if (const ObjBaseEx* object = Object(target)) return object->ObjTransform();
        // An attacker or assistant who is not there leaves the camera as it was. For an absent
        // target, the cell at the run's point stands in.
        if (target != Target) return std::nullopt;
        const FightRun& run = mAction.Run();
        return VirCamManager::Instance->GetCellGameObj(run.posX, run.posZ, run.request.wish.y);
    }

    const ObjBaseEx* Object(int target) const {
        const FightWish& wish = mAction.Run().request.wish;
        if (target == Attacker) return mAction.Player();
        if (target == Target) return mAction.FirstTarget();
        if (target == Assist) return ObjManagerEx::Instance().GetObj(wish.assistId);
        // Target 4 is the first entry of assistIdList, 5 the second. A number below 4 wraps round
        // to a huge place, which is why the test against FirstOfGroup comes first in the
        // condition.
        const auto place = static_cast<std::size_t>(target - FirstOfGroup);
        return target >= FirstOfGroup && place < wish.assistIdList.size()
                   ? ObjManagerEx::Instance().GetObj(wish.assistIdList[place])
                   : nullptr;
    }

    /// The camera rides on a cart: its rails go where the camera looks, and it starts anew when the camera shows.
    void PlaceRails(engine::CameraCart& cart, const CameraBind& bind) const {
        cart.GetNode().SetActive(false);
        if (!cart.path) return;
        Node& rails = cart.path->GetNode();
        const auto place = [&](glm::vec3 position, glm::quat rotation) {
            rails.SetPosition(position);
            rails.SetRotation(rotation);
        };
        // The quaternion takes w first, so this is no rotation.
        const glm::quat straight(1, 0, 0, 0);
        if (bind.lookType == FieldCentre) return place({36, 0, 29}, straight);
        if (bind.lookType != MountPointOf && bind.lookType != RootOf) return place(glm::vec3(0), straight);
        const FightRun& run = mAction.Run();
        // The look cells decide the place, not the follow cells. When an assistant is absent,
        // neither branch applies and the rails stay where they are.
        if (const ObjBaseEx* object = Object(bind.lookTarget))
            place(object->GetPosition(), object->GetRotation());
        else if (bind.lookTarget == Target)
            place({run.posX, 0, run.posZ}, engine::FromEuler({0, run.request.wish.y, 0}));
    }

    FightAction& mAction;
    const FightCameraExRecord& mRow;
    std::vector<CameraBind> mBinds;
};

/// Authors make the cameras for one side of the field.
bool IsMirrored(const FightAction& action, const FightCameraExRecord& row) {
    // A row with LeftAttack 1 fits an attack with bLeft set. If one of the two holds without the
    // other, the camera is mirrored.
    return action.Run().request.wish.bLeft != (row.LeftAttack == 1);
}

/// Some cameras have a twin for the other side.
void OnSymmetryVirtualCam(const Node& camera, engine::CameraList& list, bool isMirrored) {
    constexpr std::string_view twin = "_Symmetry";
    // The camera is not active before it shows.
    const auto cameras = camera.GetAllBelow<engine::VirtualCamera>(engine::Search::All);
    for (auto& entry : list.entries) {
        if (!entry.camera) continue;
        // The list keeps the swap, so an entry may already hold a twin. Mirrored, "A" becomes
        // "A_Symmetry"; otherwise "A_Symmetry" goes back to "A". Mirrored a second time, the
        // doubled ending finds no camera and the entry stays, as it does for a camera without a
        // twin.
        std::string wanted = entry.camera->GetNode().Name();
        if (isMirrored)
            wanted += twin;
        else
            for (auto at = wanted.find(twin); at != wanted.npos; at = wanted.find(twin)) wanted.erase(at, twin.size());
        const auto found = std::ranges::find(cameras, wanted, [](const auto& one) { return one->GetNode().Name(); });
        if (found != cameras.end()) entry.camera = *found;
    }
}

/// Cameras that run along a path of their own start where the attacker does.
void MovePaths(const engine::CameraList& list, glm::vec3 start, bool isMirrored) {
    for (const auto& entry : list.entries) {
        // Here the cart sits on the camera's own node; Binder deals with a cart on the node that
        // the camera follows.
        const auto cart = entry.camera ? entry.camera->GetNode().Get<engine::CameraCart>() : nullptr;
        if (!cart || !cart->path) continue;
        Node& path = cart->path->GetNode();
        // The path keeps its own height and takes over x and z.
        path.SetPosition({start.x, path.Position().y, start.z});
        if (isMirrored)
            path.SetRotation(engine::FromEuler({0, 180, 0}));
        else
            path.SetLocalRotation(glm::quat(1, 0, 0, 0));
    }
}

}  // namespace

void FightCameras::PlayCam(FightAction& action, int id) {
    const auto row = Table::FightCameraEx.Get(id);
    const auto manager = VirCamManager::Instance;
    if (!row || !manager) return;
    const Ref<Node> camera = manager->GetVirCam(row->Name, true);
    if (!camera) return Logger::Error("no this virtual Camera name = {0}", row->Name);
    const bool isMirrored = IsMirrored(action, *row);
    if (const auto list = camera->Get<engine::CameraList>()) {
        OnSymmetryVirtualCam(*camera, *list, isMirrored);
        MovePaths(*list, action.Run().StartActionPos, isMirrored);
    }
    // Binds after the swap, because the entries of the list decide which cameras get their
    // targets.
    Binder(action, *row).Bind(*camera);
    manager->Play(row->Name, row->Delay, row->Setting, false,
                  row->IsMoreScreen == 1 ? VirCamType::TWO : VirCamType::ONE);
}

void FightCameras::LeaveCam(int id) {
    // An id of -1 means that the action has no camera.
    const auto row = id == -1 ? nullptr : Table::FightCameraEx.Get(id);
    const auto manager = VirCamManager::Instance;
    // An action that is back at the usual camera takes no other action's away.
    if (row && manager && row->Name != FIGHTVCAM::DEFULT && manager->IsPlaying(row->Name))
        manager->PlayeDefaultVirtualCam();
}

void FightCameras::OnRefreshBindCameraTargets(FightAction& action) {
    const int id = action.Run().curCamID;
    const auto row = id == -1 ? nullptr : Table::FightCameraEx.Get(id);
    const auto manager = VirCamManager::Instance;
    // Mirrored cameras are left as PlayCam bound them. For the others, twins and paths stay as
    // they are, but a cart that a camera follows is switched off and its rails are placed anew.
    if (!row || !manager || !manager->EqualCam(row->Name) || IsMirrored(action, *row)) return;
    if (const Ref<Node> camera = manager->GetCurVirCam())
        Binder(action, *row).Bind(*camera);
    else
        Logger::Error("no this virtual Camera name = {0}", row->Name);
}

}  // namespace client
