#pragma once
// Where the player's room is. The client asks the server for it again and again, until the status is "COMPLETED".
//
//     views->RegisterView<MatchmakingStatusExternalView>(MetaSharedKeys::MatchmakingStatus);
//     {"status": "COMPLETED", "connection": {"credentials": "…", "ip": "203.0.113.7", "port": 7777, "session": "…"}}
#include "game/shared/FetchRequest.h"

namespace Vintrel::Sim::ZidorSim {

class MatchmakingStatusExternalView final : public Qz::Object {
public:
    MatchmakingStatusExternalView() = default;
    explicit MatchmakingStatusExternalView(const Qz::JsonValue& json); // throws for values of other types

    std::string Status = "NONE";
    std::string PlayerSessionID; // the room's host knows the player by it
    std::string IPAddress;
    int32_t Port = 0;
    std::string Session;
};

class MatchmakingStatusFetchRequest final : public Brackwen::Sim::FetchRequest {
public:
    const Brackwen::Sim::ISharedKey& SharedKey() const override;
    std::optional<Qz::JsonValue> ToJson() const override { return Qz::JsonValue(); } // without parameters
};

} // namespace Vintrel::Sim::ZidorSim
