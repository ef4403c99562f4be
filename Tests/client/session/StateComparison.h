#pragma once
// The client's state after each command, beside the server's. Either may be the first to have it.
//
//     StateComparison states(client);                              // the server has to have "collect_state": "data"
//     client.Do(command);
//     client.Await(client.game.FinishAsync());
//     EXPECT_EQ(states.compared, 1);
#include "client/session/HeadlessClient.h"
#include "simulation/persistency/StateDifference.h"

#include <gtest/gtest.h>

namespace Brackwen::Client::Testing {

class StateComparison {
public:
    explicit StateComparison(HeadlessClient& client) {
        client.game.Debug->LocalSimStateRecordGenerated = [&, this](bool, SimTime, const Ref<ISimCommand>& command) {
            Compare(command,
                    client.game.Shared.Store->RetrievePersistencyData(
                        PersistenceFlags::None, PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized));
        };
        client.game.Debug->RemoteSimStateRecordsGenerated =
            [this](bool, const Array<Ref<TimeStampedSimCommand>>& commands, const std::vector<SimStateRecord>& states) {
                ASSERT_EQ(commands.size(), states.size());
                for (size_t i = 0; i < states.size(); ++i) Compare(commands[i]->Command(), *states[i].State);
            };
    }
    int32_t compared = 0;

private:
    void Compare(const Ref<ISimCommand>& command, const std::string& state) {
        if (_states.TryAdd(command, state)) return;
        EXPECT_EQ(FindDifference(_states.At(command), state), "") << command.AsObject()->ToString();
        ++compared;
    }

    Dictionary<Ref<ISimCommand>, std::string> _states;
};

} // namespace Brackwen::Client::Testing
