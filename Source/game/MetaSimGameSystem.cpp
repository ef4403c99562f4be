#include "game/MetaSimGameSystem.h"

#include "core/config/Json.h"
#include "game/player/Player.h"

namespace Brackwen::Sim::Meta {

void MetaSimGameSystem::OnNewGameState(const NewGameOptions& options) {
    _sim->Save(_builder->CreateNew(options), PersistenceFlags::None);
}

VersioningResult MetaSimGameSystem::Version() {
    const Ref<MetaSimulation> sim = Sim();
    if (sim->Version() == 1) return VersioningResult::RequestCompleteReset;
    sim->Player()->UpdatePlayerLevel(true);
    sim->SetVersion(MetaSimulation::CurrentVersion);
    return VersioningResult::Completed;
}

void MetaSimGameSystem::OnPreStartSessionTimeUpdate(DateTime soonToBeNow, const StartSessionOptions& options) {
    const Ref<MetaSimulation> sim = Sim();
    if (sim->Player()->QzID() < 0) sim->Player()->SetQzID(options.QzID);
    sim->PreStartSession(soonToBeNow);
}

// The picture that he has there, unless it is a mere outline.
static std::string FacebookPicture(const JsonValue& data) {
    const JsonValue& picture = data["auth_details"]["facebook"]["picture"]["data"];
    if (Json::GetValue<bool>(picture, "is_silhouette", true)) return {};
    return Json::GetValue<std::string>(picture, "url");
}

void MetaSimGameSystem::OnSessionStarted(DateTime, const StartSessionOptions& options) {
    const Ref<MetaSimulation> sim = Sim();
    const Ref<Player> player = sim->Player();
    const JsonValue data = options.Data;
    const std::string server = Json::GetValue<std::string>(data, "server");
    sim->ClientVersion = Json::GetValue<std::string>(data, {"client_params", "version"});
    sim->ServerVersion = server.empty() ? "Custom server" : server;
    if (data["name"].IsNull() && player->IsNameSet()) player->NameReservationExpired = true;
    player->Language = Json::GetValue<std::string>(data, {"client_params", "language"});
    sim->CorvathSupportCode = Json::GetValue<std::string>(data, "corvath_support_code");

    if (sim->FirstSessionTime == DateTime()) sim->FirstSessionTime = _clock.UtcNow();
    if (sim->FirstInstallTime == DateTime()) {
        const auto installed = Json::GetValue<int64_t>(data, {"client_params", "install_ts"});
        sim->FirstInstallTime = DateTime::UnixEpoch + TimeSpan::FromMilliseconds(installed);
    }
    const JsonObject* identities = data["auth_identities"].TryAs<JsonObject>();
    if (sim->FirstFBConnectTime == DateTime() && identities && identities->Contains("facebook"))
        sim->FirstFBConnectTime = _clock.UtcNow();
    player->SetFacebookProfileImg(FacebookPicture(data));

    sim->StartSession(options);
}

} // namespace Brackwen::Sim::Meta
