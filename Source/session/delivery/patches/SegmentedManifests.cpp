#include "session/delivery/patches/SegmentedManifests.h"

#include "core/hashing/FNVHasher.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/text/Format.h"
#include "session/delivery/patches/Manifests.h"

namespace Brackwen::Client {

static std::string HashOf(const std::string& file) {
    return Format("ba5496b6/0/{0:x8}/0/", static_cast<uint32_t>(Core::Hashing::HashingExt::FNVHash(file)));
}

Task<Manifest> OfflineManifestDownloader_FakeSegment::operator()(bool) {
    JsonObject files;
    for (const char* casino : {"london", "paris", "rome", "cairo", "sydney", "tokyo", "rio", "vegas", "oslo", "kyiv"})
        for (const char* quests : {"daily", "weekly"}) {
            const std::string name = Format("quests_{0}_{1}", quests, casino);
            files.Set(name, HashOf(name));
        }
    for (const char* name :
         {"quest_progress_rewards", "quest_list_daily", "quest_list_weekly", "quest_manager_weekly", "asset_import"})
        files.Set(name, HashOf(name));

    const bool isFirst = _countRequest++ == 0;
    const char* segment = isFirst ? "A" : "B";
    const std::string segmentFile = std::string("quest_manager_daily_segment_") + segment;
    files.Set(segmentFile, isFirst ? "ba5496b6/0/9e247364/0/" : "ba5496b6/0/240712f4/0/");
    return CompletedTask(ReadManifest({{"manifest", JsonObject{{"hash", "1ab36e5485f1a81a"}, {"configHashes", files}}},
                                       {"segments", JsonObject{{segmentFile, JsonArray{segment}}}}},
                                      true));
}

} // namespace Brackwen::Client
