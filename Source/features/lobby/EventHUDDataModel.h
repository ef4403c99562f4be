#pragma once
// Everything that runs for the player for a limited time: live events, offers, and league events. It is shown as
// roundels (circular badges), as pages of the lobby's carousel and as a banner over the rooms.
//
//     {"type": "ArrayTemplateAssetBinder", "DataKey": "EventHUDData._roundelItems"}      // each by its own template
//
// It refreshes by itself when something begins or ends, and on "meta_game_force_reload_hud_events".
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

    // Roundels in the lobby, before a round, and over the rooms.
    Own<ArrayModel> _roundelItems, _prebingoRoundelItems, _roomSelectRoundelItems;
    Own<ArrayModel> _prebingoCenterRoundelItems; // BonusRoundRoundelItemModels
    Own<ArrayModel> _carouselItems;
    Own<ArrayModel> _zidorPassRoundelItemModel;        // the season pass, if there is one: a ZidorPassRoundelItemModel
    Own<TemplateModel> _roomSelectEventBannerTemplate; // empty: there is no banner
    Ref<EventHUDItemModel> _roomSelectEventBannerTacticalOfferData, _roomSelectEventBannerEventData;

    // The running event.
    Own<BoundedNumberModel> _eventProgress{0, 1, 0}; // progress of its sticker collection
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
