#pragma once
// Opens the customer support pages, and identifies the player to the support team.
//
//     services->Resolve<QzHelpshiftManager>()->OpenFAQ();
//
// If the container has an ISupportDesk, the device's support service shows the pages. Otherwise, the browser does.
#include "core/config/QzConfig.h"
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "game/MetaSimulation.h"
#include "screens/frame/ClientSystemManager.h"
#include "session/accounts/IAuthService.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class ISupportDesk {
public:
    struct User {
        std::string Id, Name, Email;
    };
    virtual ~ISupportDesk() = default;
    virtual void Login(const User& user) = 0;
    virtual void ShowFAQs(const Dictionary<std::string, std::string>& customMetadata) = 0;
};

class QzHelpshiftManager final : public Object, public DeferredClient::IClientSystem {
public:
    explicit QzHelpshiftManager(Container& services);
    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override { _subscriber.UnsubscribeAll(); }

    bool IsAvailable() const { return _desk || !Page().empty(); }
    void OpenFAQ() const;

private:
    std::string Page() const { return _config->GetValue<std::string>("support_url"); }

    const Ref<Config::QzConfig> _config;
    const Ref<IAuthService> _auth;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<ISupportDesk> _desk; // may be null
    std::string _userName = "AnonymousUser", _userEmail;
    Subscriber _subscriber;
};

// Joins the names with single spaces: "Ann Mary" and "Lee" become "Ann Mary Lee".
std::string FullNameOf(std::string firstName, std::string lastName);

} // namespace Brackwen::Client
