#pragma once
// The client side of a popup that the content opens at certain moments (game/liveevents/Popups.h). Decides whether the
// popup can open now, on which layer, and with which data.
//
//     const auto popup = New<Popup>(lobby, proto, Popup::Owner{.Event = party});
//     if (popup->CheckRequirements()) popup->Show("session_start");
//
// The popup's panel gets its texts and images from a PopupDataProvider, together with data about the popup's owner.
// Panels that need other data have an entry in Popup.cpp.
#include "features/popups/PopupLobby.h"
#include "game/pass/ProtoZidorPass.h"

namespace Brackwen::Client {

struct TacticalOfferIntent;

class Popup final : public Object {
public:
    struct Owner { // the event, offer or pass that the popup belongs to; empty for most popups
        Ref<Sim::Meta::ScheduledEvent> Event;
        Ref<Sim::Meta::TacticalOffer> Offer;
        Ref<Sim::Proto::ProtoZidorPass> Pass;
        Ref<TacticalOfferIntent> Tap; // set if the player opened the offer; null if it opens automatically
    };

    Popup(Ref<PopupLobby> lobby, ProtoRef<ProtoPopup> proto, Owner owner = {});

    const ProtoRef<ProtoPopup>& Proto() const noexcept { return _proto; }
    const Ref<Sim::Meta::TacticalOffer>& Offer() const noexcept { return _owner.Offer; }
    // Ignores the pass, because a patch may have replaced its content.
    bool BelongsTo(const Owner& owner) const { return _owner.Event == owner.Event && _owner.Offer == owner.Offer; }
    const std::string& ActiveEventName() const noexcept { return _activeEventName; } // last passed to Show()
    UILayerId Layer(); // doesn't change after the first call

    bool CheckRequirements();                   // may mark news about unlocks as seen (UnlockNews.h)
    int32_t Show(const std::string& eventName); // returns the panel's id

private:
    bool IsViewable() const;
    void UpdateContext() const;

    const Ref<PopupLobby> _lobby;
    const ProtoRef<ProtoPopup> _proto;
    const Owner _owner;
    const std::string _lookupKey; // name of the panel, or of the action that is triggered instead
    std::optional<UILayerId> _layer;
    std::string _activeEventName;
};

} // namespace Brackwen::Client
