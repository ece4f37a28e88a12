/*
 * Keeps a date as a count of 100-nanosecond ticks with a kind, and converts it to and from
 * calendar parts, UTC, local time and a packed 64-bit number. The current time and the offsets
 * from UTC come from one replaceable DateSource, so a replacement governs Now and the conversions
 * alike. Setting it takes no lock.
 */
#include "engine/base/DateTime.h"

#include <chrono>
#include <ctime>

namespace engine {
namespace {

// The packed form has the kind in the top two bits and the ticks in the 62 below.
constexpr std::int64_t KindShift = 62;
constexpr std::int64_t TickMask = (std::int64_t{1} << KindShift) - 1;

DateSource& Source() {
    static DateSource source = MachineDates();
    return source;
}

/// Offsets are known by UTC, so a first guess finds the moment to ask about. It also decides about local times that a
/// change to or from daylight saving skips or repeats.
std::int64_t OffsetOfLocal(std::int64_t localTicks) {
    // Take a zone that goes from one hour ahead to two at 01:00 UTC. For the skipped 02:30 the
    // guess is two hours, the moment asked about is 00:30 UTC, and the answer is one hour.
    const std::int64_t guess = Source().offset(DateTime(localTicks));
    return Source().offset(DateTime(localTicks - guess * DateTime::TicksPerSecond));
}

}  // namespace

DateSource MachineDates() {
    return {[] {
                const auto now = std::chrono::system_clock::now().time_since_epoch();
                return DateTime(
                    DateTime::UnixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100,
                    DateKind::Utc);
            },
            [](DateTime utc) -> std::int64_t {
                const std::time_t seconds = (utc.Ticks() - DateTime::UnixEpoch) / DateTime::TicksPerSecond;
                std::tm local{};
                // The offset is in seconds, positive east of UTC. A time that cannot be converted
                // counts as UTC.
                return localtime_r(&seconds, &local) ? local.tm_gmtoff : 0;
            }};
}

void SetDateSource(DateSource source) {
    Source() = std::move(source);
}

DateTime::DateTime(const Parts& parts, DateKind kind) : mKind(kind) {
    using namespace std::chrono;
    const sys_days days = year(parts.year) / parts.month / parts.day;
    // Time parts are not checked but simply added up, so hour 24 becomes midnight of the next day.
    // The 64-bit 60 keeps the sum from being computed as int.
    mTicks = UnixEpoch + days.time_since_epoch().count() * TicksPerDay +
             ((parts.hour * 60 + parts.minute) * std::int64_t{60} + parts.second) * TicksPerSecond +
             parts.millisecond * 10'000;
}

DateTime DateTime::UtcNow() {
    return Source().utcNow();
}
DateTime DateTime::Now() {
    return UtcNow().ToLocal();
}
DateTime::Parts DateTime::Split() const {
    using namespace std::chrono;
    const std::int64_t day = mTicks / TicksPerDay;
    const std::int64_t rest = mTicks % TicksPerDay;
    // Ticks start long before 1970, where the calendar types of chrono start, so the days between
    // are taken off.
    const year_month_day date{sys_days{days{day - UnixEpoch / TicksPerDay}}};
    const auto seconds = static_cast<int>(rest / TicksPerSecond);
    // A rest of 3723 seconds gives 1:02:03. Ticks below a millisecond are dropped, so building a
    // date from these parts may not give back the same ticks.
    return {static_cast<int>(date.year()),
            static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day())),
            seconds / 3600,
            seconds / 60 % 60,
            seconds % 60,
            static_cast<int>(rest % TicksPerSecond / 10'000)};
}

DateTime DateTime::ToUtc() const {
    // Any kind but Utc counts as local here, while ToLocal takes any kind but Local as UTC.
    return DateTime(mKind == DateKind::Utc ? mTicks : mTicks - OffsetOfLocal(mTicks) * TicksPerSecond, DateKind::Utc);
}

DateTime DateTime::ToLocal() const {
    return DateTime(mKind == DateKind::Local ? mTicks : mTicks + Source().offset(*this) * TicksPerSecond,
                    DateKind::Local);
}

std::int64_t DateTime::ToBinary() const {
    // Local time is packed as UTC, so that it names the same moment when it is read in another
    // zone.
    const std::int64_t ticks = mKind == DateKind::Local ? ToUtc().mTicks : mTicks;
    return static_cast<std::int64_t>(static_cast<std::uint64_t>(ticks & TickMask) | static_cast<std::uint64_t>(mKind)
                                                                                        << KindShift);
}

DateTime DateTime::FromBinary(std::int64_t packed) {
    // The shift is unsigned: a set top bit would otherwise be copied down and spoil the kind.
    const auto kind = static_cast<std::uint64_t>(packed) >> KindShift;
    const std::int64_t ticks = packed & TickMask;
    // Both values with the top bit set mean local time, which is worked out with the offset of the
    // reading machine's source.
    if (kind >= 2) return DateTime(ticks, DateKind::Utc).ToLocal();
    return DateTime(ticks, static_cast<DateKind>(kind));
}

}  // namespace engine
