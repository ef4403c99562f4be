#pragma once
// The requests that a slot machine can send. Sequences and scripts refer to a request by strategy and name.
//
//     if (const NamedRequest* request = FindRequest("SpinNetworkStrategy", "SendSpinRequest"))
//         if (const auto data = request->make(game, words)) …        // empty if words are missing
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

struct SpinResultEventData { // sent with SPIN_RESULT_RECEIVED
    static void Describe(DescriptionOf<SpinResultEventData>& type);
    int64_t WinAmount = 0, BetAmount = 0;
    int32_t WinLevel = 0;
};

struct NamedRequest {
    std::string_view strategy, name;
    std::optional<RequestData> (*make)(SlotGame& game, const Words& words);
    void (*onSuccess)(SlotGame& game) = nullptr; // called after the models have been updated
};

std::span<const NamedRequest> AllRequests();
const NamedRequest* FindRequest(std::string_view strategy, std::string_view name);

} // namespace ZodaDerira2
