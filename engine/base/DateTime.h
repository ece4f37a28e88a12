#pragma once

#include <compare>
#include <cstdint>
#include <functional>

namespace engine {

enum class DateKind { Unspecified = 0, Utc = 1, Local = 2 };

/// A moment, counted in steps of 100 nanoseconds since the start of year 1.
class DateTime {
public:
    static constexpr std::int64_t TicksPerSecond = 10'000'000;
    static constexpr std::int64_t TicksPerDay = 864'000'000'000;
    static constexpr std::int64_t UnixEpoch = 621'355'968'000'000'000;

    struct Parts {
        int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;
        bool operator==(const Parts&) const = default;
    };

    constexpr DateTime() = default;
    constexpr explicit DateTime(std::int64_t ticks, DateKind kind = DateKind::Unspecified)
        : mTicks(ticks), mKind(kind) {}
    explicit DateTime(const Parts& parts, DateKind kind = DateKind::Unspecified);
    static DateTime Now();
    static DateTime UtcNow();

    std::int64_t Ticks() const { return mTicks; }
    DateKind Kind() const { return mKind; }
    Parts Split() const;
    DateTime ToUtc() const;
    DateTime ToLocal() const;
    DateTime operator+(std::int64_t ticks) const { return DateTime(mTicks + ticks, mKind); }
    std::int64_t operator-(DateTime other) const { return mTicks - other.mTicks; }

    /// The packed form: the kind in the two top bits. A local time is packed as its moment in UTC.
    std::int64_t ToBinary() const;
    static DateTime FromBinary(std::int64_t packed);

    auto operator<=>(const DateTime& other) const { return mTicks <=> other.mTicks; }
    bool operator==(const DateTime& other) const { return mTicks == other.mTicks; }

private:
    std::int64_t mTicks = 0;
    DateKind mKind = DateKind::Unspecified;
};

/// The source of the present time and the time zone. Tests put their own clock and zone in place.
struct DateSource {
    std::function<DateTime()> utcNow;
    /// Seconds by which local time is ahead of UTC at that moment.
    std::function<std::int64_t(DateTime utc)> offset;
};
void SetDateSource(DateSource source);
/// The machine's clock and its time zone.
DateSource MachineDates();

}  // namespace engine
