#pragma once
// A dialog that content opens by itself (game/liveevents/Popups.h), as the client has it: whether it may come now,
// where it opens, and with which data.
//
//     const auto popup = New<Popup>(lobby, proto, Popup::Owner{.Event = party});
//     if (popup->CheckRequirements()) popup->Show("session_start");
//
// Its panel finds the texts and pictures of the content with a PopupDataProvider, and what its owner shows of itself.
// For panels that need more there is a row in Popup.cpp.
#include "features/popups/PopupLobby.h"
#include "game/pass/ProtoZidorPass.h"

namespace Brackwen::Client {

struct TacticalOfferIntent;

class Popup final : public Object {
public:
    struct Owner { // whose popup it is; most have none
        Ref<Sim::Meta::ScheduledEvent> Event;
        Ref<Sim::Meta::TacticalOffer> Offer;
        Ref<Sim::Proto::ProtoZidorPass> Pass;
        Ref<TacticalOfferIntent> Tap; // how the player has asked for the offer; it comes by itself without
    };

    Popup(Ref<PopupLobby> lobby, ProtoRef<ProtoPopup> proto, Owner owner = {});

    const ProtoRef<ProtoPopup>& Proto() const noexcept { return _proto; }
    const Ref<Sim::Meta::TacticalOffer>& Offer() const noexcept { return _owner.Offer; }
    // A patch may have changed the content of a pass meanwhile.
    bool BelongsTo(const Owner& owner) const { return _owner.Event == owner.Event && _owner.Offer == owner.Offer; }
    const std::string& ActiveEventName() const noexcept { return _activeEventName; } // of the latest show
    UILayerId Layer();                                                               // the same from the first time on

    bool CheckRequirements();                   // asks the lobby, which marks as seen what it finds
    int32_t Show(const std::string& eventName); // gives the id of its panel

private:
    bool IsViewable() const;
    void UpdateContext() const;

    const Ref<PopupLobby> _lobby;
    const ProtoRef<ProtoPopup> _proto;
    const Owner _owner;
    const std::string _lookupKey; // its panel, or what it triggers in place of that
    std::optional<UILayerId> _layer;
    std::string _activeEventName;
};

} // namespace Brackwen::Client
