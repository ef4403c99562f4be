#include "features/lobby/OutOfChipsDataProvider.h"

#include "game/zidor/meta/GameChoices.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

void OutOfChipsDataProvider::Describe(DescriptionOf<OutOfChipsDataProvider>& type) {
    using Self = OutOfChipsDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("_amount", &Self::_amount);
    type.Injects(&Self::_container);
}

void OutOfChipsDataProvider::Initialize(const Ref<IIntent>&) {
    _services.emplace(*_container.Lock());
    _amount->Set(_services->Player->EligibleConsolationOfferAmount());
}

void OutOfChipsDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    _actions.On(_services->Actions, "accept_out_of_chips_consolation", this,
                [](OutOfChipsDataProvider& self) { DeferredClient::ForgetTask(self.AcceptOffer()); });
}

void OutOfChipsDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

Task<> OutOfChipsDataProvider::AcceptOffer() {
    const MetaServices services = *_services; // a copy, because the dialog is closed first
    _actions.UnsubscribeAll();
    services.Actions->TriggerAction("Close");
    if (co_await services.Commands->CheckAndDispatchAsync(New<GiveOutOfChipsConsolationCmd>()))
        services.Actions->TryTriggerAction("increment_HUD_chips", IncrementHUDParam{1});
}

} // namespace Brackwen::Client
