#include "features/lobby/SystemDialogs.h"

#include "features/ModelParam.h"
#include "features/account/AccountConflictDataProvider.h"
#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "features/connectivity/ConnectivityPresentationModel.h"
#include "features/mail/MailDataProvider.h"
#include "features/people/ProfileDataProviders.h"
#include "features/settings/SettingsDialog.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "runtime/tasks/Delay.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/IGameRestart.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

SystemDialogs::SystemDialogs(Container& services)
    : _container(RefTo(&services)), _services(services),
      _rounds(services.Resolve<ISimulationProvider<Sim::ZidorSim>>()) {
    using Self = SystemDialogs;
    const Ref<UIActionRegistry>& actions = _services.Actions;
    _actions.On(actions, "show_settings", this, [](Self& self) {
        const bool isInRound = static_cast<bool>(self._rounds->Sim());
        self.Open("SettingsDialog", UILayerId::LocalPopupLayer5, SettingsDialog::Providers(isInRound));
    });
    _actions.On(actions, "show_mailbox", this, [](Self& self) {
        self.Open("MailboxPanel", UILayerId::LocalPopupLayer2, MailDataProvider::WithFriends());
    });
    _actions.On(actions, "request_name", this, [](Self& self) { AskForName(self._services.Panels()); });
    _actions.On(actions, "show_social_profile", this, &Self::ShowProfile);
    _actions.On(actions, "qzauth_profile_conflict", this, [](Self& self, const JsonArray& accounts) {
        const auto conflict = New<AccountConflictIntent>();
        conflict->ConflictData = accounts;
        self.Open("AccountConflictDialog", UILayerId::LocalPopupLayer6,
                  {{&TypeOf<AccountConflictDataProvider>(), conflict}});
    });
    _actions.On(actions, "show_purchase_loading", this, [](Self& self) {
        self.Open("GenericLoadingPanels/PurchaseLoadingPanel", UILayerId::LoadingScreenLayer, {});
    });
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &Self::OnAnswerDelayed});
}

// Does nothing if the dialog is already open.
void SystemDialogs::Open(const char* dialog, UILayerId layer, std::vector<TypeAndIntent> providers) const {
    if (!_services.Panels().IsPanelActive(dialog))
        _services.Panels().ActivatePanel(dialog, layer, std::move(providers));
}

// The notice closes automatically when the connection is restored.
void SystemDialogs::OnAnswerDelayed(const AnswerDelayedEvent& event) {
    if (!event.IsDelayed) {
        _services.Panels().DeactivatePanel(UILayerId::GlobalPopupLayer, _delayNotice);
        return;
    }
    ShowDelayNotice({});
    DeferredClient::ForgetTask(OfferRestart(WeakTo(this), _services.Clock, _delayNotice));
}

void SystemDialogs::ShowDelayNotice(BrackwenStackPanelManager::Options options) {
    const auto text = [this](int32_t id) { return TextOf(_services.Content<InterpolatedLocString>(id)->Evaluate()); };
    _delayNotice = _services.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, text(Strings::AnswerDelayedTitle), text(Strings::AnswerDelayedMessage), false,
        StackInsertPosition::Active, std::move(options));
}

// Offers a restart after a minute of waiting, but only while there is a network connection. Without it, the player
// couldn't sign in again, and commands that the server hasn't received would be lost.
Task<> SystemDialogs::OfferRestart(WeakRef<SystemDialogs> dialogs, Ref<IClock> clock, int32_t notice) {
    co_await Delay(*clock, TimeSpan::FromMinutes(1));
    const Ref<SystemDialogs> self = dialogs.Lock();
    if (!self || !self->_services.Panels().IsPanelActive(notice)) co_return;
    if (!self->_container.Lock()->Resolve<IConnectivityController>()->HasConnection())
        co_return DeferredClient::ForgetTask(OfferRestart(dialogs, clock, notice));
    self->_services.Panels().DeactivatePanel(UILayerId::GlobalPopupLayer, notice);
    self->ShowDelayNotice(
        {{.ButtonText = TextOf(BuiltInLocStrings::RESTART), .ButtonCallback = [container = self->_container] {
              container.Lock()->Resolve<IGameRestart>()->RestartApp();
          }}});
}

void SystemDialogs::ShowProfile(const Value& player) const {
    const auto id = ModelParam<LongModel>(player);
    if (!id) return;
    const auto intent = New<SocialProfileIntent>();
    intent->qzid = id->Value();
    Open("SocialProfileDialog", UILayerId::LocalPopupLayer6, {{&TypeOf<SocialProfileDataProvider>(), intent}});
}

} // namespace Brackwen::Client
