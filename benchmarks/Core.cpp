#include <benchmark/benchmark.h>

#include "benchmarks/Road.h"
#include "client/core/Logger.h"

using namespace client;

namespace {

const Roads logging("logging", [] {
    const std::string name = "Anna";
    Compare(
        "a million log calls below the threshold", "an empty loop",
        [&] {
            for (int i = 0; i < 1'000'000; ++i) {
                Logger::Debug("{0} moves to {1}", name, i);
                benchmark::DoNotOptimize(i);
            }
        },
        [] {
            for (int i = 0; i < 1'000'000; ++i) benchmark::DoNotOptimize(i);
        });
});

}  // namespace
