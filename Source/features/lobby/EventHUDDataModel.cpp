#include "features/lobby/EventHUDDataModel.h"

#include "core/stats/ClampedValue.h"
#include "features/pass/PassRoundel.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/leagues/LeagueEvent.h"
#include "game/leagues/Leagues.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/PlayerEvents.h"
#include "game/quests/StickerCollections.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/store/IAPCommands.h"
#include "game/store/ShopCommands.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(EventHUDDataModel, NamedModelCollection, _roundelItems, _prebingoRoundelItems, _roomSelectRoundelItems,
               _prebingoCenterRoundelItems, _carouselItems, _zidorPassRoundelItemModel, _roomSelectEventBannerTemplate,
               _roomSelectEventBannerTacticalOfferData, _roomSelectEventBannerEventData, _eventProgress,
               _eventSweepstakesEntries)

EventHUDDataModel::EventHUDDataModel(const MetaServices& services, const Ref<IDeepLinks>& links,
                                     const Ref<ZidorPassManager>& pass, Ref<DynamicAssetDownloadManager> downloads)
    : _services(services), _links(links), _pass(pass), _downloads(std::move(downloads)) {
    _roomSelectEventBannerTacticalOfferData = NewItem();
    _roomSelectEventBannerEventData = NewItem();
    RefreshEventHUDItems();
}

void EventHUDDataModel::OnAdd() {
    NamedModelCollection::OnAdd();
    using Self = EventHUDDataModel;
    for (const char* action : {"leaving_zidor_room", "enter_zidor_room", "event_popup_close", "offer_popup_close",
                               "drevask_strip_camera_zoom_in", "meta_game_force_reload_hud_events"})
        _actions.On(_services.Actions, action, this, &Self::RefreshEventHUDItems);
    const auto refreshOn = [&]<class... TEvents>(std::type_identity<TEvents>...) {
        (_subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                     {this, [](Self& self, const TEvents&) { self.RefreshEventHUDItems(); }}),
         ...);
    };
    refreshOn(std::type_identity<TacticalOfferActivatedEvent>(), std::type_identity<TacticalOfferDeactivatedEvent>(),
              std::type_identity<PlayerLevelUpEvent>(), std::type_identity<ScheduledEventStartedEvent>(),
              std::type_identity<ScheduledEventEndedEvent>(), std::type_identity<ScheduledEventActivatedEvent>(),
              std::type_identity<PurchaseShopItemCompletedEvent>(),
              std::type_identity<IAP::PurchaseFlowFinishSuccessful>(), std::type_identity<ZidorPassEventActivated>(),
              std::type_identity<ZidorPassEventDeactivated>());
}

void EventHUDDataModel::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

static void Sort(ArrayModel& items, bool (*comesBefore)(const Ref<ModelBase>&, const Ref<ModelBase>&)) {
    ArrayModel::Elements sorted(items.begin(), items.end());
    std::ranges::stable_sort(sorted, comesBefore);
    items.ClearWithoutDisposing();
    items.AddRange(sorted);
}

// In the carousel, offers come first, ordered by priority.
void EventHUDDataModel::RefreshEventHUDItems() {
    for (const auto& items :
         {_roundelItems, _prebingoRoundelItems, _roomSelectRoundelItems, _prebingoCenterRoundelItems, _carouselItems})
        items->Clear();
    _roomSelectEventBannerTemplate->Set("");
    AddPass();
    AddOffers();
    Sort(*_carouselItems, [](const Ref<ModelBase>& a, const Ref<ModelBase>& b) {
        return a.Cast<EventHUDItemModel>()->OfferPriority > b.Cast<EventHUDItemModel>()->OfferPriority;
    });
    AddLeagueEvents();
    for (const auto& [id, event] : _services.Player->EventScheduler()->Events())
        if (event->IsActive() && event->Proto()) AddEvent(event);
    for (const auto& items :
         {_roundelItems, _prebingoRoundelItems, _roomSelectRoundelItems, _prebingoCenterRoundelItems})
        Sort(*items, EventHUDItemModel::ComesBefore);
}

