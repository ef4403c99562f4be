#include "features/services/sdk/QzHelpshiftManager.h"

#include "engine/device/Device.h"
#include "game/EventDomains.h"
#include "game/player/Player.h"
#include "game/player/SocialMediaData.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Client {

QzHelpshiftManager::QzHelpshiftManager(Container& services)
    : _config(services.Resolve<Config::QzConfig>()), _auth(services.Resolve<IAuthService>()),
      _player(services.Resolve<ISimulationProvider<MetaSimulation>>()), _desk(services.TryResolve<ISupportDesk>()) {}

std::string FullNameOf(std::string firstName, std::string lastName) {
    const std::string names = firstName + " " + lastName;
    std::string full;
    for (const std::string_view part : Split(names, ' ')) {
        if (part.empty()) continue;
        if (!full.empty()) full += ' ';
        full += part;
    }
    return full;
}

void QzHelpshiftManager::Initialize() {
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                [this](const Sim::Meta::CapturePlayerSocialMediaDataEvent& event) {
                                    _userName = FullNameOf(event.FirstName, event.LastName);
                                    _userEmail = event.EMail;
                                });
}

void QzHelpshiftManager::OpenFAQ() const {
    if (!_desk) return Page().empty() ? void() : Engine::OpenInBrowser(Page());
    const Ref<MetaSimulation> player = _player->Sim();
    if (player)
        _desk->Login({_auth->IsGuest() ? std::to_string(player->Player()->QzID()) : player->CorvathSupportCode,
                      _userName, _userEmail});
    _desk->ShowFAQs(player ? player->GetHelpshiftMetaData() : Dictionary<std::string, std::string>());
}

} // namespace Brackwen::Client
