#pragma once
// A gift for players who can't afford the smallest bet: the chips that they are missing.
//
//     panels->Open<OutOfChipsDataProvider>();
//
// The action "accept_out_of_chips_consolation" accepts the gift and closes the dialog.
#include "features/MetaServices.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class OutOfChipsDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"OutOfChipsDialog", UILayerId::LocalPopupLayer5};
    static void Describe(DescriptionOf<OutOfChipsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // ignores the intent
    void OnAdd() override;
    void OnRemove() override;

    Own<IntModel> _amount;

private:
    Task<> AcceptOffer();

    WeakRef<Container> _container;
    std::optional<MetaServices> _services;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
