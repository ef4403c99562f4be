#pragma once
// The dialog with the terms of service. Players must accept the terms before they can continue, and again whenever the
// terms change.
//
//     AskForAgreement(*services, lobby);                         // does nothing if the current terms are accepted
//
// The button triggers "accept_terms_of_service". Links trigger "Goto" with their address. "Close" closes the dialog.
#include "features/MetaDataProvider.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

// Returns whether the player has signed in and accepted the current terms, or plays offline. Until then, the loading
// screen covers the city.
bool MayEnterCity(Container& services);
// Opens the dialog unless the player has already accepted the current terms. `lobby` is the lobby that the player is
// about to enter. It may still be loading.
void AskForAgreement(Container& services, const Ref<ILoadingState>& lobby);

class TermsOfServiceDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"TermsOfServiceDialog", UILayerId::GlobalPopupLayer};
    static void Describe(DescriptionOf<TermsOfServiceDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a TermsOfServiceIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> TitleModel, MessageModel, ButtonTextModel;
    Own<StringModel> TermsOfServiceLinkTextModel, PrivacyPolicyLinkTextModel, TermsOfServiceWeblinkModel,
        PrivacyPolicyWeblinkModel;

private:
    void OnAccept();

    WeakRef<ILoadingState> _loadingState;
    int32_t _currentAgreementsVersion = 0;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
