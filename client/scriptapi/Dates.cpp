/*
 * Converts dates between plain tick counts and packed numbers, both carried as doubles. A packed
 * number has its ticks in the lower 62 bits and its kind in the top two: ToTicks clears those,
 * ToPacked sets the topmost.
 */
#include "client/scriptapi/Dates.h"

#include <stdexcept>

#include "engine/base/DateTime.h"
#include "engine/base/Numbers.h"

namespace client::Dates {
namespace {

using engine::DateTime;

constexpr std::int64_t KindBits = std::int64_t{3} << 62;
constexpr std::int64_t LocalBit = std::int64_t{1} << 63;
constexpr std::int64_t LastTick = 3'155'378'975'999'999'999;

std::int64_t CountOf(double number) {
    return engine::ToInteger(number) & ~KindBits;
}

}  // namespace

double ToTicks(double packed) {
    return static_cast<double>(CountOf(packed));
}

double ToPacked(double ticks) {
    // Doubles of this size have gaps, so the lowest bits are rounded away.
    return static_cast<double>(engine::ToInteger(ticks) | LocalBit);
}

Parts Split(double packed) {
    const DateTime date = DateTime::FromBinary(engine::ToInteger(packed));
    // Checked before splitting, so a bad number throws.
    if (date.Ticks() < 0 || date.Ticks() > LastTick) throw std::out_of_range("There is no such date.");
    const auto parts = date.Split();
    return {parts.year, parts.month, parts.day, parts.hour, parts.minute, parts.second};
}

std::tuple<double, double, int> Compare(double ticks) {
    const DateTime now = DateTime::UtcNow();
    // Minutes by which local time is ahead: 120 for two hours, negative when behind.
    const double ahead = static_cast<double>(now.ToLocal() - now) / (60.0 * DateTime::TicksPerSecond);
    return {ToTicks(ticks), static_cast<double>(now.Ticks()), static_cast<int>(engine::RoundToEven(ahead))};
}

}  // namespace client::Dates
