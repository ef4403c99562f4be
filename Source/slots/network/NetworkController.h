#pragma once
// Sends the requests of a slot machine to the host, by name, and fills the models with the answers.
//
//     co_await game.Service<NetworkController>().ProcessRequest("SpinNetworkStrategy", "SendSpinRequest");
//     if (game.HasRequestFailed) …                       // no answer, or one that can't be read: sequences end
//     ProcessRequest("GenericNetworkStrategy", "SendRequest", {"pick", R"({"Choice": 2})"})
//
// Requests.cpp has all requests. If one fails, NETWORK_REQUEST_FAILED is sent. For a request that mustn't affect
// sequences and spins, pass `hasFailed`: it is set instead, and no event is sent.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

class NetworkController : public Object {
public:
    explicit NetworkController(SlotGame& game) : _game(game) {}

    void AddNetworkStrategy(const std::string& name); // a group of requests that not every machine has
    Routine ProcessRequest(std::string strategy, std::string request, Words words = {}, bool* hasFailed = nullptr);

private:
    bool TakeReply(const std::string& text, const std::string& path, DateTime requestTime) const;

    SlotGame& _game;
    std::vector<std::string> _strategies{"MetaDataNetworkStrategy", "SpinNetworkStrategy", "CheatNetworkStrategy",
                                         "GenericNetworkStrategy"};
};

} // namespace ZodaDerira2
