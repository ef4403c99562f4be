#pragma once
// DCCSyncCmd switches the player's simulation to another content patch, and stores the segments that the player is in.
//
//     auto sync = New<DCCSyncCmd>();
//     sync->VersionHash = patcher->GetPatchedVersion();
//     sync->SegmentedInfo = manifest.GetSegmentInString();
//     co_await dispatcher.CheckAndDispatchAsync(sync);
#include "game/commands/SimCommand.h"
#include "game/downloads/DCCUpdateLocalEvent.h"

namespace DCC::Shared {

class DCCSyncCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DCCSyncCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string VersionHash;
    std::string SegmentedInfo;
    // The maximum length of SegmentedInfo, in bytes. Longer strings are truncated, because the player's state and every
    // telemetry record contain them.
    static constexpr size_t cMaxSegmentedInfoSize = 2'000;
};

} // namespace DCC::Shared
