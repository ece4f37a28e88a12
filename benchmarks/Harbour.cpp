#include "benchmarks/DriverCalls.h"
#include "benchmarks/Road.h"
#include "client/app/Application.h"
#include "client/resources/vessa/Assets.h"
#include "engine/object/World.h"

namespace {

const Roads driverCalls("render-driver-calls", [] {
    client::Options options;
    options.loose = "demo/content";
    options.scene = "Harbour";
    options.headless = true;
    {
        client::Application application(options);
        // The panel that tells how long frames take.
        engine::DestroyNow(engine::World::Current().Find("Frame"));
        DriverCalls frame;
        for (int i = 0; i < 30; ++i) frame = CountDriverCalls([&] { application.GetLoop().Step(0.05f); });
        CompareCounts("the driver's calls of a frame of the harbour", "one for each thing that changed", frame.all,
                      frame.needed);
    }
    client::vessa::Assets::Clear();
});

}  // namespace
