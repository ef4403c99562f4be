#pragma once
// Sends the game's records (BrackwenTelemetry.h) to the backends. The publisher receives a copy of each record, and the
// game's own statistics receive the original. Each backend has its own format (RecordRows.h). The content can drop
// records, or add details to them (ProtoTelemetry.h).
//
//     telemetry = MakeTelemetryChain({.Store = [this] { return Shared.Store; }, .Content = content, .IsServer = true,
//                                     .Publisher = …, .Stats = …});
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "simulation/persistency/IPersistencyStore.h"
#include "simulation/telemetry/TelemetryReceiver.h"

#include <functional>

namespace Brackwen::Sim {

struct TelemetryChainParts {
    std::function<Ref<IPersistencyStore>()> Store; // contains the player's state once it is loaded
    Ref<IProtoResolver> Content;
    bool IsServer = false;
    Ref<TelemetryReceiver> Publisher, Stats; // receive the records in their stored format
    // Returns the player segment for which the content with this id was made.
    std::function<std::string(int32_t protoID)> SegmentOf = {};
};
Ref<TelemetryReceiver> MakeTelemetryChain(TelemetryChainParts parts);

} // namespace Brackwen::Sim
