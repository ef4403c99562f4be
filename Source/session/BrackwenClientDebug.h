#pragma once
// For tools that compare the client's states with the server's, command by command. Nobody listens in a normal run.
//
//     debug->LocalSimStateRecordGenerated = [&](bool, SimTime, const Ref<ISimCommand>&) { states.push_back(Save()); };
//
// The server records states if its configuration asks for it ("collect_state", game/EnvConfig.h).
#include "content/Names.h"
#include "simulation/commands/TimeStampedSimCommand.h"

#include <optional>

namespace Brackwen::Client {

struct SimStateRecord { // at most one of them is set
    std::optional<int32_t> Hash;
    std::optional<std::string> State;
};

class BrackwenClientDebug : public Object {
public:
    // After each command that the client has applied.
    std::function<void(bool isServerFirst, SimTime time, const Ref<ISimCommand>& command)> LocalSimStateRecordGenerated;
    // After each batch that the server has applied: a record for each command, if it keeps any.
    std::function<void(bool isServerFirst, const Array<Ref<TimeStampedSimCommand>>& commands,
                       const std::vector<SimStateRecord>& records)>
        RemoteSimStateRecordsGenerated;
};

} // namespace Brackwen::Client
