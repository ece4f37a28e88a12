#pragma once

#include <string>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {
class Animator;
class Director;
class Node;
}  // namespace engine

namespace client {

class TimelinePlayer;
class TimelineSound;

/// Gives the tracks of a cut-scene what its template cannot name. They are found by the names of their nodes.
namespace TrackBinding {

/// Sounds go to the clips of audio tracks, parts of the actors' models to all tracks but the plain ones.
void BindAutoLoad(const engine::Director& director, const std::vector<engine::Ref<TimelinePlayer>>& players,
                  const std::vector<engine::Ref<TimelineSound>>& sounds);
/// A virtual camera "Close_Head" looks at the node "Head" of whatever it follows.
void BindVirCamLoad(const engine::Director& director);
/// Binds the track that moves the animator above this one to this one from now on.
void OnTimelinePlayerBinding(engine::Animator& animator, const engine::Director& director);

/// Audio tracks below a node get the player's volumes and switches: those with "_BGM", "_DIALOG" or "_SFX" in their
/// names. Others only follow the switch of the music.
void SetAudio(const engine::Node& root, bool isMusicOn);
/// Where camera tracks stand in a group within a group, plays only the tracks of the outer group with that name. An
/// empty name changes nothing.
void SetGroupTrackPlay(const engine::Director& director, const std::string& group);

}  // namespace TrackBinding

}  // namespace client
