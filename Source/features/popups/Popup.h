#pragma once
// The client's side of a popup that the content opens at certain moments (game/liveevents/Popups.h): whether the popup
// may open now, on which layer, and with which data.
//
//     const auto popup = New<Popup>(lobby, proto, Popup::Owner{.Event = party});
//     if (popup->CheckRequirements()) popup->Show("session_start");
//
// Its panel gets the texts and pictures of the content from a PopupDataProvider, and the data of the popup's owner.
// Panels that need more have a row in Popup.cpp.
#include "features/popups/PopupLobby.h"
#include "game/pass/ProtoZidorPass.h"

namespace Brackwen::Client {

struct TacticalOfferIntent;

class Popup final : public Object {
public:
    struct Owner { // what the popup belongs to; most belong to nothing
        Ref<Sim::Meta::ScheduledEvent> Event;
        Ref<Sim::Meta::TacticalOffer> Offer;
        Ref<Sim::Proto::ProtoZidorPass> Pass;
        Ref<TacticalOfferIntent> Tap; // how the player opened the offer; null if it opens by itself
    };

    Popup(Ref<PopupLobby> lobby, ProtoRef<ProtoPopup> proto, Owner owner = {});

    const ProtoRef<ProtoPopup>& Proto() const noexcept { return _proto; }
    const Ref<Sim::Meta::TacticalOffer>& Offer() const noexcept { return _owner.Offer; }
    // Doesn't compare the passes, because a patch may have replaced the content of a pass.
    bool BelongsTo(const Owner& owner) const { return _owner.Event == owner.Event && _owner.Offer == owner.Offer; }
    const std::string& ActiveEventName() const noexcept { return _activeEventName; } // the one last passed to Show
    UILayerId Layer();                                                               // fixed by the first call

    bool CheckRequirements();                   // may mark news about unlocks as seen (UnlockNews.h)
    int32_t Show(const std::string& eventName); // returns the id of its panel

private:
    bool IsViewable() const;
    void UpdateContext() const;

    const Ref<PopupLobby> _lobby;
    const ProtoRef<ProtoPopup> _proto;
    const Owner _owner;
    const std::string _lookupKey; // the name of its panel, or of the action that it triggers instead
    std::optional<UILayerId> _layer;
    std::string _activeEventName;
};

} // namespace Brackwen::Client
