#pragma once
// Sends a slot machine's requests to the host by name, and fills the models from the replies.
//
//     co_await game.Service<NetworkController>().ProcessRequest("SpinNetworkStrategy", "SendSpinRequest");
//     if (game.HasRequestFailed) …                       // no reply, or an unreadable one: sequences are aborted
//     ProcessRequest("GenericNetworkStrategy", "SendRequest", {"pick", R"({"Choice": 2})"})
//
// Requests.cpp defines all requests. If a request fails, NETWORK_REQUEST_FAILED is sent. If a failure must not affect
// sequences and spins, pass `hasFailed`. It is then set instead of HasRequestFailed, and no event is sent.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

struct NamedRequest;

class NetworkController : public Object {
public:
    explicit NetworkController(SlotGame& game) : _game(game) {}

    void AddNetworkStrategy(const std::string& name); // enables a group of requests that not every machine uses
    Routine ProcessRequest(std::string strategy, std::string request, Words words = {}, bool* hasFailed = nullptr);

private:
    Routine Send(const NamedRequest& named, RequestData data, std::shared_ptr<bool> hasSucceeded) const;
    bool ProcessReply(const std::string& text, const std::string& path, DateTime requestTime) const;

    SlotGame& _game;
    std::vector<std::string> _strategies{"MetaDataNetworkStrategy", "SpinNetworkStrategy", "CheatNetworkStrategy",
                                         "GenericNetworkStrategy"};
};

} // namespace ZodaDerira2
