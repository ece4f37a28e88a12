#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/tables/FightActionData.h"
#include "engine/math/Types.h"

namespace engine {
class Material;
}

namespace client {

class CurveSriptable;

/// What somebody does in an action.
enum class eActionType : std::int32_t { None = 0, MAINATTACK = 1, DEFINE = 2, ASSIST = 3 };

/// An action as scripts ask for it. All who take part share it.
struct FightRequest {
    /// As a coordinate: there is no target point.
    static constexpr float NoPoint = -9999;

    std::uint64_t objId = 0;
    /// Of the table "FightAction".
    std::string name;
    /// Groups of objects, in the order in which the action reaches them.
    std::vector<std::vector<std::uint64_t>> targetList;
    /// How many different ones that are.
    int targetCount = 0;
    float x = NoPoint, z = NoPoint;
    /// Degrees about the vertical, used with the point.
    float y = 0;
    /// Who protects the target, 0 for nobody.
    std::uint64_t helpObjId = 0;
    bool defense = false;
    std::string bulletStr;
    /// The attacker stands on the left.
    bool bLeft = false;
    bool bChangeShow = false;
    /// "1;40|3;50": fields of view by the number of targets.
    std::string fovData;
    bool isMoveBackCastOver = false;
    bool isSkipSkill = false;
    bool allHitOverTellLua = false;
    std::string textureName;

    // Others may attack at his side.

    bool isGroupSkill = false;
    std::uint64_t assistId = 0;
    std::vector<std::uint64_t> assistIdList;
    std::string assistBulletStr;
};

/// The curves that the shakes of an action name.
using ShakeCurves = std::map<std::string, std::shared_ptr<CurveSriptable>>;

/// One run of an action by one of those who take part. The next Play puts another one in its place, and so does a
/// reset: whatever waits for this one then finds that it is over.
struct FightRun {
    std::shared_ptr<const FightRequest> request = std::make_shared<FightRequest>();
    eActionType ActionType = eActionType::None;
    std::shared_ptr<const FightActionData> fightActionData = std::make_shared<FightActionData>();
    /// Nothing before the first action of an object.
    std::shared_ptr<const FightAttActionRecord> data;
    /// Of whom this one assists.
    std::uint64_t MainAttackId = 0;
    /// Who assists this one.
    std::uint64_t AssistId = 0;
    std::vector<std::uint64_t> AssistGroup;
    std::vector<int> multiBullet;

    // Where it goes.

    /// Moving on to the next target makes that one's place the target point.
    float posX = FightRequest::NoPoint, posZ = FightRequest::NoPoint;
    /// Home.
    glm::vec3 mStartPos{0};
    glm::quat mStartRotation{1, 0, 0, 0};
    /// To which cameras on rails are moved.
    glm::vec3 StartActionPos{0};

    // How far it is.

    /// The next entries for the animator, and the present group of targets.
    std::size_t playIndex = 0, defPlayIndex = 0;
    /// Bullets fired by the name of the state.
    std::map<std::string, int> BulletIndexDic;
    /// Others count on its end; see FightActionManager.
    bool isCounted = false;
    /// A hit has broken it off: it shows and fires nothing more, but still goes home.
    bool isHit = false;

    // What its end waits for.

    bool waitIdle = false;
    bool waitBullet = false;
    /// The scripts have hidden the others.
    bool bShielding = false;
    bool isWaitSheiding = false;
    /// Others are still at it, and the last one to end tells the scripts.
    bool isSilent = false;
    /// Until one of them leaves it to this one.
    bool isDeserted = false;
    /// It has ended, but for the reactions of the defenders.
    bool AttackActionIsOver = false;
    /// The scripts want to hear of the end after the last reaction. Until then:
    bool AllHitOverTellLua = false;
    bool IsSkillState = false;
    /// Who has not reacted to his last hit yet.
    std::vector<std::uint64_t> mAwaited;

    // What it shows.

    /// -1 for none.
    int curCamID = -1;
    float FovValue = -1;
    std::shared_ptr<ShakeCurves> shakeCurveDic = std::make_shared<ShakeCurves>();
    /// As the scene was before it, until that is put back.
    std::shared_ptr<engine::Material> dafaultSky;
    std::optional<engine::Color> defaultColor;

    bool HasPoint() const { return posX != FightRequest::NoPoint; }
    /// Empty when there is none.
    const std::vector<std::uint64_t>& Targets() const {
        static const std::vector<std::uint64_t> none;
        return defPlayIndex < request->targetList.size() ? request->targetList[defPlayIndex] : none;
    }
};

}  // namespace client
