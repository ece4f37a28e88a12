#include <benchmark/benchmark.h>

#include "benchmarks/Road.h"
#include "client/camera/CameraManager.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/Director.h"
#include "engine/cinema/Track.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

/// Slides what its track works on.
class Slide : public ClipBehaviour {
public:
    void OnProcess(const ClipFrame& frame) override {
        frame.bound->SetLocalPosition({static_cast<float>(frame.time), 0, 0});
    }
};

class SlideClip : public TrackClip {
public:
    std::shared_ptr<ClipBehaviour> MakeBehaviour() const override { return std::make_shared<Slide>(); }
};

/// The tracks begin so many seconds after each other.
void CompareDirector(const std::string& road, double shift) {
    constexpr int trackCount = 50, clipCount = 40, frameCount = 60;
    Loop loop;
    const Ref<Node> tracks = NewNode("Tracks");
    tracks->SetActive(false);
    const auto director = NewNode("Director")->Add<Director>();
    director->tracks = tracks;
    std::vector<std::shared_ptr<ClipBehaviour>> active;
    std::vector<ClipFrame> frames;
    for (int i = 0; i < trackCount; ++i) {
        const auto track = NewNode("Track", tracks)->Add<Track>();
        track->Bind(NewNode("Actor"));
        for (int clip = 0; clip < clipCount; ++clip) {
            const auto slide = track->GetNode().Add<SlideClip>();
            slide->start = clip + i * shift;
            slide->end = slide->start + 1;
        }
        active.push_back(track->Clips().front()->MakeBehaviour());
        frames.push_back({*director, track->Bound(), 0.5, 1, 1});
    }
    director->Play();
    loop.Step();
    Compare(
        road, "one virtual call for each clip that runs",
        [&] {
            if (director->PlayTime() < 1 || director->PlayTime() > clipCount - 2) director->SetPlayTime(1);
            for (int i = 0; i < frameCount; ++i) loop.GetWorld().Run(Hook::Animate);
        },
        [&] {
            for (int i = 0; i < frameCount; ++i)
                for (int clip = 0; clip < trackCount; ++clip) active[clip]->OnProcess(frames[clip]);
        });
}

const Roads directors("cinema-directors", [] {
    CompareDirector("a director with 50 tracks of 40 clips", 0);
    CompareDirector("the same with a cut in every frame", 0.02);
});

const Roads cameras("cinema-cameras", [] {
    constexpr int amount = 200, times = 1000;
    Loop loop;
    Display display(loop, {DeviceKind::Null, 1280, 720, "Roads"});
    std::vector<Ref<VirtualCamera>> views;
    for (int i = 0; i < amount; ++i) {
        views.push_back(NewNode("View")->Add<VirtualCamera>());
        views.back()->GetNode().SetPosition({static_cast<float>(i), 0, 0});
        views.back()->GetNode().SetActive(false);
    }
    const auto camera = NewNode("Camera")->Add<Camera>();
    const auto brain = camera->GetNode().Add<CameraBrain>();
    views[0]->GetNode().SetActive(true);
    loop.Step();
    brain->defaultBlend.time = 1e9f;
    views[1]->GetNode().SetActive(true);
    loop.Step();
    Compare(
        "a blend among 200 virtual cameras", "two poses and one interpolation",
        [&] {
            for (int i = 0; i < times; ++i) brain->UpdateNow();
        },
        [&] {
            for (int i = 0; i < times; ++i) {
                const CameraView view = Mix(views[0]->View(), views[1]->View(), 0.5f);
                camera->GetNode().SetPosition(view.position);
                camera->GetNode().SetRotation(view.rotation);
                camera->fieldOfView = view.fieldOfView;
            }
        });

    const auto registry = NewNode("Cameras")->Add<client::CameraManager>();
    registry->AddCamera("Scene", camera, true);
    float sum = 0;
    Compare(
        "1,000 points through the current camera", "the camera's own call",
        [&] {
            for (int i = 0; i < times; ++i) sum += registry->CurCameraWorld2ScreenPoint({i, 1, 9}).x;
        },
        [&] {
            for (int i = 0; i < times; ++i) sum += camera->WorldToScreen({i, 1, 9}).x;
        });
    benchmark::DoNotOptimize(sum);
});

}  // namespace
