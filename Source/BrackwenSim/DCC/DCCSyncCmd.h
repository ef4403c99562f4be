#pragma once
// Tells the player's simulation which content patch it uses from now on, and which segments the player is in.
//
//     auto sync = New<DCCSyncCmd>();
//     sync->VersionHash = patcher->GetPatchedVersion();
//     sync->SegmentedInfo = manifest.GetSegmentInString();
//     co_await dispatcher.CheckAndDispatchAsync(sync);
#include "BrackwenSim/DCC/Names.h"
#include "QzDeferredSim/commands/ISimCommand.h"
#include "runtime/Exception.h"

namespace DCC::Shared {

class DCCSyncCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<DCCSyncCmd>& type);

    std::string VersionHash;
    std::string SegmentedInfo;
};

// The simulation uses another patch now.
struct DCCUpdateLocalEvent {
    std::string VersionHash;

    static void Describe(DescriptionOf<DCCUpdateLocalEvent>& type);
};

// A player's version of the content isn't loaded.
QZ_EXCEPTION(InvalidDCCVersionException, Exception, "InvalidDCCVersionException");

} // namespace DCC::Shared
