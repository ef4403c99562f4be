#pragma once
// This command tells the player's simulation which content patch it uses from now on, and which segments the player is
// in.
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
    // The maximum length of SegmentedInfo, in bytes. The rest is cut off, because the player's state and all telemetry
    // records contain it.
    static constexpr size_t cMostKept = 2'000;
};

} // namespace DCC::Shared
