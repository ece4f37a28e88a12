/*
 * Runs the registered benchmark groups and prints how long our way takes relative to a bare one.
 * Roads objects enter their groups in a map before main, which runs those matching its argument;
 * the groups call back into Compare or its variants.
 */
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <map>

#include "benchmarks/Road.h"
#include "engine/base/Log.h"

namespace {

std::map<std::string, std::function<void()>>& Groups() {
    // Created at first use, so Roads objects in other files can register whichever is initialized
    // first.
    static std::map<std::string, std::function<void()>> groups;
    return groups;
}

}  // namespace

double Seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

Roads::Roads(std::string group, std::function<void()> run) {
    // For a repeated name emplace keeps the first group and ignores the later one.
    Groups().emplace(std::move(group), std::move(run));
}

void Compare(const std::string& road, const std::string& floor, const std::function<void()>& ours,
             const std::function<void()>& theirs) {
    CompareTimes(
        road, floor, [&] { return Seconds(ours); }, [&] { return Seconds(theirs); });
}

void CompareTimes(const std::string& road, const std::string& floor, const std::function<double()>& ours,
                  const std::function<double()>& theirs) {
    double best = 1e9, bestFloor = 1e9, spent = 0;
    // At least 5 and at most 300 rounds, ending once both sides together took a second: at 30 ms a
    // round, after 34.
    for (int round = 0; round < 300 && (round < 5 || spent < 1.0); ++round) {
        const double a = ours(), b = theirs();
        // The fastest round counts, since disturbances mostly add time.
        best = std::min(best, a);
        bestFloor = std::min(bestFloor, b);
        spent += a + b;
    }
    CompareSeconds(road, floor, best, bestFloor);
}

void CompareSeconds(const std::string& road, const std::string& floor, double ours, double theirs) {
    std::printf("%-52s %6.2f  of %s (%.3f ms)\n", road.c_str(), ours / theirs, floor.c_str(), theirs * 1000);
    std::fflush(stdout);
}

void CompareCounts(const std::string& road, const std::string& floor, int ours, int theirs) {
    std::printf("%-52s %6.2f  of %s (%d)\n", road.c_str(), double(ours) / theirs, floor.c_str(), theirs);
    std::fflush(stdout);
}

/// Without a name all groups, else those whose name holds it.
int main(int count, char** arguments) {
    engine::SetLogToConsole(false);
    // An empty text is found in every name, so without an argument every group runs.
    const std::string wanted = count > 1 ? arguments[1] : "";
    bool found = false;
    for (const auto& [name, run] : Groups()) {
        if (name.find(wanted) == std::string::npos) continue;
        found = true;
        run();
    }
    if (found) return 0;
    std::fprintf(stderr, "There is no group %s. There are:", wanted.c_str());
    for (const auto& [name, run] : Groups()) std::fprintf(stderr, " %s", name.c_str());
    std::fputs("\n", stderr);
    return 1;
}
