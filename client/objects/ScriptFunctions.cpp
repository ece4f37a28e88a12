#include "client/objects/ScriptFunctions.h"

#include <cmath>

#include "client/codec/TarvoProtocol.h"
#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaDLLEx.h"
#include "client/objects/HeadBoard.h"
#include "client/objects/ModelDataEx.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/objects/UiPoint.h"
#include "client/render/CameraStackManager.h"
#include "client/render/ShadowBox.h"
#include "client/text/ExpressionHelper.h"
#include "client/ui/binding/LuaBindManager.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace client {
namespace {

using ObjectId = std::uint64_t;
using Finder = ObjBaseEx* (*)(ObjectId);

// Where a function looks for its object.

ObjBaseEx* InWorld(ObjectId id) {
    return ObjManagerEx::Instance().GetObj(id);
}
ObjBaseEx* InWindow(ObjectId id) {
    return ObjManagerEx::Instance().GetObjForUI(id);
}
/// Logs when there is no such object.
template <Finder Find>
ObjBaseEx* Noted(ObjectId id) {
    ObjBaseEx* object = Find(id);
    if (!object) Logger::Debug("Obj is NULL, objId:{0}", id);
    return object;
}
ObjBaseEx* InWorldOrError(ObjectId id, const char* function) {
    ObjBaseEx* object = InWorld(id);
    if (!object) engine::LogError("Obj is NULL For " + std::string(function) + ", objId:" + std::to_string(id));
    return object;
}

/// An entry that passes its other arguments on to an operation of the object, if there is one.
template <Finder Find, auto Operation, class = decltype(Operation)>
struct Do;
template <Finder Find, auto Operation, class... Arguments>
struct Do<Find, Operation, void (ObjBaseEx::*)(Arguments...)> {
    void operator()(ObjectId id, std::decay_t<Arguments>... arguments) const {
        if (ObjBaseEx* object = Find(id)) (object->*Operation)(std::move(arguments)...);
    }
};
template <Finder Find, auto Operation, class... Arguments>
struct Do<Find, Operation, void (HeadBoard::*)(Arguments...)> {
    void operator()(ObjectId id, std::decay_t<Arguments>... arguments) const {
        const ObjBaseEx* object = Find(id);
        if (object && object->Board()) (object->Board()->*Operation)(std::move(arguments)...);
    }
};
template <Finder Find, auto Operation, class... Arguments>
struct Do<Find, Operation, void (ModelDataEx::*)(Arguments...)> {
    void operator()(ObjectId id, std::decay_t<Arguments>... arguments) const {
        const ObjBaseEx* object = Find(id);
        if (object && object->ModelData()) (object->ModelData()->*Operation)(std::move(arguments)...);
    }
};

/// Reads arguments that follow each other.
template <class... Fields>
void ReadFields(const HostCall& call, int first, Fields&... fields) {
    ((fields = call.Read<Fields>(first++)), ...);
}

/// NaN would spread through all places and bounds.
void CheckNumbers(InitBaseData& data) {
    for (float* number : {&data.X, &data.Y, &data.Z, &data.DirX, &data.DirZ, &data.Scale, &data.HeadInfoHeight})
        if (!std::isfinite(*number)) {
            Logger::Error("The data of the object {0} has a number that is none", data.ObjId);
            *number = 0;
        }
}

std::shared_ptr<InitBaseData> ReadObject(const HostCall& call) {
    const auto made = std::make_shared<InitBaseData>();
    InitBaseData& data = *made;
    data.Type = static_cast<OBJ::TYPE>(call.Read<int>(1));
    ReadFields(call, 2, data.Name, data.ObjId, data.ResPath, data.Scale, data.ACPath, data.Meshes[0], data.Meshes[1],
               data.Meshes[2], data.Meshes[3], data.Meshes[4], data.fightOutHide[0], data.fightOutHide[1],
               data.fightHide[0], data.fightHide[1], data.X, data.Z, data.DirX, data.DirZ, data.HeadInfoHeight,
               data.Camp, data.EffectId);
    switch (data.Type) {
        case OBJ::OTHERPLAYER:
        case OBJ::NPC:
        case OBJ::RETINUE:
            ReadFields(call, 23, data.nowHp, data.maxHp, data.IsShowHp, data.nowEp, data.maxEp, data.nowSp,
                       data.bloodType, data.RoleType, data.Buffs->buffList, data.Buffs->timeList, data.Buffs->countList,
                       data.hpSliderCount, data.MustCardType, data.playerIndex);
            // A shield is shown as a part of the hit points.
            data.maxSp = data.maxHp;
            break;
        case OBJ::SCENEMODEL:
            ReadFields(call, 23, data.Y);
            break;
        case OBJ::MAINSCENE:
            ReadFields(call, 23, data.IsAddShadowBox);
            break;
        default:
            break;
    }
    CheckNumbers(data);
    return made;
}

std::shared_ptr<InitBaseData> ReadPreview(const HostCall& call) {
    const auto made = std::make_shared<InitBaseData>();
    InitBaseData& data = *made;
    ReadFields(call, 1, data.Name, data.ObjId, data.ResPath, data.Scale, data.ACPath, data.Meshes[0], data.Meshes[1],
               data.Meshes[2], data.Meshes[3], data.Meshes[4], data.fightOutHide[0], data.fightOutHide[1],
               data.fightHide[0], data.fightHide[1], data.Y, data.X, data.IsAddShadowBox);
    data.Type = call.Read<int>(18) == 1 ? OBJ::UIPlayerName : OBJ::UIPlayer;
    CheckNumbers(data);
    return made;
}

void CreatePreview(const std::shared_ptr<InitBaseData>& data) {
    ObjManagerEx& objects = ObjManagerEx::Instance();
    const auto parent = objects.GetParentObjForUI(data->ObjId);
    if (!parent) return objects.DeleteParentObjForUI(data->ObjId);
    objects.RemoveObjForUI(data->ObjId);
    objects.CreateObjForUI(data->ObjId).InitByBase(parent, data);
}

template <Finder Find>
void SetParameter(const HostCall& call, int kind, ObjectId id, const std::string& parameter) {
    ObjBaseEx* object = Noted<Find>(id);
    if (!object) return;
    if (kind == 1) object->AniPlay(parameter);
    if (kind == 2) object->AniPlay(parameter, call.Read<bool>(4));
    if (kind == 3) object->AniPlay(parameter, call.Read<int>(4));
    if (kind == 4) object->AniPlay(parameter, call.Read<float>(4));
}

/// {[id] = {now, maximum}, …}
void ChangeHitPoints(const HostCall& call, const std::string& className) {
    auto image = LuaDLLEx::luaGetTable2(call.State(), call.Read<TableValue>(2).index,
                                        TarvoProtocol::Instance().GetProtoBufType(className));
    for (const auto& entry : image->list) {
        ObjBaseEx* object = InWorld(static_cast<ObjectId>(engine::ToInteger(entry.key)));
        const objectDictionary2* values = nullptr;
        if (!object || !image->GetDictionary(entry.key, values)) continue;
        object->ResetHpBar(static_cast<std::uint64_t>(engine::ToInteger(values->doubleList.at(0))),
                           static_cast<std::uint64_t>(engine::ToInteger(values->doubleList.at(1))));
    }
    objectDictionary2Pool::instance().PutObject(std::move(image));
}

std::optional<std::tuple<float>> PelvisHeight(ObjectId id) {
    const auto missing = [id](const char* what) {
        engine::LogError(std::string(what) + " NULL For GetPelvisPostion, objId:" + std::to_string(id));
        return std::nullopt;
    };
    const ObjBaseEx* object = InWorld(id);
    if (!object) return missing("Obj is");
    if (!object->ObjTransform()) return missing("Model GameObj is");
    const auto pelvis = TTF::FindChildTransform(*object->ObjTransform(), "Bip001 Pelvis");
    return pelvis ? std::optional(std::tuple(pelvis->LocalPosition().z)) : missing("Model Bip001 Pelvis  is");
}

engine::Color ReadColor(const HostCall& call, int first) {
    engine::Color color;
    ReadFields(call, first, color.r, color.g, color.b, color.a);
    return color;
}
glm::vec3 ReadVector(const HostCall& call, int first) {
    glm::vec3 vector;
    ReadFields(call, first, vector.x, vector.y, vector.z);
    return vector;
}

constexpr HostRules Tinted{.log = "ex:{0}"};

}  // namespace

