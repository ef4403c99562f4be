#include "game/zidor/room/MatchmakingStatus.h"

#include "game/shared/MetaSharedKeys.h"

namespace Vintrel::Sim::ZidorSim {

using namespace Qz;

template<class T> static T ValueOr(const JsonValue& json, T missing) { return json.IsNull() ? missing : json.As<T>(); }

MatchmakingStatusExternalView::MatchmakingStatusExternalView(const JsonValue& json)
    : Status(json["status"].As<std::string>()) {
    const JsonValue& connection = json["connection"];
    PlayerSessionID = ValueOr(connection["credentials"], PlayerSessionID);
    IPAddress = ValueOr(connection["ip"], IPAddress);
    Port = static_cast<int32_t>(ValueOr<int64_t>(connection["port"], 0));
    Session = ValueOr(connection["session"], Session);
}

const Brackwen::Sim::ISharedKey& MatchmakingStatusFetchRequest::SharedKey() const {
    return Brackwen::Sim::MetaSharedKeys::MatchmakingStatus;
}

} // namespace Vintrel::Sim::ZidorSim
