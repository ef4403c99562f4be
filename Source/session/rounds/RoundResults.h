#pragma once
// The box in which the server keeps what the player won in rounds, until the meta game has paid it (AwardLoot.h).
//
//     if (co_await RoundResults::WaitFor(clock, sharedValues, qzID, sessionID, TimeSpan::FromSeconds(15))) …
//
// The results come from the round's host, or from the phone of an offline player. If that breaks down during the round,
// nobody knows what the players would have won, and they get their bets back:
//
//     RoundResults::RefundLost(messages);                      // at the start, before there are new rounds
//     RoundResults::Insure(messages, *sim, builder);           // the round begins
//     RoundResults::Save(messages, *sim, builder);             // and is over
#include "game/zidor/round/ZidorSimBuilder.h"
#include "session/SharedValueFetcher.h"
#include "session/offline/OfflineMessages.h"

namespace Brackwen::Client::RoundResults {

// Whether the results have come. After `retryDuration`, asks once more.
Task<bool> WaitFor(IClock& clock, Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID,
                   TimeSpan retryDuration);

// Whether they are there now.
Task<bool> AreThere(Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID);

// Whether there are any at all, of whatever round.
Task<bool> AreWaiting(Ref<SharedValueFetcher> sharedValues, int64_t qzID);

void Insure(const OfflineMessages& messages, const Vintrel::Sim::ZidorSim::ZidorSim& round,
            const Vintrel::Sim::ZidorSim::ZidorSimBuilder& builder);
void Save(const OfflineMessages& messages, Vintrel::Sim::ZidorSim::ZidorSim& round,
          const Vintrel::Sim::ZidorSim::ZidorSimBuilder& builder);
void RefundLost(const OfflineMessages& messages);

} // namespace Brackwen::Client::RoundResults
