#pragma once
// The box in which the server keeps what the player won in his rounds, until the meta game has paid it (AwardLoot.h).
//
//     if (co_await RoundResults::WaitFor(clock, sharedValues, qzID, sessionID, TimeSpan::FromSeconds(15))) …
//     RoundResults::Save(OfflineMessages(folder), *sim, builder);          // where there is no room's host to do it
#include "game/zidor/round/ZidorSimBuilder.h"
#include "session/SharedValueFetcher.h"
#include "session/offline/OfflineMessages.h"

namespace Brackwen::Client::RoundResults {

// Whether they have come; after that long he asks once more.
Task<bool> WaitFor(IClock& clock, Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID,
                   TimeSpan retryDuration);

// Whether there are any at all.
Task<bool> AreWaiting(Ref<SharedValueFetcher> sharedValues, int64_t qzID);

void Save(const OfflineMessages& messages, Vintrel::Sim::ZidorSim::ZidorSim& round,
          const Vintrel::Sim::ZidorSim::ZidorSimBuilder& builder);

} // namespace Brackwen::Client::RoundResults
