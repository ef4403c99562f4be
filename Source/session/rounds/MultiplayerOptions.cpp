#include "session/rounds/MultiplayerOptions.h"

#include "core/config/QzConfig.h"
#include "runtime/text/Format.h"

#include <arpa/inet.h>

namespace Brackwen::Client {

static bool IsAddress(const std::string& text) {
    in6_addr address;
    return ::inet_pton(AF_INET, text.c_str(), &address) == 1 || ::inet_pton(AF_INET6, text.c_str(), &address) == 1;
}

static void Require(bool isValid, std::string_view key) {
    if (!isValid) throw InvalidOperationException(Format("config multiplayer.hardcoded.{0} invalid", key));
}

MultiplayerOptions MultiplayerOptions::FromConfig(const Config::QzConfig& config, bool isPlayingOnline) {
    MultiplayerOptions options{.LocalOnly = !isPlayingOnline, .SaveEndMessage = !isPlayingOnline};
    const auto room = config.GetValue<JsonObject>("multiplayer.hardcoded");
    if (room.IsEmpty() || (!isPlayingOnline && !config.GetValue<bool>("multiplayer.connect_offline"))) return options;
    Require(room["status"].Is<std::string>(), "status");
    options.Hardcoded = New<MatchmakingStatus>(room);
    Require(IsAddress(options.Hardcoded->IPAddress), "connection.ip");
    Require(options.Hardcoded->Port > 0 && options.Hardcoded->Port <= 65535, "connection.port");
    options.LocalOnly = false;
    return options;
}

} // namespace Brackwen::Client