/// Objects are named by ids that the scripts choose. Previews stand in windows and have ids of their own: the functions
/// with "UI" in their names work on them, and so do CallChangeMaterail and SetHeadAction.
const HostTable CharacterFunction = {
    "CharacterFunction",
    OnError::Swallow,
    {
        // CharacterFunction.SetShadowBox(id): a finer shadow on itself, for what was made with one
        {"SetShadowBox", Do<InWorld, &ObjBaseEx::AddShadowBoxObjRenderers>()},
        // CharacterFunction.CreateObjAsync(type, name, id, model, scale, controller, hair, face, body, other1, other2,
        // outHide1, outHide2, hide1, hide2, x, z, facingX, facingZ, boardHeight, camp, effect, …): ObjLoadOver(id)
        // comes when it stands. Who has the id already takes the new data. The types: 0 a player, 1 a townsman or
        // fighter, 2 a follower, 7 a thing, 8 a figure of the main screen, without a board. Then for 0, 1 and 2: hp,
        // maxHp, showHp, energy, maxEnergy, shield, bloodType (1 for no board), role, {buffs}, {times}, {counts}, bars,
        // mustCard, seat; for 7: y; for 8: whether it throws a shadow of its own
        {"CreateObjAsync", [](HostCall& call) { ObjManagerEx::Instance().AddObj(ReadObject(call)); }},
        // CharacterFunction.CreatePlayerForUI(name, id, model, scale, controller, hair, face, body, other1, other2,
        // outHide1, outHide2, hide1, hide2, y, x, throwsShadow, [1 for a head board]): in the window that has the id
        {"CreatePlayerForUI", [](HostCall& call) { CreatePreview(ReadPreview(call)); }},
        // CharacterFunction.ChangeModelId({old ids}, {new ids})
        {"ChangeModelId",
         [](std::vector<ObjectId> from, std::vector<ObjectId> to) { ObjManagerEx::Instance().ChangeObjId(from, to); }},
        // CharacterFunction.DeleteObj(id, reason, death): the reason 2 lets it dissolve (0) or sink (1) first
        {"DeleteObj",
         {.count = 3},
         [](ObjectId id, int reason, int death) { ObjManagerEx::Instance().RemoveObj(id, reason, death); }},
        // CharacterFunction.CallChangeMaterail(id, mode): 0 for a dark silhouette
        {"CallChangeMaterail", Do<InWindow, &ModelDataEx::CallChangeMaterail>()},
        // CharacterFunction.ChangeObjMaterial(id, state, material): 0 its own ones, 1 that one, 2 a warning flash
        {"ChangeObjMaterial", Do<InWorld, &ModelDataEx::ChangeObjMaterial>()},

        // CharacterFunction.AnimatorPlay(kind, id, parameter, value): 1 trigger, 2 flag, 3 whole number, 4 number.
        // Nothing happens, and the log says nothing, when the controller has no such parameter
        {"AnimatorPlay",
         [](HostCall& call, int kind, ObjectId id, std::string parameter) {
             SetParameter<InWorld>(call, kind, id, parameter);
         }},
        // CharacterFunction.SetObjFreezeState(id, frozen)
        {"SetObjFreezeState", Do<Noted<InWorld>, &ObjBaseEx::SetFreezeState>()},
        // CharacterFunction.PlayAniByPer(id, state, time): 0 its beginning, 1 its end
        {"PlayAniByPer", Do<Noted<InWorld>, &ObjBaseEx::PlayByPer>()},
        // CharacterFunction.AnimatorPlayUI(kind, id, parameter, value): AnimatorPlay for a preview
        {"AnimatorPlayUI",
         [](HostCall& call, int kind, ObjectId id, std::string parameter) {
             SetParameter<InWindow>(call, kind, id, parameter);
         }},
        // CharacterFunction.PlayUIAniByPer(id, state, time): PlayAniByPer for a preview
        {"PlayUIAniByPer", Do<Noted<InWindow>, &ObjBaseEx::PlayByPer>()},

        // true, x, z, facingX, facingZ = CharacterFunction.GetPosition(id), or false
        {"GetPosition",
         {.count = 1},
         [](HostCall& call, ObjectId id) {
             const ObjBaseEx* object = InWorld(id);
             PushValue(call.State(), object != nullptr);
             if (!object) {
                 Logger::Error("GetPosition() character == null!!{0}", id);
                 return Pushed{1};
             }
             const glm::vec3 position = object->GetPosition(), forward = object->Direction();
             for (const float value : {position.x, position.z, forward.x, forward.z}) PushValue(call.State(), value);
             return Pushed{5};
         }},
        // CharacterFunction.SetPosition(id, x, z, [y])
        {"SetPosition",
         [](HostCall& call, ObjectId id, float x, float z) {
             const float y = call.Count() == 4 ? call.Read<float>(4) : 0;
             if (ObjBaseEx* object = InWorld(id)) return object->SetPosition({x, y, z});
             InitBaseData* waiting = ObjManagerEx::Instance().GetAddData(id);
             if (!waiting) return;
             waiting->X = x, waiting->Y = y, waiting->Z = z;
             CheckNumbers(*waiting);
         }},
        // CharacterFunction.SetRotation(id, y, [x, z]): degrees
        {"SetRotation",
         [](HostCall& call, ObjectId id, float y) {
             glm::vec3 angles(0, y, 0);
             if (call.Count() == 4) ReadFields(call, 3, angles.x, angles.z);
             if (ObjBaseEx* object = InWorldOrError(id, "SetRotation")) object->SetRotation(angles);
         }},
        // CharacterFunction.PauseObjAsyncActon(id): holds its animation
        {"PauseObjAsyncActon",
         [](ObjectId id) {
             if (ObjBaseEx* object = InWorldOrError(id, "PauseObjAsyncActon")) object->SpeedAniSpeed(0);
         }},
        // height = CharacterFunction.GetPelvisPostion(id): as the bone itself measures it
        {"GetPelvisPostion", [](ObjectId id) { return PelvisHeight(id); }},
        // CharacterFunction.MoveToPosition(id, x, z, jump, seconds, [y])
        {"MoveToPosition",
         [](HostCall& call, ObjectId id, float x, float z, float jump, float seconds) {
             const float y = call.Count() == 6 ? call.Read<float>(6) : 0;
             if (ObjBaseEx* object = InWorldOrError(id, "MoveToPosition"))
                 object->MoveToPosition({x, y, z}, jump, seconds);
         }},
        // CharacterFunction.SetDirection(id, x, z)
        {"SetDirection",
         {.count = 3},
         [](ObjectId id, float x, float z) {
             if (ObjBaseEx* object = InWorld(id)) object->SetNexDirection({x, 0, z});
         }},
        // CharacterFunction.FacetoPos(id, x, z): turns to that point
        {"FacetoPos",
         {.count = 3},
         [](ObjectId id, float x, float z) {
             ObjBaseEx* object = InWorld(id);
             if (!object) return;
             glm::vec3 facing = engine::Normalized(glm::vec3(x, 0, z) - object->GetPosition());
             facing.y = 0;
             object->SetNexDirection(facing);
         }},
        // CharacterFunction.DoRelive(id, …): nothing else counts any more
        {"DoRelive",
         [](ObjectId id) {
             if (ObjBaseEx* object = InWorld(id)) return object->DoRelive();
             Logger::Error("DoRelive() character == null!!{0}", id);
         }},

        // CharacterFunction.SetScale(id, scale, seconds)
        {"SetScale", Do<InWorld, &ObjBaseEx::SetScale>()},
        // CharacterFunction.SetColor(id, r, g, b, strength): colours up to 255; a strength of 0 ends it
        {"SetColor", Tinted, Do<InWorld, &ModelDataEx::ChangeColor>()},
        // CharacterFunction.SetUIColor(id, r, g, b, strength): SetColor for a preview
        {"SetUIColor", Tinted, Do<InWindow, &ModelDataEx::ChangeColor>()},
        // CharacterFunction.RevertShader(id): back to its own shaders
        {"RevertShader",
         [](ObjectId id) {
             const ObjBaseEx* object = InWorld(id);
             if (!object) return Logger::Error("RevertShader() character == null!!{0}", id);
             if (object->ModelData()) object->ModelData()->RevertShader();
         }},

        // CharacterFunction.ChangeHpNowMax(messageClass, {[id] = {hp, maxHp}}): each id as a plain number, since an id
        // that came from here, as in ObjLoadOver(id), is no key that is found
        {"ChangeHpNowMax", [](HostCall& call, std::string className) { ChangeHitPoints(call, className); }},
        // CharacterFunction.ChangeSpNowMax(id, shield, maxShield)
        {"ChangeSpNowMax", Do<InWorld, &ObjBaseEx::ResetSpBar>()},
        // CharacterFunction.ChangeBuffList(id, {icons}, {times}, {counts})
        {"ChangeBuffList",
         [](ObjectId id, std::vector<int> icons, std::vector<int> times, std::vector<int> counts) {
             if (ObjBaseEx* object = InWorld(id))
                 object->ResetBuffList(std::make_shared<BuffLists>(BuffLists{icons, times, counts}));
         }},
        // CharacterFunction.ResetRestraintIcon(id, type): 1 restrains, 2 is restrained
        {"ResetRestraintIcon", Do<InWorld, &HeadBoard::ResetRestraintIcon>()},
        // CharacterFunction.SetSkillName(id, text, milliseconds)
        {"SetSkillName", Do<InWorld, &HeadBoard::SetSkillName>()},
        // CharacterFunction.SetBuffEffectIcon(id, icon, milliseconds)
        {"SetBuffEffectIcon", Do<InWorld, &HeadBoard::SetBuffEffectIcon>()},
        // CharacterFunction.RefreshObjTypeIconState(id, state): 0 for a grey icon
        {"RefreshObjTypeIconState", Do<InWorld, &HeadBoard::SetObjTypeIconState>()},
        // CharacterFunction.RefreshObjEnergyCount(id, energy, maxEnergy)
        {"RefreshObjEnergyCount", Do<InWorld, &ObjBaseEx::ResetEpBar>()},
        // CharacterFunction.SetNpcDialog(id, message, milliseconds): on its board, which figures of the type 8 lack;
        // the message is written as for a TextImageView
        {"SetNpcDialog",
         [](ObjectId id, std::string text, int milliseconds) {
             if (!InWorld(id)) return Logger::Error("SetNpcDialog() character == null!! {0}", id);
             Do<InWorld, &HeadBoard::SetMissionDesc>()(id, text, milliseconds);
         }},
        // CharacterFunction.SetPreDamageValue(id, kind, rate): 0 for a hit, 1 for a cure, as a part of all hit points
        {"SetPreDamageValue",
         [](ObjectId id, int kind, float rate) {
             if (!InWorld(id)) return Logger::Error("SetPreDamageValue() character == null!! {0}", id);
             Do<InWorld, &HeadBoard::SetPreDamageValue>()(id, kind, rate);
         }},
        // CharacterFunction.SetNameBoardShowState(id, shown)
        {"SetNameBoardShowState", Do<InWorld, &ObjBaseEx::ShowNameBoard>()},

        // x, y = CharacterFunction.GetPosUIPos(x, y, z): where windows have that point of the scene
        {"GetPosUIPos",
         [](float x, float y, float z) {
             const glm::vec3 point = UiPointOver({x, y, z});
             return std::tuple(point.x, point.y);
         }},
        // path = CharacterFunction.GetBindGuidName(guid): "Window.Panel.Text" of a bound node
        {"GetBindGuidName", [](int guid) { return LuaBindManager::GetNameGuid(guid); }},
        // CharacterFunction.SetObjVisible(id, shown)
        {"SetObjVisible", Do<InWorld, &ObjBaseEx::SetObjVisible>()},
        // CharacterFunction.SetHeadAction(id, action): does nothing any more
        {"SetHeadAction", [](ObjectId, int) {}},
        // CharacterFunction.Morph(id, [model]): its own model again without one
        {"Morph",
         [](ObjectId id, std::optional<std::string> model) {
             ObjBaseEx* object = InWorld(id);
             if (object) model ? object->MorphModel(*model) : object->RemoveMorphModel();
         }},
        // CharacterFunction.SaveCharName(name): the player's, for texts with "{name}"
        {"SaveCharName", [](std::string name) { ExpressionHelper::MyName = std::move(name); }},
        // CharacterFunction.LookAtCamera(id): does nothing any more
        {"LookAtCamera", [](ObjectId) {}},

        // CharacterFunction.PlayMouth(id, "200,101|150,100"): milliseconds and shape, one after the other: 100 for a closed
        // mouth, 101 to 105 for a, i, u, e and o. A shape of 0 ms stays until the next call
        {"PlayMouth", Do<Noted<InWorld>, &ObjBaseEx::AnimPlayMouth>()},
        // CharacterFunction.PlayMouthUI(id, "200,101|150,100"): PlayMouth for a preview
        {"PlayMouthUI", Do<Noted<InWindow>, &ObjBaseEx::AnimPlayMouth>()},
        // CharacterFunction.PlayFace(id, "500,3|0,1"): the same for faces: the values of "facetype" in the controller, 20 at
        // rest
        {"PlayFace", Do<Noted<InWorld>, &ObjBaseEx::AnimPlayFace>()},
        // CharacterFunction.PlayFaceUI(id, "500,3"): PlayFace for a preview
        {"PlayFaceUI", Do<Noted<InWindow>, &ObjBaseEx::AnimPlayFace>()},

        // CharacterFunction.SetShow3DModelShdow(on): whether models in windows throw shadows
        {"SetShow3DModelShdow",
         [](bool on) {
             if (const auto shadows = ShadowBox::instance) shadows->needUIRoleShadow = on;
         }},
        // CharacterFunction.SetUIRoleLight(r, g, b, a, ambientR, ambientG, ambientB, ambientA, x, y, z)
        {"SetUIRoleLight",
         {.count = 11},
         [](HostCall& call) {
             if (const auto cameras = CameraStackManager::Instance)
                 cameras->SetUIRoleLight(ReadColor(call, 1), ReadColor(call, 5), ReadVector(call, 9));
         }},
        // CharacterFunction.SetUIRoleShadow(r, g, b, a, x, y, z, selfX, selfY, selfZ, start)
        {"SetUIRoleShadow",
         {.count = 11},
         [](HostCall& call) {
             if (const auto cameras = CameraStackManager::Instance)
                 cameras->SetUIRoleShadow(ReadColor(call, 1), ReadVector(call, 5), ReadVector(call, 8),
                                          call.Read<float>(11));
         }},
    }};

const HostTable ObjectFunctions = {"EngineFunction",
                                   OnError::Raise,
                                   {
                                       // EngineFunction.ReplayGameClear(): all objects but previews go
                                       {"ReplayGameClear", [] { ObjManagerEx::Instance().RemovefAllObj(); }},
                                   },
                                   /*isLiteral=*/true};

}  // namespace client
