#include "game/telemetry/BrackwenTelemetry.h"

#include "core/localization/LocalizedString.h"
#include "runtime/text/TimeText.h"
#include "runtime/time/SystemClock.h"
#include "simulation/telemetry/TelemetryEvent.h"

#include <algorithm>
#include <array>
#include <ctime>
#include <pthread.h>
#include <random>

namespace Brackwen::Sim::BrackwenTelemetry {

static constexpr int64_t cLateByMilliseconds = 10'000;

static std::string LocalTimeZone() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    ::localtime_r(&now, &local);
    ::tzset();
    return Format("{0}_{1}_{2}", local.tm_zone, ::daylight != 0, local.tm_isdst > 0);
}

static void AddClocks(JsonObject& details, std::optional<SimTime> simTime, Clocks clocks) {
    const DateTime now = SystemClock::Now();
    const bool isComparable = simTime && simTime->Kind() == SimTimeKind::WallClock;
    const int64_t wall = now.ToUnixMilliseconds();
    const int64_t sim = isComparable ? simTime->ToDateTime().ToUnixMilliseconds() : wall;
    const bool isLate = sim + cLateByMilliseconds < wall;
    if (!isLate && clocks != Clocks::Always) return;
    details.Set("_dateTimeUtcNow", TextOf(now, "O"));
    details.Set("_dateTimeOffsetUtcNow", TextOf(now, "yyyy-MM-dd'T'HH:mm:ss.fffffff") + "+00:00");
    details.Set("_unixEpoch", TextOf(DateTime::UnixEpoch, "O"));
    details.Set("_utcNowToUnixTimeMilliseconds", wall);
    details.Set("_Culture_Timezone_HasDST_IsDST",
                Format("{0}_{1}", LocalizedString::LocaleCultureInfo().name, LocalTimeZone()));
    details.Set("_simMills_isFuture_diff", Format("{0} - {1} ({2})", sim, isLate, wall - sim));
}

void Emit(const Ref<TelemetryReceiver>& receiver, TelemetryType type, JsonObject fields, std::optional<SimTime> simTime,
          Clocks clocks) {
    if (!receiver) return;
    auto record = New<TelemetryEvent>(type);
    record->InputParams = std::move(fields);
    if (simTime) AddClocks(record->AdditionalDetails, simTime, clocks);
    receiver->HandleEvent(record);
}

static thread_local bool sIsSeeded = false;

// A forked process would otherwise repeat the ids of its parent. It has only the thread that has forked it.
[[gnu::constructor]] static void SeedAgainAfterForks() {
    ::pthread_atfork(nullptr, nullptr, [] { sIsSeeded = false; });
}

// Seeding from std::random_device takes longer than writing the record, so each thread seeds its generator only once.
static std::mt19937 SeededByTheMachine() {
    std::random_device random;
    std::array<uint32_t, 8> words;
    std::ranges::generate(words, std::ref(random));
    std::seed_seq seed(words.begin(), words.end());
    return std::mt19937(seed);
}

std::string NewEventID() {
    thread_local std::mt19937 sRandom;
    if (!std::exchange(sIsSeeded, true)) sRandom = SeededByTheMachine();
    const auto part = [] { return static_cast<uint32_t>(sRandom()); };
    const uint32_t parts[] = {part(), part(), part(), part()};
    return Format("{0:x8}-{1:x4}-4{2:x3}-{3:x4}-{4:x4}{5:x8}", parts[0], parts[1] >> 16, parts[1] & 0xFFF,
                  (parts[2] >> 16 & 0x3FFF) | 0x8000, parts[2] & 0xFFFF, parts[3]);
}

} // namespace Brackwen::Sim::BrackwenTelemetry
