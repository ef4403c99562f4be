#include "session/offline/OfflineTime.h"

#include "core/config/Json.h"
#include "runtime/time/SystemClock.h"

#include <algorithm>
#include <fstream>

namespace Brackwen::Client {

static constexpr const char *cDocument = "own_time", *cEpoch = "epoch", *cAtEpoch = "at_epoch", *cAhead = "ahead";

std::string EpochOf(const IClock& device) {
    std::string lastStart;
    if (dynamic_cast<const SystemClock*>(&device)) std::ifstream("/proc/sys/kernel/random/boot_id") >> lastStart;
    return lastStart;
}

void ContinueTime(MonotonicUtcClock& clock, const std::string& epoch, DateTime end,
                  OfflineSharedDataProvider& documents) {
    const JsonValue last = documents.FetchSharedValue(cDocument);
    const DateTime calendar = clock.Device.UtcNow();
    DateTime now = calendar;
    if (!epoch.empty() && last[cEpoch] == epoch)
        now = DateTime(Json::GetValue<int64_t>(last, cAtEpoch, 0), DateTimeKind::Utc) + clock.Elapsed();
    else if (calendar < end) // the calendar was set back, maybe long ago
        now = calendar + TimeSpan{Json::GetValue<int64_t>(last, cAhead, 0)};
    now = std::max(now, end);
    clock.GoOnFrom(now);
    documents.CommitSharedValue(
        cDocument,
        JsonObject{{cEpoch, epoch}, {cAtEpoch, (now - clock.Elapsed()).Ticks()}, {cAhead, (now - calendar).ticks}});
}

} // namespace Brackwen::Client
