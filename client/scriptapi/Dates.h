#pragma once

#include <tuple>

/// Times as scripts see them: numbers that hold a count of 100 nanoseconds since year 1, or the packed form that also
/// says whether it is a local time. See engine::DateTime.
namespace client::Dates {

/// Year, month, day, hour, minute, second.
using Parts = std::tuple<int, int, int, int, int, int>;

double ToTicks(double packed);
/// The packed form for a count in universal time.
double ToPacked(double ticks);
/// A local time is told as clocks here show it. Throws std::out_of_range beyond year 9999.
Parts Split(double packed);

/// The count, what it is now in universal time, and how many minutes the local time is ahead.
std::tuple<double, double, int> Compare(double ticks);

}  // namespace client::Dates
