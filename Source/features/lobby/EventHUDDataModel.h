#pragma once
// The lobby's data about limited-time content: live events, offers and league events. They appear as roundels (circular
// badges), as carousel pages, and as a banner above the rooms.
//
//     {"type": "ArrayTemplateAssetBinder", "DataKey": "EventHUDData._roundelItems"}      // each has its own template
//
// The data refreshes automatically when an event or offer starts or ends, and on "meta_game_force_reload_hud_events".
#include "core/events/Subscriber.h"
#include "features/lobby/EventHUDItemModel.h"
#include "features/pass/ZidorPassManager.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class EventHUDDataModel final : public NamedModelCollection {
public:
    // `links`, `pass` and `downloads` may be null.
    EventHUDDataModel(const MetaServices& services, const Ref<IDeepLinks>& links, const Ref<ZidorPassManager>& pass,
                      Ref<DynamicAssetDownloadManager> downloads);
    static void Describe(DescriptionOf<EventHUDDataModel>& type);

    void RefreshEventHUDItems();
    void OnAdd() override;
    void OnRemove() override;

    // Roundels in the lobby, during card selection, and during room selection.
    Own<ArrayModel> _roundelItems, _prebingoRoundelItems, _roomSelectRoundelItems;
    Own<ArrayModel> _prebingoCenterRoundelItems; // BonusRoundRoundelItemModels
    Own<ArrayModel> _carouselItems;
    Own<ArrayModel> _zidorPassRoundelItemModel;        // ZidorPassRoundelItemModel of the season pass, if there is one
    Own<TemplateModel> _roomSelectEventBannerTemplate; // empty if there is no banner
    Ref<EventHUDItemModel> _roomSelectEventBannerTacticalOfferData, _roomSelectEventBannerEventData;

    // The active live event.
    Own<BoundedNumberModel> _eventProgress{0, 1, 0}; // progress of the event's sticker collection
    Own<IntModel> _eventSweepstakesEntries;

private:
    using Entry = EventHUDItemModel::Entry;

    Ref<EventHUDItemModel> NewItem() const { return New<EventHUDItemModel>(_services, _links, _downloads); }
    void AddOffers();
    void AddLeagueEvents();
    void AddPass();
    void AddEvent(const Ref<Sim::Meta::ScheduledEvent>& event);

    const MetaServices _services;
    const Ref<IDeepLinks> _links;
    const Ref<ZidorPassManager> _pass;
    const Ref<DynamicAssetDownloadManager> _downloads;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
