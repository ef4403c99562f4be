#pragma once
// Callbacks for tools that compare the client's state with the server's after each command. Both are empty by default.
//
//     debug->LocalSimStateRecordGenerated = [&](bool, SimTime, const Ref<ISimCommand>&) { states.push_back(Save()); };
//
// The server only records its state if "collect_state" is set in its configuration (game/EnvConfig.h).
#include "content/Names.h"
#include "simulation/commands/TimeStampedSimCommand.h"

#include <optional>

namespace Brackwen::Client {

// State is only set if the server records its full state ("collect_state": "data") instead of a hash.
struct SimStateRecord {
    std::optional<int32_t> Hash;
    std::optional<std::string> State;
};

class BrackwenClientDebug : public Object {
public:
    // Called after the client has executed a command.
    std::function<void(bool isServerFirst, SimTime time, const Ref<ISimCommand>& command)> LocalSimStateRecordGenerated;
    // Called after the offline server has applied a batch. `records` has one entry per command, or is empty if the
    // server doesn't record its state.
    std::function<void(bool isServerFirst, const Array<Ref<TimeStampedSimCommand>>& commands,
                       const std::vector<SimStateRecord>& records)>
        RemoteSimStateRecordsGenerated;
};

} // namespace Brackwen::Client
