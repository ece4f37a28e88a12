/*
 * Gives track tests a director without a cut-scene around it. The constructor registers the types
 * and makes the director with an inactive node for its tracks; a test adds tracks there, puts
 * clips on them and calls Show() to see a moment.
 */
#pragma once

#include <gtest/gtest.h>

#include "client/core/GameLayer.h"
#include "client/render/Registration.h"
#include "client/story/tracks/Clips.h"
#include "client/story/tracks/Registration.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/cinema/Director.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/RenderTypes.h"
#include "engine/run/Loop.h"

/// A director whose time a test sets.
class TrackStage : public testing::Test {
protected:
    TrackStage() {
        client::GAMELAYER::Register();
        engine::RegisterRenderTypes(engine::Types::All());
        engine::RegisterCinemaTypes(engine::Types::All());
        client::RegisterRender(engine::Types::All());
        client::RegisterStoryTracks(engine::Types::All());
        const auto tracks = engine::NewNode("Tracks");
        tracks->SetActive(false);
        director = engine::NewNode("Director")->Add<engine::Director>();
        director->tracks = tracks;
    }

    template <class Track>
    engine::Ref<Track> AddTrack(engine::Ref<engine::Node> bound = nullptr) {
        const auto track = engine::NewNode("Track", director->tracks)->Add<Track>();
        track->Bind(bound);
        return track;
    }
    template <class Clip>
    static typename Clip::Behaviour& AddClip(const engine::Track& track, double start, double end) {
        const auto clip = track.GetNode().Add<Clip>();
        clip->start = start;
        clip->end = end;
        // The data live in the clip, so a test can fill them in after this call.
        return clip->data;
    }
    void Show(double time) {
        // Playing comes first, so that this also works on a stopped director. Evaluate() applies
        // the tracks at once, without a frame of the loop.
        director->Play();
        director->SetPlayTime(time);
        director->Evaluate();
    }

    engine::Loop loop;
    engine::Ref<engine::Director> director;
};
