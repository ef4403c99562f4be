#pragma once
// The message box in which the server stores the results of rounds until the meta game has paid the winnings
// (AwardLoot.h).
//
//     if (co_await RoundResults::WaitFor(clock, sharedValues, qzID, sessionID, TimeSpan::FromSeconds(15))) …
//
// The results are saved by the round's host, or by the phone of an offline player. If the host or the phone fails
// during a round, the results are lost, and the players get their bets back:
//
//     RoundResults::RefundLostRounds(messages);                // during startup, before any new round
//     RoundResults::SaveRefund(messages, *sim, builder);       // when the round starts
//     RoundResults::Save(messages, *sim, builder);             // when the round ends
#include "game/zidor/round/ZidorSimBuilder.h"
#include "session/SharedValueFetcher.h"
#include "session/offline/OfflineMessages.h"

namespace Brackwen::Client::RoundResults {

// Waits until the results of the session have arrived, but no longer than about `retryDuration`. Returns whether they
// have arrived.
Task<bool> WaitFor(IClock& clock, Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID,
                   TimeSpan retryDuration);

// Returns whether the results of the session have arrived.
Task<bool> HaveArrived(Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID);

// Returns whether the results of any round have arrived.
Task<bool> HaveAnyArrived(Ref<SharedValueFetcher> sharedValues, int64_t qzID);

void SaveRefund(const OfflineMessages& messages, const Vintrel::Sim::ZidorSim::ZidorSim& round,
                const Vintrel::Sim::ZidorSim::ZidorSimBuilder& builder);
void Save(const OfflineMessages& messages, Vintrel::Sim::ZidorSim::ZidorSim& round,
          const Vintrel::Sim::ZidorSim::ZidorSimBuilder& builder);
void RefundLostRounds(const OfflineMessages& messages);

} // namespace Brackwen::Client::RoundResults
