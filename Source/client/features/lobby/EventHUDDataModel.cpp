#include "client/features/lobby/EventHUDDataModel.h"

#include "client/ui/actions/ActionParams.h"
#include "game/EventDomains.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/PlayerEvents.h"

namespace Brackwen::Client {

using Sim::Meta::TacticalOffer;

MODELS(OfferHUDItemModel, CellViewTemplateNameModel, OfferId, TimeRemaining, ShowPip, Texts, Images)
MODELS(EventHUDDataModel, NamedModelCollection, _roundelItems, _prebingoRoundelItems, _roomSelectRoundelItems,
       _carouselItems, _roomSelectEventBannerTemplate, _roomSelectEventBannerTacticalOfferData)

void OfferHUDItemModel::SetOffer(const Offer& offer, const std::string& templateName) {
    const auto proto = offer->Proto();
    TemplateName->Set(templateName);
    OfferPriority = proto->PopupPriority;
    OfferId->Set(offer->OfferId);
    TimeRemaining->UpdateEndTime(offer->EndTime);
    ShowPip->Set(offer->EnablePip());
    Texts->Clear();
    Images->Clear();
    for (const auto& [name, text] : proto->StringFields) Texts->Add(name, New<StringModel>(TextOf(text)));
    for (const auto& [name, image] : proto->ImageFields) Images->Add(name, New<SpriteModel>(image));
}

bool OfferHUDItemModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return CellViewTemplateNameModel::TryDefaultActionHandling(actionName, params) ||
           _services.Actions->TryTriggerAction(actionName, StringParam{OfferId->Value()});
}

EventHUDDataModel::EventHUDDataModel(const MetaServices& services) : _services(services) {
    _roomSelectEventBannerTacticalOfferData = New<OfferHUDItemModel>(_services);
    RefreshEventHUDItems();
}

void EventHUDDataModel::OnAdd() {
    NamedModelCollection::OnAdd();
    using Self = EventHUDDataModel;
    for (const char* action : {"leaving_zidor_room", "enter_zidor_room", "event_popup_close", "offer_popup_close",
                               "drevask_strip_camera_zoom_in", "meta_game_force_reload_hud_events"})
        _actions.On(_services.Actions, action, this, &Self::RefreshEventHUDItems);
    const auto refreshOn = [&]<class TEvent>(const TEvent*) {
        _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                    {this, [](Self& self, const TEvent&) { self.RefreshEventHUDItems(); }});
    };
    refreshOn(static_cast<Sim::Meta::TacticalOfferActivatedEvent*>(nullptr));
    refreshOn(static_cast<Sim::Meta::TacticalOfferDeactivatedEvent*>(nullptr));
    refreshOn(static_cast<Sim::Meta::PlayerLevelUpEvent*>(nullptr));
}

void EventHUDDataModel::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

// Of those that matter as much the one that ends first.
static bool ComesBefore(const Ref<ModelBase>& a, const Ref<ModelBase>& b) {
    const auto left = a.Cast<OfferHUDItemModel>(), right = b.Cast<OfferHUDItemModel>();
    if (left->OfferPriority != right->OfferPriority) return left->OfferPriority > right->OfferPriority;
    return left->TimeRemaining->CompareTo(*right->TimeRemaining) < 0;
}

void EventHUDDataModel::RefreshEventHUDItems() {
    struct Place {
        Ref<ArrayModel> items;
        bool (TacticalOffer::*isShown)() const;
        std::string Sim::Proto::ProtoTacticalOffer::*prefab;
    };
    using Proto = Sim::Proto::ProtoTacticalOffer;
    const Place places[] = {
        {_roundelItems, &TacticalOffer::CheckRoundelRequirement, &Proto::RoundelPrefab},
        {_prebingoRoundelItems, &TacticalOffer::CheckPreZidorRoundelRequirement, &Proto::RoundelPrefab},
        {_roomSelectRoundelItems, &TacticalOffer::CheckRoomSelectRoundelRequirement, &Proto::RoundelPrefab},
        {_carouselItems, &TacticalOffer::CheckCarouselRequirement, &Proto::CarouselPrefab}};
    const auto& offers = _services.Player->TacticalOfferManager()->TrackedOffers();
    for (const Place& place : places) {
        ArrayModel::Elements shown;
        for (const auto& [id, offer] : offers)
            if (offer->Proto() && ((*offer).*place.isShown)()) {
                const auto item = New<OfferHUDItemModel>(_services);
                item->SetOffer(offer, *offer->Proto().*place.prefab);
                shown.push_back(item);
            }
        std::ranges::stable_sort(shown, ComesBefore);
        place.items->Clear();
        place.items->AddRange(shown);
    }

    std::string banner;
    for (const auto& [id, offer] : offers)
        if (offer->Proto() && offer->CheckRoomSelectBannerRequirement()) {
            banner = offer->Proto()->RoomSelectBannerPrefab;
            _roomSelectEventBannerTacticalOfferData->SetOffer(offer, banner);
        }
    _roomSelectEventBannerTemplate->Set(banner);
}

} // namespace Brackwen::Client
