#include "features/popups/Popup.h"

#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "features/events/popup/EventPopupDataProvider.h"
#include "features/feedback/FeedbackDataProvider.h"
#include "features/lobby/LobbyServices.h"
#include "features/news/MOTDDataProvider.h"
#include "features/offers/EconEQInforPopup.h"
#include "features/offers/RollingOfferDataProvider.h"
#include "features/pass/ZidorPassMainScreenProvider.h"
#include "features/popups/PopupDataProvider.h"
#include "features/prebingo/RoomUnlockDataProvider.h"
#include "features/rewards/DailyRewardDataProvider.h"
#include "features/rewards/UnlockDataProviders.h"
#include "features/store/StoreDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/offers/TacticalOffer.h"
#include "game/player/Player.h"

namespace Brackwen::Client {

PopupLobby::PopupLobby(const Ref<Container>& container)
    : Services(*container), Rewards(New<HeldRewards>(Services, container->Resolve<SharedValueFetcher>())),
      LastSeason(New<LastSeasonRewards>(Services, container->TryResolve<ZidorPassManager>())),
      Notifications(container->TryResolve<INotificationPrompts>()), ChipLinks(container->TryResolve<IChipLinks>()),
      Purchases(container->TryResolve<IInAppPurchases>()), IsOffline(Client::IsOffline(*container)) {}

namespace {

// A flag that is checked by the requirement of the popup with this `lookupKey`. Only this popup updates the flag,
// because `getValue` may mark something as seen.
struct ContextFlag {
    std::string_view lookupKey;
    bool PopupContext::*flag;
    bool (*getValue)(const PopupLobby&);
};
constexpr ContextFlag cContextFlags[] = {
    {"RoomUnlockDialog", &PopupContext::HasRoomUnlockAvailable,
     [](const PopupLobby& lobby) { return lobby.Unlocks->IsRoomUnlockDialogAvailable(); }},
    {"CasinoUnlockDialog", &PopupContext::HasCasinoUnlockAvailable,
     [](const PopupLobby& lobby) { return lobby.Unlocks->IsCasinoUnlockDialogAvailable(); }},
    {"SlotUnlockDialog", &PopupContext::HasSlotUnlockAvailable,
     [](const PopupLobby& lobby) { return lobby.Unlocks->IsSlotsUnlockDialogAvailable(); }},
    {"ClubsUnlockDialog", &PopupContext::HasClubUnlockAvailable,
     [](const PopupLobby& lobby) { return !lobby.IsOffline && lobby.Unlocks->ShouldShowClubUnlock(); }},
    {"show_pending_loot_containers", &PopupContext::HasPendingLootContainers,
     [](const PopupLobby& lobby) { return !lobby.Services.Player->PendingLootContainers.empty(); }},
    {"show_prior_game_rewards", &PopupContext::HasPriorGameRewards,
     [](const PopupLobby& lobby) { return lobby.Rewards->HasRewards(); }},
    {"show_last_season_rewards", &PopupContext::HasLastSeasonRewards,
     [](const PopupLobby& lobby) { return lobby.LastSeason->HasRewards(); }},
    {"show_notification_prompt", &PopupContext::HasPendingPrompt,
     [](const PopupLobby& lobby) { return lobby.Notifications && lobby.Notifications->HasPendingPermissionPrompt(); }},
    {"StoreDialog", &PopupContext::HasOutstandingPurchase,
     [](const PopupLobby& lobby) { return lobby.Purchases && lobby.Purchases->HasFoundOutstandingPurchase(); }},
    {"show_chip_link", &PopupContext::ShouldShowChipLink,
     [](const PopupLobby& lobby) { return lobby.ChipLinks && lobby.ChipLinks->IsWaiting(); }},
};

template<class Provider, class Intent> TypeAndIntent ProviderData(const Ref<Intent>& intent) {
    return {&TypeOf<Provider>(), intent};
}

template<class Intent> Ref<Intent> LevelIntent(const PopupLobby& lobby) {
    const auto intent = New<Intent>();
    intent->PrevLevel = lobby.Services.Player->Player()->LastSeenLevelUpEvent;
    intent->NewLevel = lobby.Services.Player->Player()->Level();
    return intent;
}

// Data that a panel needs in addition to its PopupDataProvider.
struct PanelData {
    std::string_view lookupKey;
    TypeAndIntent (*make)(const PopupLobby&);
};
constexpr PanelData cPanelData[] = {
    {"RoomUnlockDialog",
     [](const PopupLobby& lobby) {
         const auto intent = New<RoomUnlockIntent>();
         intent->UnlockedZidorRoom = lobby.Unlocks->LatestRoomUnlock;
         intent->AdventurePoint = lobby.Unlocks->LatestRoomUnlockCasino;
         return ProviderData<RoomUnlockDataProvider>(intent);
     }},
    {"CasinoUnlockDialog",
     [](const PopupLobby& lobby) {
         const auto intent = LevelIntent<CasinoUnlockIntent>(lobby);
         intent->UnlockedAdventurePoints = lobby.Unlocks->QueuedCasinoUnlocks;
         return ProviderData<CasinoUnlockDataProvider>(intent);
     }},
    {"SlotUnlockDialog",
     [](const PopupLobby& lobby) {
         const auto intent = LevelIntent<SlotUnlockIntent>(lobby);
         intent->UnlockedSlots = lobby.Unlocks->QueuedSlotUnlocks;
         return ProviderData<SlotUnlockDataProvider>(intent);
     }},
    {"ClubsUnlockDialog",
     [](const PopupLobby&) { return ProviderData<ClubsUnlockDataProvider>(New<ClubsUnlockIntent>()); }},
    {"StoreDialog",
     [](const PopupLobby& lobby) {
         const auto chips = lobby.Services.Content<ProtoResource>(HardCodedProtoIDs::Resources::Chips);
         const auto intent = New<StoreIntent>();
         intent->StoreFrontRef = chips->StoreFront;
         intent->StoreFrontTab = chips->StoreFrontTab;
         return ProviderData<StoreDataProvider>(intent);
     }},
    {"MOTDDialog", [](const PopupLobby&) { return ProviderData<MOTDDataProvider>(New<MOTDIntent>()); }},
    {"DailyRewardDialog",
     [](const PopupLobby&) { return ProviderData<DailyRewardDataProvider>(New<DailyRewardIntent>()); }},
    {"FeedbackDialog", [](const PopupLobby&) { return ProviderData<FeedbackDataProvider>(New<FeedbackIntent>()); }},
    {"InitSocialMessageBox",
     [](const PopupLobby&) {
         const auto intent = New<InitSocialIntent>();
         intent->NameExpired = true;
         return ProviderData<InitSocialMessageBoxDataProvider>(intent);
     }},
};

// Returns the data for popups of the category EconEQ, regardless of their panel.
TypeAndIntent EconEQData(const ProtoPopup& popup, const std::string& eventName) {
    const auto intent = New<EconEQInforPopupIntent>();
    intent->EventName = eventName;
    intent->PopupId = popup.ProtoName();
    return ProviderData<EconEQInforPopupProvider>(intent);
}

// Data for popups that belong to an event, an offer or the season pass. Only used if cPanelData has no entry for the
// panel.
struct OwnerData {
    bool (*isOwner)(const Popup::Owner& owner);
    TypeAndIntent (*make)(const Popup::Owner& owner, const std::string& eventName);
};
constexpr OwnerData cOwnerData[] = {
    {[](const Popup::Owner& owner) { return static_cast<bool>(owner.Pass); },
     [](const Popup::Owner&, const std::string&) { return TypeAndIntent{&TypeOf<ZidorPassMainScreenProvider>()}; }},
    {[](const Popup::Owner& owner) { return owner.Event && owner.Event->Proto()->HUDData; },
     [](const Popup::Owner& owner, const std::string&) {
         return ProviderData<EventPopupDataProvider>(New<EventPopupIntent>(owner.Event));
     }},
    {[](const Popup::Owner& owner) { return owner.Offer && owner.Offer->Proto(); },
     [](const Popup::Owner& owner, const std::string& eventName) {
         Ref<TacticalOfferIntent> intent = owner.Tap;
         if (!intent) {
             intent = New<TacticalOfferIntent>();
             intent->TacticalOffer = owner.Offer;
             intent->OfferType = StoreTelemetry::PopupEntryType::AutoPopup;
             intent->SetTrigger(eventName);
         }
         return owner.Offer->Proto()->IsRollingOffer ? ProviderData<RollingOfferDataProvider>(intent)
                                                     : ProviderData<TacticalOfferDataProvider>(intent);
     }},
};

} // namespace

Popup::Popup(Ref<PopupLobby> lobby, ProtoRef<ProtoPopup> proto, Owner owner)
    : _lobby(std::move(lobby)), _proto(std::move(proto)), _owner(std::move(owner)),
      _lookupKey(_proto->OnShowEvent.empty() ? _proto->Panel : _proto->OnShowEvent) {}

UILayerId Popup::Layer() {
    // An offer that the player opened with a button is shown above the dialog that contains the button.
    if (!_layer && _owner.Tap && _proto->UILayerID.empty()) _layer = UILayerId::LocalPopupLayer5;
    if (!_layer)
        _layer = _proto->UILayerID.empty() && _proto->Panel == "StoreDialog" ? StoreLayer(_lobby->Services.Panels())
                                                                             : LayerIdOf(_proto->UILayerID);
    return *_layer;
}

// A popup with a cooldown opens up to `CooldownThreshold` times, then stays closed until the cooldown has expired.
bool Popup::IsViewable() const {
    if (!_proto->HasCooldown()) return true;
    const auto& seen = _lobby->Services.Player->PopupManager();
    return seen->GetPopupViewedCount(_proto) < _proto->CooldownThreshold &&
           seen->GetPopupAvailableTime(_proto) <= _lobby->Services.Player->Now().ToDateTime();
}

void Popup::UpdateContext() const {
    PopupContext& context = *_lobby->Context;
    if (_owner.Offer) {
        context.TacticalOffer = _owner.Offer;
        context.HasShopStockRemaining = _owner.Offer->HasShopStockRemaining();
    }
    if (_owner.Event) context.ScheduledEvent = _owner.Event;
    for (const ContextFlag& each : cContextFlags)
        if (each.lookupKey == _lookupKey) context.*each.flag = each.getValue(*_lobby);
}

bool Popup::CheckRequirements() {
    // A content patch may have removed the popup, or the event or offer that it belongs to.
    if (!_proto || (_owner.Event && !_owner.Event->Proto()) || (_owner.Offer && !_owner.Offer->Proto())) return false;
    if (!IsViewable()) return false;
    UpdateContext();
    return !_proto->Requirement || _proto->Requirement->CheckRequirements(_lobby->Context);
}

// Adds the PopupDataProvider last, so that it is removed last and reports that the popup is done. A popup that the
// player opened with a button loads immediately, so that a second tap finds it open.
int32_t Popup::Show(const std::string& eventName) {
    _activeEventName = eventName;
    std::vector<TypeAndIntent> data;
    if (_proto->PopupCategory == PopupCategory::EconEQ) data.push_back(EconEQData(*_proto.Proto(), eventName));
    for (const PanelData& panel : cPanelData)
        if (data.empty() && panel.lookupKey == _lookupKey) data.push_back(panel.make(*_lobby));
    const auto owner = std::ranges::find_if(cOwnerData, [&](const OwnerData& each) { return each.isOwner(_owner); });
    if (data.empty() && owner != std::end(cOwnerData)) data.push_back(owner->make(_owner, eventName));
    data.push_back(ProviderData<PopupDataProvider>(New<PopupIntent>(RefTo(this))));
    return _lobby->Services.Panels().ActivatePanel(_proto->Panel, Layer(), std::move(data), StackInsertPosition::Active,
                                                   nullptr, static_cast<bool>(_owner.Tap));
}

} // namespace Brackwen::Client
