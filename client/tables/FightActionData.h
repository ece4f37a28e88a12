#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

#include "client/core/CurveSriptable.h"
#include "client/tables/FightRecords.h"
#include "engine/math/Types.h"

namespace client {

enum class MoveType : std::int32_t { TIME = 0, Speed = 1 };
enum class NewShakeType : std::int32_t { Horizontal = 0, Vertical = 1, Rotate = 2, Fov = 3 };
/// Whether a shake follows a curve by name.
enum class RangeType : std::int32_t { NoChange = 0, Custom = 1 };

/// The effect of a step of a cut-in picture on its target, or on everything else.
enum class TextureActionType : std::int32_t {
    Zoom = 0,
    Alpha = 1,
    PosX = 2,
    PosY = 3,
    Rotate = 4,
    TimeStop = 5,
    HideMainRole = 6
};

/// The targets that a virtual camera of an action looks at and follows. FightCameras has the numbers.
struct CameraBind {
    std::string name;
    int lookType = 1;
    int followType = 1;
    int lookTarget = 1;
    int followTarget = 1;
    int lookMount = 2;
    int followMount = 2;
};

// The effects of an action beside its animations. Times are in seconds.

struct FaceData {
    int id = 0;
    float delay = 0;
    float duration = 0.3f;
};

struct ShieldData {
    float delay = 0;
    bool isShield = true;
    std::string param;
    std::string skyBoxName;
    float fuseTime = 0;
};

/// How long the others are hidden.
struct HidePlayer {
    float delay = 0;
    float time = 0;
    /// For authoring tools; no table sets them.
    bool hideMainAttack = false, hideDefine = false, hideAssist = false, hideElse = false;
};

struct SlowDownData {
    float Delay = 0;
    float Duration = 0;
    float Speed = 0;
};

struct LightData {
    float Delay = 0;
    glm::vec3 Rot{0};
    float Time = 0;
};

struct SceneModelData {
    float delay = 0;
    float time = 0;
    std::string modelName;
};

struct SkyAndAmbientLightData {
    std::string skyBoxName = "Night_Moon_Shield";
    /// "r,g,b"
    std::string AmbientLight = "255,255,255";
};

struct ACESData {
    float delay = 0;
    bool mState = false;
    float fuseTime = 0.1f;
};

struct RadialBlurData {
    float delay = 0;
    float duration = 0;
    float startFuse = 0, endFuse = 0;
    float Intensity = 0;
    float StartWidth = 0;
    float StartPosX = 0, StartPosY = 0;
};

/// The shake of a camera along one axis.
struct ShakeChildData {
    NewShakeType gShakeType;
    bool gDoubleDirection = gShakeType == NewShakeType::Horizontal || gShakeType == NewShakeType::Vertical;
    float gDelay = 0;
    float gTime = 0;
    int gNumber = 0;
    float gRange = 0;
    /// See RangeType.
    int gRangeType = 0;
    /// For authoring tools; the game finds the curve by its name.
    std::shared_ptr<CurveSriptable> gCurveSriptable;
    std::string CurveName;
};

struct ShakeParentData {
    ShakeChildData HorizontalShakeData{NewShakeType::Horizontal};
    ShakeChildData VerticalShakeData{NewShakeType::Vertical};
    ShakeChildData RotateShakeData{NewShakeType::Rotate};
    ShakeChildData FovShakeData{NewShakeType::Fov};
};

/// Values by key, in the order of their cell. They are few, so that a walk finds one as fast as anything else.
template <class Key, class T>
struct CellMap : std::vector<std::pair<Key, T>> {
    /// Null when there is none.
    template <class Name>
    const T* find(const Name& key) const {
        const auto found = std::ranges::find(*this, key, &std::pair<Key, T>::first);
        return found == this->end() ? nullptr : &found->second;
    }
};

/// A fight action, ready to be played: the rows of the tables with their packed texts taken apart. Immutable once made.
/// Lists whose rows or cells are missing are empty.
class FightActionData {
public:
    /// By the name of an animator state.
    template <class T>
    using ByState = CellMap<std::string, T>;
    /// The names of animator parameters, and the values that they get.
    using Step = CellMap<std::string, float>;
    using Steps = std::vector<Step>;

    /// The row of that id, or null.
    using FindAttack = std::function<std::shared_ptr<const FightAttActionRecord>(int id)>;
    using FindDefence = std::function<std::shared_ptr<const FightDefActionRecord>(int id)>;

    /// An action that shows nothing.
    FightActionData() = default;
    /// With the attacker's part, or the assistant's. Throws for a text that cannot be read, and names its column.
    FightActionData(const FightActionRecord& record, bool isAssist, const FindAttack& findAttack,
                    const FindDefence& findDefence);

    /// Whether the attacker shows anything in that state.
    bool ShowsIn(const std::string& state) const { return mStates.contains(state); }
    const std::unordered_set<std::string>& States() const { return mStates; }

    // The attacker's part.

    Steps attList;
    ByState<std::vector<int>> attEffectList;
    ByState<std::vector<int>> camList;
    ByState<std::vector<int>> bulletList;
    ByState<std::vector<int>> soundList;
    ByState<std::vector<float>> soundHitList;
    ByState<std::vector<FaceData>> faceList;
    ByState<std::vector<ShieldData>> shieldList;
    ByState<std::vector<HidePlayer>> hideList;
    ByState<std::vector<int>> textureList;
    ByState<std::vector<int>> splitSreenList;
    ByState<std::vector<SlowDownData>> slowDownList;
    ByState<std::vector<LightData>> lightList;
    ByState<float> cardShowCut;
    ByState<float> archiveCut;
    ByState<std::vector<SkyAndAmbientLightData>> skyAndAmbientLightList;
    ByState<std::vector<SceneModelData>> sceneModelDataList;
    ByState<std::vector<bool>> showMainLightList;
    ByState<std::vector<ACESData>> acesList;
    ByState<std::vector<ShakeParentData>> shakeList;
    ByState<std::vector<RadialBlurData>> radialBlurList;
    /// By the number of the hit, from 1.
    CellMap<int, std::string> HitDelayList;
    glm::vec3 AssistOffset{0};
    float processGoSpeed = 0.28f;
    float processBackSpeed = 0.28f;
    MoveType processGoType = MoveType::TIME;
    MoveType processBackType = MoveType::TIME;
    float processDis = 2;

    // The defenders' part, by the number of their reaction, from 0.

    Steps defList;
    CellMap<int, std::vector<int>> defEffectList;
    CellMap<int, std::vector<ShakeParentData>> defShakeList;
    CellMap<int, std::vector<int>> defSoundList;

private:
    void ReadAttack(const FightAttActionRecord& row);
    void ReadDefence(const FightDefActionRecord& row);

    std::unordered_set<std::string> mStates;
};

}  // namespace client
