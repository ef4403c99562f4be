#pragma once
// Callbacks for tools that compare the client's states with the server's, command by command. Normally, both are empty.
//
//     debug->LocalSimStateRecordGenerated = [&](bool, SimTime, const Ref<ISimCommand>&) { states.push_back(Save()); };
//
// The server records states if its configuration asks for it ("collect_state", game/EnvConfig.h).
#include "content/Names.h"
#include "simulation/commands/TimeStampedSimCommand.h"

#include <optional>

namespace Brackwen::Client {

// State is only set if the server keeps whole states ("collect_state": "data").
struct SimStateRecord {
    std::optional<int32_t> Hash;
    std::optional<std::string> State;
};

class BrackwenClientDebug : public Object {
public:
    // Called after the client has executed a command.
    std::function<void(bool isServerFirst, SimTime time, const Ref<ISimCommand>& command)> LocalSimStateRecordGenerated;
    // Called after the offline server has applied a batch. `records` has one record for each command, or is empty if
    // the server doesn't record states.
    std::function<void(bool isServerFirst, const Array<Ref<TimeStampedSimCommand>>& commands,
                       const std::vector<SimStateRecord>& records)>
        RemoteSimStateRecordsGenerated;
};

} // namespace Brackwen::Client
