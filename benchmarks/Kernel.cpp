/*
 * Measures four engine services against plain C++ that does comparable work: frame hooks against
 * virtual calls, routines against bare coroutines, templates against nodes made by hand, and
 * bundles against files read directly. Counter is the component that the first three use; its hook
 * and its Tick do the same addition, so the frame run compares the ways of calling and not the
 * work. What a timed function makes, it also takes away, so that it can be repeated.
 */
#include <benchmark/benchmark.h>
#include <zlib.h>

#include <filesystem>
#include <fstream>

#include "benchmarks/Road.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Bundle.h"
#include "engine/asset/Packer.h"
#include "engine/base/Files.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

class Counter : public Component {
public:
    long count = 0;
    float speed = 1;
    std::string label;
    Ref<Node> target;

    virtual void Tick() { ++count; }

protected:
    void OnFrame() override { ++count; }

private:
    BOOST_DESCRIBE_CLASS(Counter, (Component), (count, speed, label, target), (), ())
};

/// A second override, so that the compiler has to leave the calls virtual.
class OddCounter : public Counter {
public:
    void Tick() override { count += 2; }

protected:
    void OnFrame() override { count += 2; }
};

const Roads frames("kernel-frames", [] {
    constexpr int amount = 10'000, frameCount = 20;
    Loop loop;
    std::vector<Counter*> counters;
    for (int i = 0; i < amount; ++i) {
        const Ref<Node> node = NewNode("node");
        // The remainder is 0 for one node in a hundred, so 100 of the 10,000 are OddCounters and
        // the calls meet both overrides.
        counters.push_back(i % 100 ? node->Add<Counter>().Get() : node->Add<OddCounter>().Get());
    }
    loop.Step();
    Compare(
        "10,000 nodes with a frame hook", "a plain loop of virtual calls on them",
        [&] {
            // Runs the hook directly instead of a whole step, so that other work of the loop stays
            // out of the time.
            for (int i = 0; i < frameCount; ++i) loop.GetWorld().Run(Hook::Frame);
        },
        [&] {
            for (int i = 0; i < frameCount; ++i)
                for (Counter* counter : counters) counter->Tick();
        });
});

// Has no end of its own: it adds one when it first runs and again after each resumption, through a
// pointer that has to outlive it.
Routine Count(long* count) {
    for (;;) {
        ++*count;
        co_await NextFrame();
    }
}

/// The bare coroutine that the compiler makes of the same function.
struct Bare {
    struct promise_type {
        Bare get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
        // With no suspension at the start, the body runs up to its first co_await during the call
        // itself, so CountBare has added 1 before it returns.
        std::suspend_never initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() {}
    };
    // Not owned: Bare has no destructor, so whoever calls CountBare has to destroy the coroutine.
    std::coroutine_handle<promise_type> handle;
};
Bare CountBare(long* count) {
    for (;;) {
        ++*count;
        co_await std::suspend_always{};
    }
}

const Roads routines("kernel-routines", [] {
    constexpr int amount = 10'000;
    long count = 0;
    Compare(
        "starting and resuming 10,000 routines, 100 frames", "bare coroutines, each behind a weak pointer to its host",
        [&] {
            // Made inside the timed function, so building and tearing down the loop count as well.
            Loop loop;
            const Ref<Component> host = NewNode("host")->Add<Counter>();
            for (int i = 0; i < amount; ++i) Start(host, Count(&count));
            for (int i = 0; i < 100; ++i) loop.Step();
        },
        [&] {
            const auto host = std::make_shared<Counter>();
            std::vector<std::pair<std::weak_ptr<Counter>, Bare>> bare;
            // Creating the coroutines adds 10,000 and the 100 rounds below add 1,000,000, so one
            // run raises count by 1,010,000.
            for (int i = 0; i < amount; ++i) bare.emplace_back(host, CountBare(&count));
            for (int i = 0; i < 100; ++i)
                for (const auto& [weak, one] : bare)
                    if (const auto alive = weak.lock()) one.handle.resume();
            // The coroutines are still suspended in their endless loop, and their frames would
            // leak without this.
            for (const auto& [weak, one] : bare) one.handle.destroy();
        });
    benchmark::DoNotOptimize(count);
});

const Roads templates("kernel-templates", [] {
    Types::All().Add<Counter>();
    constexpr int amount = 200;
    auto root = std::make_unique<Node>("root");
    Node* parent = root.get();
    for (int i = 1; i < amount; ++i) {
        auto part = std::make_unique<Node>("part");
        // Taken before the move, which leaves part empty.
        Node* node = part.get();
        parent->AddPart(std::move(part));
        const Ref<Counter> counter = node->Add<Counter>();
        // With 36 characters it does not fit the buffer inside std::string in the common
        // libraries, so a copy has to allocate.
        counter->label = "a label that needs memory of its own";
        counter->target = root.get();
        // Every tenth part becomes the parent of those after it: parts 1 to 10 hang on the root,
        // 11 to 20 on part 10, and 191 to 199 on part 190.
        if (i % 10 == 0) parent = node;
    }
    const Template source(std::move(root));

    Loop loop;
    Compare(
        "instantiating a template of 200 nodes", "making the same nodes by hand",
        [&] {
            const Ref<Node> made = Instantiate(source.Root());
            // Taking the nodes away is timed on both sides and keeps the world from growing
            // between runs.
            DestroyNow(made);
            loop.GetWorld().FreeGone();
        },
        [&] {
            const Ref<Node> made = NewNode("root(Clone)");
            Ref<Node> below = made;
            for (int i = 1; i < amount; ++i) {
                const Ref<Node> node = NewNode("part", below);
                const Ref<Counter> counter = node->Add<Counter>();
                counter->label = "a label that needs memory of its own";
                counter->target = made;
                if (i % 10 == 0) below = node;
            }
            DestroyNow(made);
            loop.GetWorld().FreeGone();
        });
});

const Roads bundles("kernel-bundles", [] {
    const auto folder = std::filesystem::temp_directory_path() / "client-bench";
    const auto tree = folder / "Assets/Res/Text";
    std::filesystem::create_directories(tree);
    constexpr int amount = 200;
    // The temporary stream closes at the end of its statement, so the files are complete before
    // Pack reads them. File 27 holds the letter b 20,000 times.
    for (int i = 0; i < amount; ++i)
        std::ofstream(tree / (std::to_string(i) + ".txt")) << std::string(20'000, static_cast<char>('a' + i % 26));
    RegisterBasicAssets(AssetKinds::All());
    Pack(folder, folder / "packed");

    Loop loop;
    std::size_t size = 0;
    Compare(
        "loading 200 texts from a bundle", "reading the same files and summing them up",
        [&] {
            // Opened inside the timed function, so opening is part of the time.
            const auto bundle = Bundle::Open(folder / "packed/text.bundle");
            for (int i = 0; i < amount; ++i)
                size += std::static_pointer_cast<TextAsset>(bundle->Load(std::to_string(i) + ".txt"))->Text().size();
        },
        [&] {
            std::vector<std::string> texts;
            for (int i = 0; i < amount; ++i) {
                texts.push_back(*ReadFile(tree / (std::to_string(i) + ".txt")));
                // Adding the checksum to size makes the result depend on the bytes that were read.
                size += crc32_z(0, reinterpret_cast<const Bytef*>(texts.back().data()), texts.back().size());
            }
        });
    benchmark::DoNotOptimize(size);
    std::filesystem::remove_all(folder);
});

}  // namespace
