#include "session/offline/OfflineTime.h"

#include "core/config/Json.h"
#include "runtime/time/SystemClock.h"

#include <algorithm>
#include <fstream>

namespace Brackwen::Client {

static constexpr const char *cDocument = "own_time", *cBootId = "epoch", *cTimeAtBoot = "at_epoch", *cAhead = "ahead";

std::string GetBootId(const IClock& device) {
    std::string id;
    if (dynamic_cast<const SystemClock*>(&device)) std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
    return id;
}

void ContinueTime(MonotonicUtcClock& clock, const std::string& bootId, DateTime end,
                  OfflineSharedDataProvider& documents) {
    const JsonValue last = documents.FetchSharedValue(cDocument);
    const DateTime calendar = clock.Device.UtcNow();
    DateTime now = calendar;
    if (!bootId.empty() && last[cBootId] == bootId)
        now = DateTime(Json::GetValue<int64_t>(last, cTimeAtBoot, 0), DateTimeKind::Utc) + clock.Elapsed();
    else if (calendar < end) // the device's date was set back, possibly long ago
        now = calendar + TimeSpan{Json::GetValue<int64_t>(last, cAhead, 0)};
    now = std::max(now, end);
    clock.ResumeFrom(now);
    documents.CommitSharedValue(cDocument, JsonObject{{cBootId, bootId},
                                                      {cTimeAtBoot, (now - clock.Elapsed()).Ticks()},
                                                      {cAhead, (now - calendar).ticks}});
}

} // namespace Brackwen::Client
