#include "client/core/Registration.h"

#include "client/core/CoroutineMgr.h"
#include "client/core/CurveSriptable.h"
#include "client/core/Deployment.h"
#include "client/core/Game.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/core/LipSyncSequence.h"
#include "client/core/RandomAction.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {

void RegisterCore(engine::Types& types) {
    GAMELAYER::Register();
    types.Add<Logger::LogLevelType>("Logger.LogLevelType");
    types.Add<GameSetting>("GameSetting");
    types.Add<Deployment>("Deployment");
    types.Add<CurveSriptable>("CurveSriptable");
    types.Add<LipSyncSequence::SampleFrame>("SampleFrame");
    types.Add<LipSyncSequence>("LipSyncSequence");
    types.Add<Game>("GameData");
    types.Add<RandomAction::AniAction>("RandomAction.AniAction");
    types.Add<RandomAction>("RandomAction");
    types.Add<CoroutineProxy>("CoroutineProxy");
    types.Add<CoroutineMgr>("CoroutineMgr");
}

}  // namespace client
