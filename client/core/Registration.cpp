/*
 * Enters the core types in the engine's type registry, so that they can be found by name at run
 * time. RegisterCore does this in one pass. Most types are added as they are, some under a name
 * given here, and the variables of the Define namespace are gathered behind an empty class that
 * stands for it.
 */
#include "client/core/Registration.h"

#include "client/core/CoroutineMgr.h"
#include "client/core/CurveSriptable.h"
#include "client/core/Define.h"
#include "client/core/Deployment.h"
#include "client/core/Game.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/core/LipSyncSequence.h"
#include "client/core/RandomAction.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {
namespace {

/// Types and their members are looked up by name, but a namespace has none.
struct DefineType {
    // Each variable is bound by its address as a template argument, so the class holds no data and
    // the entries refer to the namespace's own variables. The string is the name that lookups use:
    // renaming a variable in C++ must leave it alone. A new variable of Define needs a line here
    // to be found through this type.
    static void DescribeProperties(engine::PropertyList<DefineType>& list) {
        list.AddVariable<&Define::language>("language");
        list.AddVariable<&Define::platform>("platform");
        list.AddVariable<&Define::channel>("channel");
        list.AddVariable<&Define::bigVersion>("bigVersion");
        list.AddVariable<&Define::smallVersion>("smallVersion");
        list.AddVariable<&Define::svnVersion>("svnVersion");
        list.AddVariable<&Define::directoryType>("directoryType");
        list.AddVariable<&Define::gameVersionAddress>("gameVersionAddress");
        list.AddVariable<&Define::gameServerAddress>("gameServerAddress");
        // These are fields of one struct but are listed flat, so a lookup names the address
        // directly and does not go through directoryAddresses.
        list.AddVariable<&Define::directoryAddresses.TestDirectoryIP>("TestDirectoryIP");
        list.AddVariable<&Define::directoryAddresses.TWOfficialDirectoryIP>("TWOfficialDirectoryIP");
        list.AddVariable<&Define::directoryAddresses.TWTestDirectoryIP>("TWTestDirectoryIP");
        list.AddVariable<&Define::directoryAddresses.JPOfficialDirectoryIP>("JPOfficialDirectoryIP");
        list.AddVariable<&Define::directoryAddresses.JPTestDirectoryIP>("JPTestDirectoryIP");
        list.AddVariable<&Define::directoryAddresses.CNOfficialDirectoryIP>("CNOfficialDirectoryIP");
        list.AddVariable<&Define::directoryAddresses.CNTestDirectoryIP>("CNTestDirectoryIP");
        // All servers listen there.
        list.AddVariable<&Define::DirectoryPort>("TestDirectoryPort");
        // The second name for the same variable; whichever of the two is used, the value is
        // shared.
        list.AddVariable<&Define::DirectoryPort>("OfficialDirectoryPort");
        list.AddVariable<&Define::AgreementChannel>("AgreementChannel");
        list.AddVariable<&Define::UpdateBase>("UpdateBase");
        list.AddVariable<&Define::IsPlainHttpAllowed>("IsPlainHttpAllowed");
        list.AddVariable<&Define::TestAddresses>("TestAddresses");
    }
    // Empty on purpose: the class has no bases or members to describe, and its entries come from
    // DescribeProperties.
    BOOST_DESCRIBE_CLASS(DefineType, (), (), (), ())
};

}  // namespace

void RegisterCore(engine::Types& types) {
    GAMELAYER::Register();
    // A nested type is given its outer name and a dot here, as Define's types and AniAction are
    // below.
    types.Add<Logger::LogLevelType>("Logger.LogLevelType");
    types.Add<Define::DirectoryType>("Define.DirectoryType");
    types.Add<Define::DirectoryAddresses>("Define.DirectoryAddresses");
    // The name is given because lookups ask for Define, not for the helper class.
    types.Add<DefineType>("Define");
    types.Add<GameSetting>();
    types.Add<Deployment>();
    types.Add<CurveSriptable>();
    types.Add<LipSyncSequence::SampleFrame>();
    types.Add<LipSyncSequence>();
    // The class Game is entered as GameData, so a search for its C++ name does not match this
    // entry.
    types.Add<Game>("GameData");
    types.Add<RandomAction::AniAction>("RandomAction.AniAction");
    types.Add<RandomAction>();
    types.Add<CoroutineProxy>();
    types.Add<CoroutineMgr>();
}

}  // namespace client
