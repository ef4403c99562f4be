#pragma once
// Helps players who can't afford a round or powerups. They get an offer if the content has one for this situation, or a
// gift if they can't even afford the smallest bet. Otherwise, a message explains what they can do.
//
//     const auto shortages = New<Shortages>(container, popups);
//     actions->TriggerAction("pre_zidor_not_enough_chips", StartZidorGameParam{…});
//
// Closing such an offer triggers "jit_offer_popup_close". Players who still can't afford the smallest bet are then
// directed to the time bonus if it is ready, and to the store otherwise. Messages only have a store button if there is
// a store.
#include "features/popups/PopupManagerDataProvider.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class Shortages final : public Object {
public:
    Shortages(const Ref<Container>& container, Ref<PopupManagerDataProvider> popups);

    void StartListening();
    void StopListening() { _actions.UnsubscribeAll(); }

private:
    Task<> OnNotEnoughChips(StartZidorGameParam game);
    Task<> OnNotEnoughDiamonds(int32_t amount);
    Task<> ReportShortage(int32_t resource, int32_t amount);
    void OnChipsOfferClosed() const;
    void OfferGiftOrStore();
    void ShowMessage(const std::string& title, const std::string& message, const std::string& toStore,
                     const char* storeAction);

    const MetaServices _services;
    const WeakRef<Container> _container;
    const Ref<PopupManagerDataProvider> _popups;
    const bool _hasStore;
    bool _isGiftDue = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
