#pragma once

namespace engine {
class Types;
}

namespace client {

/// Tracks and clips for the templates of cut-scenes.
void RegisterStoryTracks(engine::Types& types);

}  // namespace client
