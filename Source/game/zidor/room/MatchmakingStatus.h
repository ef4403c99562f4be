#pragma once
// The matchmaking status, with the address of the room. The client polls the server until the status is "COMPLETED".
//
//     views->RegisterView<MatchmakingStatusExternalView>(MetaSharedKeys::MatchmakingStatus);
//     {"status": "COMPLETED", "connection": {"credentials": "…", "ip": "203.0.113.7", "port": 7777, "session": "…"}}
#include "game/shared/FetchRequest.h"

namespace Vintrel::Sim::ZidorSim {

class MatchmakingStatusExternalView final : public Qz::Object {
public:
    MatchmakingStatusExternalView() = default;
    explicit MatchmakingStatusExternalView(const Qz::JsonValue& json); // throws if a value has the wrong type

    std::string Status = "NONE";
    std::string PlayerSessionID; // identifies the player to the room's host
    std::string IPAddress;
    int32_t Port = 0;
    std::string Session;
};

class MatchmakingStatusFetchRequest final : public Brackwen::Sim::FetchRequest {
public:
    const Brackwen::Sim::ISharedKey& SharedKey() const override;
    std::optional<Qz::JsonValue> ToJson() const override { return Qz::JsonValue(); } // the request has no parameters
};

} // namespace Vintrel::Sim::ZidorSim
