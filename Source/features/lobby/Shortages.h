#pragma once
// Helps players who can't pay for a round or for powerups. They get an offer, if the content has one for that moment,
// or a gift, if they can't even pay the smallest bet. Otherwise they are told what they can do.
//
//     const auto shortages = New<Shortages>(container, popups);
//     actions->TriggerAction("pre_zidor_not_enough_chips", StartZidorGameParam{…});
//
// When such an offer is closed, it triggers "jit_offer_popup_close". Players who still can't pay the smallest bet are
// then shown the time bonus if it is ready, and otherwise the store. Messages only have a button to the store if there
// is one.
#include "features/popups/PopupManagerDataProvider.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class Shortages final : public Object {
public:
    Shortages(const Ref<Container>& container, Ref<PopupManagerDataProvider> popups);

    void Begin();
    void End() { _actions.UnsubscribeAll(); }

private:
    Task<> OnNotEnoughChips(StartZidorGameParam game);
    Task<> OnNotEnoughDiamonds(int32_t amount);
    Task<> Report(int32_t resource, int32_t amount);
    void OnChipsOfferClosed() const;
    void TellOfChips();
    void Tell(const std::string& title, const std::string& message, const std::string& toStore,
              const char* storeAction);

    const MetaServices _services;
    const WeakRef<Container> _container;
    const Ref<PopupManagerDataProvider> _popups;
    const bool _hasStore;
    bool _isGiftDue = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
