#pragma once
// The way of the game's records (BrackwenTelemetry.h) to the backends. The publisher gets a copy, the game's own
// statistics the record itself, and each has it in its own form (RecordRows.h). Content drops some, and adds to others
// (ProtoTelemetry.h).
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
    std::function<Ref<IPersistencyStore>()> Store; // which has the player, once he is there
    Ref<IProtoResolver> Content;
    bool IsServer = false;
    Ref<TelemetryReceiver> Publisher, Stats; // get the records as they are stored
    // For which segment of players content was made, by its id.
    std::function<std::string(int32_t protoID)> SegmentOf = {};
};
Ref<TelemetryReceiver> MakeTelemetryChain(TelemetryChainParts parts);

} // namespace Brackwen::Sim
