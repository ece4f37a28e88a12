/*
 * Fills and adjusts the tracks of a cut-scene at run time, mostly by matching the names of their
 * nodes. BindAutoLoad hands each track by its exact class to BindSounds or BindActor, and needs
 * the models and sounds to be there by then. The other functions aim cameras, move a track from a
 * node to the model below it, and decide which tracks are muted and how loud they are. Results are
 * kept only in the tracks and cameras themselves.
 */
#include "client/story/TrackBinding.h"

#include <algorithm>
#include <set>

#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "client/sound/SoundManager.h"
#include "client/story/TimelinePlayer.h"
#include "client/story/TimelineSound.h"
#include "engine/animate/Animator.h"
#include "engine/base/Text.h"
#include "engine/cinema/AudioTrack.h"
#include "engine/cinema/CameraTrack.h"
#include "engine/cinema/Director.h"
#include "engine/cinema/VirtualCamera.h"

namespace client::TrackBinding {

using engine::AudioTrack;
using engine::Node;
using engine::Ref;
using engine::Track;

namespace {

// Derived classes don't count: a track derived from AudioTrack is neither an AudioTrack nor a
// plain Track here.
template <class T>
bool IsExactly(const Track& track) {
    return typeid(track) == typeid(T);
}

void BindSounds(const Track& track, const std::vector<Ref<TimelineSound>>& sounds) {
    const auto slot = std::ranges::find(sounds, track.GetNode().Name(), [](auto sound) { return sound->bindRootName; });
    if (slot == sounds.end()) return;
    const auto& loaded = (*slot)->Clips();
    const auto clips = track.GetNode().GetAll<engine::AudioTrackClip>();
    // Pairs by position: of 3 sounds for 2 clips the third is left out. A sound that failed to
    // load sets a null clip.
    for (std::size_t i = 0; i < std::min(loaded.size(), clips.size()); ++i) clips[i]->clip = loaded[i];
}

void BindActor(Track& track, const std::vector<Ref<TimelinePlayer>>& players) {
    for (const Ref<TimelinePlayer> player : players) {
        const auto& parts = player->BindInfo;
        const auto part = std::ranges::find(parts, track.GetNode().Name(), &TimelinePlayerBind::bindRootName);
        // Set even when the model is missing or lacks the node, since the name alone decides.
        if (part != parts.end()) track.isBoundByName = true;
        const Ref<Node> model = player->Model();
        if (!model) {
            if (player->ModelId() != 0) Logger::Warn("Timeline Play Load Error ID = {0}", player->charModelID);
            continue;
        }
        if (part == parts.end()) continue;
        if (const Ref<Node> node = TTF::FindChildTransform(*model, part->bindName)) track.Bind(node);
        // The first actor with both a model and an entry for this track ends the search, even if
        // the node wasn't found in that model.
        return;
    }
}

}  // namespace

void BindAutoLoad(const engine::Director& director, const std::vector<Ref<TimelinePlayer>>& players,
                  const std::vector<Ref<TimelineSound>>& sounds) {
    for (const Ref<Track> track : director.Tracks())
        if (IsExactly<AudioTrack>(*track))
            BindSounds(*track, sounds);
        else if (!IsExactly<Track>(*track))
            BindActor(*track, players);
}

void BindVirCamLoad(const engine::Director& director) {
    for (const Ref<Track> track : director.Tracks()) {
        if (!IsExactly<engine::CameraTrack>(*track)) continue;
        for (const auto shot : track->GetNode().GetAll<engine::CameraShot>()) {
            if (!shot->camera || !shot->camera->follow) continue;
            // "Close_Head" gives "Head", and so does "Close_Head_2"; a name without an underscore
            // is passed over. If no node of that name is found, the camera keeps its old target.
            const auto names = engine::Split(shot->camera->GetNode().Name(), '_');
            if (names.size() < 2) continue;
            const Ref<Node> followed = shot->camera->follow;
            const Ref<Node> part =
                followed->Name() == names[1] ? followed : followed->FindChild(names[1], engine::Search::OnlyActive);
            if (part) shot->camera->lookAt = part;
        }
    }
}

void OnTimelinePlayerBinding(engine::Animator& animator, const engine::Director& director) {
    const Node& child = animator.GetNode();
    for (const Ref<Track> track : director.Tracks()) {
        const Ref<Node> bound = track->Bound();
        // Fits only if this animator is on the first child of the bound node and that node has an
        // animator too, like a model below an actor's place.
        if (!bound || child.Parent() != bound || child.SiblingIndex() != 0 || !bound->Get<engine::Animator>()) continue;
        return track->Bind(animator.GetNode());
    }
}

void SetAudio(const Node& root, bool isMusicOn) {
    struct Group {
        const char* mark;
        SoundKind kind;
        bool isOn;
    };
    const Group groups[] = {{"_BGM", SoundKind::Music, isMusicOn},
                            {"_DIALOG", SoundKind::Dialog, SoundManager::EnableVioce()},
                            {"_SFX", SoundKind::Effect, SoundManager::EnableSFX()}};
    const Ref<SoundManager> manager = SoundManager::Instance;
    // Of several tracks with one name only the first gets the player's volume.
    std::set<std::string> known;
    for (const Ref<AudioTrack> track : root.GetAllBelow<AudioTrack>(engine::Search::All)) {
        const std::string& name = track->GetNode().Name();
        // The first mark in the order of the table decides: "Talk_SFX_BGM" counts as music.
        const auto group =
            std::ranges::find_if(groups, [&](const Group& row) { return name.find(row.mark) != name.npos; });
        track->SetMuted(group == std::end(groups) ? !isMusicOn : !group->isOn);
        if (group == std::end(groups) || !manager || !known.insert(name).second) continue;
        // Scales the track in place: 0.5 at a player's volume of 0.8 becomes 0.4, and a second
        // call would make it 0.32.
        track->volume *= manager->GetVolumeByType(group->kind);
    }
}

void SetGroupTrackPlay(const engine::Director& director, const std::string& group) {
    if (group.empty()) return;
    for (const Ref<Track> track : director.Tracks()) {
        if (!IsExactly<engine::CameraTrack>(*track)) continue;
        const Ref<Node> inner = track->GetNode().Parent();
        // Only camera tracks at least two groups deep count; those directly in the root or in a
        // single group below it are left alone.
        const Ref<Node> outer = inner == director.tracks ? nullptr : inner->Parent();
        if (!outer || outer == director.tracks) continue;
        const bool isChosen = outer->Name() == group;
        // In the chosen group only camera tracks are unmuted and the rest keep their state; in the
        // others every track is muted.
        for (const Ref<Track> member : outer->GetAllBelow<Track>(engine::Search::All))
            if (!isChosen || IsExactly<engine::CameraTrack>(*member)) member->SetMuted(!isChosen);
    }
}

}  // namespace client::TrackBinding
