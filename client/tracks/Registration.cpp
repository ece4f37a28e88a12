/*
 * Adds TrackManager to the engine's component types; another component here needs its own Add.
 */
#include "client/tracks/Registration.h"

#include "client/tracks/TrackManager.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {

void RegisterTracks(engine::Types& types) {
    types.Add<TrackManager>();
}

}  // namespace client
