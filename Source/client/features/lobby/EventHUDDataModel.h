#pragma once
// What runs for the player for a limited time, as round badges, pages of the lobby's carousel and a banner over the
// rooms: his offers, those first that matter most.
//
//     {"type": "ArrayTemplateAssetBinder", "DataKey": "EventHUDData._roundelItems"}      // each by its own template
//
// "meta_game_force_reload_hud_events" has it look anew; it does so by itself when an offer begins or ends.
#include "client/binding/Models.h"
#include "client/features/ActionSubscriber.h"
#include "client/features/MetaServices.h"
#include "core/events/Subscriber.h"
#include "game/offers/TacticalOffer.h"

namespace Brackwen::Client {

class OfferHUDItemModel final : public CellViewTemplateNameModel {
public:
    using Offer = Ref<Sim::Meta::TacticalOffer>;

    explicit OfferHUDItemModel(const MetaServices& services) : CellViewTemplateNameModel(""), _services(services) {
        TimeRemaining = New<TimerModel>(_services.Time);
    }
    static void Describe(DescriptionOf<OfferHUDItemModel>& type);

    void SetOffer(const Offer& offer, const std::string& templateName);
    // What its badge is told to do is triggered with the offer's id.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    int32_t OfferPriority = 0;

    Own<StringModel> OfferId;
    Ref<TimerModel> TimeRemaining;
    Own<BoolModel> ShowPip; // there is something new about it
    Own<DictionaryModel<StringModel>> Texts;
    Own<DictionaryModel<SpriteModel>> Images;

private:
    const MetaServices _services;
};

class EventHUDDataModel final : public NamedModelCollection {
public:
    explicit EventHUDDataModel(const MetaServices& services);
    static void Describe(DescriptionOf<EventHUDDataModel>& type);

    void RefreshEventHUDItems();
    void OnAdd() override;
    void OnRemove() override;

    // In the lobby, before a round, and over the rooms.
    Own<ArrayModel> _roundelItems, _prebingoRoundelItems, _roomSelectRoundelItems;
    Own<ArrayModel> _carouselItems;
    Own<TemplateModel> _roomSelectEventBannerTemplate; // empty: there is no banner
    Ref<OfferHUDItemModel> _roomSelectEventBannerTacticalOfferData;

private:
    const MetaServices _services;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
