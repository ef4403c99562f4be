#pragma once
// Takes the game's records (BrackwenTelemetry.h) to the backends. The publisher gets a copy of each record, and the
// game's own statistics get the record itself, both in a form of their own (RecordRows.h). Content drops some records,
// and adds details to others (ProtoTelemetry.h).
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
    std::function<Ref<IPersistencyStore>()> Store; // has the player, once loaded
    Ref<IProtoResolver> Content;
    bool IsServer = false;
    Ref<TelemetryReceiver> Publisher, Stats; // get the records as they are stored
    // Returns the segment of players for which some content was made, by the content's id.
    std::function<std::string(int32_t protoID)> SegmentOf = {};
};
Ref<TelemetryReceiver> MakeTelemetryChain(TelemetryChainParts parts);

} // namespace Brackwen::Sim
