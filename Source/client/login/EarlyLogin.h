#pragma once
// The dialog in which a new player signs in or chooses to play as a guest. It appears at each login until the player
// has made a choice.
//
//     if (const auto player = co_await New<EarlyLogin>(services)->AskForAccount()) … // empty if no account was chosen
#include "core/injection/Container.h"
#include "screens/binding/Models.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

class EarlyLogin final : public Object {
public:
    explicit EarlyLogin(const Ref<Container>& services);

    Task<std::optional<AuthenticationData>> AskForAccount();

private:
    Task<> SignIn();

    const WeakRef<Container> _services;
    ActionSubscriber _actions;
    std::optional<AuthenticationData> _player;
};

// Provides the dialog's data. Also records that the player has accepted the terms, and closes the dialog.
class EarlyLoginDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<EarlyLoginDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> TermsOfServiceWeblink, PrivacyWebLink; // from ProtoData/terms_of_service.json
    Own<BoolModel> _showFacebookLogin;                      // whether this device can sign in with Facebook

private:
    void AcceptAndClose();

    WeakRef<Container> _container;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
