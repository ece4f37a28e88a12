#pragma once

#include <functional>
#include <string>

/// A road is something that the program does all the time. Its floor is something known that does the same work in the
/// same run; the ratio of the two says how much our own code costs, on any machine.
///
///     static const Roads frames("frames", [] {
///         … set up …
///         Compare("10,000 frame hooks", "a loop of virtual calls", [&] { … }, [&] { … });
///     });
class Roads {
public:
    /// Registers a group. It runs when the program is asked for all groups or for this one.
    Roads(std::string group, std::function<void()> run);
};

/// Runs both in turn until the best times settle, and prints one line: name, ratio, floor.
void Compare(const std::string& road, const std::string& floor, const std::function<void()>& ours,
             const std::function<void()>& theirs);
/// For works that measure themselves and return seconds, such as the time of their longest frame.
void CompareTimes(const std::string& road, const std::string& floor, const std::function<double()>& ours,
                  const std::function<double()>& theirs);
/// For what takes too long to be done again and again, in seconds.
void CompareSeconds(const std::string& road, const std::string& floor, double ours, double theirs);
/// The same for what is counted once.
void CompareCounts(const std::string& road, const std::string& floor, int ours, int theirs);
double Seconds(const std::function<void()>& work);
