#pragma once
// The terms of service, which the player accepts before he goes on, and again whenever there are new ones.
//
//     AskForAgreement(*services, lobby);                         // nothing if he has accepted those of today
//
// The button triggers "accept_terms_of_service", links send "Goto" with their address; "Close" ends it.
#include "features/MetaDataProvider.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

// Whether the player has signed in, and accepted the terms of today. Until then nothing begins in the city. Offline
// nobody asks him.
bool MayEnterCity(Container& services);
// The lobby that he is about to enter may still load then.
void AskForAgreement(Container& services, const Ref<ILoadingState>& lobby);

class TermsOfServiceDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"TermsOfServiceDialog", UILayerId::GlobalPopupLayer};
    static void Describe(DescriptionOf<TermsOfServiceDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a TermsOfServiceIntent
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