void EventHUDDataModel::AddOffers() {
    using Proto = ProtoTacticalOffer;
    struct Place {
        Ref<ArrayModel> items;
        bool (TacticalOffer::*isShown)() const;
        std::string Proto::*viewTemplate;
        const char *type, *screen;
    };
    const Place places[] = {
        {_roundelItems, &TacticalOffer::CheckRoundelRequirement, &Proto::RoundelPrefab, "roundel", "lobby"},
        {_prebingoRoundelItems, &TacticalOffer::CheckPreZidorRoundelRequirement, &Proto::RoundelPrefab, "roundel",
         "card_select"},
        {_roomSelectRoundelItems, &TacticalOffer::CheckRoomSelectRoundelRequirement, &Proto::RoundelPrefab, "roundel",
         "room_select"},
        {_carouselItems, &TacticalOffer::CheckCarouselRequirement, &Proto::CarouselPrefab, "carousel", "unknown"}};
    for (const auto& [id, offer] : _services.Player->TacticalOfferManager()->TrackedOffers()) {
        const auto proto = offer->Proto();
        if (!proto) continue;
        for (const Place& place : places) {
            if (!((*offer).*place.isShown)()) continue;
            const auto item = NewItem();
            item->SetOffer(
                *offer, {.Template = *proto.*place.viewTemplate, .EntryType = place.type, .EntryScreen = place.screen});
            place.items->Add(item);
        }
        if (!offer->CheckRoomSelectBannerRequirement()) continue;
        const std::string& banner = proto->RoomSelectBannerPrefab;
        _roomSelectEventBannerTacticalOfferData->SetOffer(*offer,
                                                          {.Template = banner, .EntryType = "room_select_banner"});
        _roomSelectEventBannerTemplate->Set(banner);
    }
}

void EventHUDDataModel::AddLeagueEvents() {
    const auto misc = _services.Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    if (!misc->IsMet(misc->LeagueEventBannerUnlockedExp, _services.Player)) return;
    for (const auto& [id, event] : _services.Player->Leagues()->Events()) {
        if (!event->Proto()) continue;
        const auto item = NewItem();
        item->SetLeagueEvent(*event);
        _carouselItems->Add(item);
    }
}

void EventHUDDataModel::AddPass() {
    _zidorPassRoundelItemModel->Clear();
    const auto pass = _pass ? _pass->Pass() : nullptr;
    if (!pass) return;
    const auto& requirement = pass->RoundelRequirement;
    if (!requirement || requirement->CheckRequirements(New<MetaSimContext>(_services.Player)))
        _zidorPassRoundelItemModel->Add(New<ZidorPassRoundelItemModel>(_services, _links, _pass, _downloads));
}

void EventHUDDataModel::AddEvent(const Ref<ScheduledEvent>& event) {
    const auto proto = event->Proto();
    if (const auto collection = event->CurrentStickerCollection()) {
        const auto [collected, required] = collection->GetCompletionProgress(_services.Player);
        _eventProgress->SetUntyped(New<IClamped>(0, required, collected));
    }
    if (proto->SweepstakesResource)
        _eventSweepstakesEntries->Set(_services.AmountOf(proto->SweepstakesResource.ProtoID()));
    const auto hud = proto->HUDData.Proto();
    if (!hud) return;

    const auto context = New<ScheduledEventContext>(_services.Player, event);
    const auto isShown = [&](const std::string& viewTemplate, const ProtoEventHUDData::Requirement& requirement) {
        return !viewTemplate.empty() && (!requirement || requirement->CheckRequirements(context));
    };
    if (isShown(hud->RoundelViewTemplate, hud->RoundelRequirement)) {
        Entry badge{.Template = hud->RoundelViewTemplate,
                    .Link = hud->RoundelDeepLinkURI,
                    .EntryType = hud->IsRoundelVisibleAtCardSelect ? "bonus_round" : "roundel",
                    .Priority = hud->RoundelPriority};
        if (hud->IsRoundelVisibleAtCardSelect) {
            const auto item = New<BonusRoundRoundelItemModel>(_services, _links, _downloads);
            item->SetEvent(*event, badge);
            item->SetProgress(*event, _services);
            _prebingoCenterRoundelItems->Add(item);
        } else {
            for (const auto& items : {_roundelItems, _prebingoRoundelItems}) {
                const auto item = NewItem();
                item->SetEvent(*event, badge);
                items->Add(item);
            }
        }
    }
    if (isShown(hud->CarouselViewTemplate, hud->CarouselRequirement)) {
        const auto item = NewItem();
        item->SetEvent(
            *event, {.Template = hud->CarouselViewTemplate, .Link = hud->CarouselDeepLinkURI, .EntryType = "carousel"});
        _carouselItems->Add(item);
    }
    if (isShown(hud->RoomSelectBannerViewTemplate, hud->RoomSelectBannerRequirement)) {
        _roomSelectEventBannerEventData->SetEvent(*event, {.Template = hud->RoomSelectBannerViewTemplate,
                                                           .Link = hud->RoomSelectBannerDeepLinkURI,
                                                           .EntryType = "room_select_banner"});
        _roomSelectEventBannerTemplate->Set(hud->RoomSelectBannerViewTemplate);
    }
}

} // namespace Brackwen::Client
