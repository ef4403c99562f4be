#pragma once
// The box in which the server keeps what the player won in rounds, until the meta game has paid it (AwardLoot.h).
//
//     if (co_await RoundResults::WaitFor(clock, sharedValues, qzID, sessionID, TimeSpan::FromSeconds(15))) …
//
// The results come from the round's host, or from the phone of an offline player. If the host or the phone breaks down
// during the round, nobody knows what the players would have won, and they get their bets back:
//
//     RoundResults::RefundLost(messages);                      // at the start, before there are new rounds
//     RoundResults::Insure(messages, *sim, builder);           // the round begins
//     RoundResults::Save(messages, *sim, builder);             // the round is over
#include "game/zidor/round/ZidorSimBuilder.h"
#include "session/SharedValueFetcher.h"
#include "session/offline/OfflineMessages.h"

namespace Brackwen::Client::RoundResults {

// Waits until the box has the results of the session, for about `retryDuration`. Returns whether it has them.
Task<bool> WaitFor(IClock& clock, Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID,
                   TimeSpan retryDuration);

// Whether the box has the results of the session now.
Task<bool> AreThere(Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID);

// Whether the box has results of any round.
Task<bool> AreAnyThere(Ref<SharedValueFetcher> sharedValues, int64_t qzID);

void Insure(const OfflineMessages& messages, const Vintrel::Sim::ZidorSim::ZidorSim& round,
            const Vintrel::Sim::ZidorSim::ZidorSimBuilder& builder);
void Save(const OfflineMessages& messages, Vintrel::Sim::ZidorSim::ZidorSim& round,
          const Vintrel::Sim::ZidorSim::ZidorSimBuilder& builder);
void RefundLost(const OfflineMessages& messages);

} // namespace Brackwen::Client::RoundResults
