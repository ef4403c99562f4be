#pragma once
// The requests for stickers in the player's club. It exists as long as the player is in the lobby, keeps itself up to
// date, and collects what others have given to the player.
//
//     const auto requests = dataProviders->GetDataProvider<GuildCollectableRequestsDataProvider>()->GuildCollectableRequests;
//     co_await requests->UpdateCollectableRequestData(false);            // asks the server at most once a minute
//     if (requests->MyRequest) …                                         // the player is waiting for a sticker
//
// "sticker_request_donate" with a row gives the sticker. "sticker_request_added" is triggered with each new row, and
// "sticker_request_removed" with the id of each request that was removed.
#include "features/MetaDataProvider.h"
#include "features/clubs/stickers/GuildCollectableRequestModel.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/SharedValueFetcher.h"

namespace Brackwen::Client {

class GuildCollectableRequestsModel final : public NamedModelCollection {
public:
    using View = Ref<GuildCollectableRequestsSharedView>;
    using Row = Ref<GuildCollectableRequestModel>;

    explicit GuildCollectableRequestsModel(Container& services);
    static void Describe(DescriptionOf<GuildCollectableRequestsModel>& type);
    void OnAdd() override;
    void OnRemove() override;

    Task<> UpdateCollectableRequestData(bool forceUpdate);
    // Whether the data is old enough for an automatic update.
    bool IsOutdated() const;
    void FollowClub(); // drops the requests of another club

    Own<ArrayModel> Requests; // the oldest first
    Own<BoolModel> RequestOnCooldown;
    Ref<TimerModel> RequestCooldownTimer; // until the player may ask for another one
    Own<BoolModel> RequestOrDonateStickersFeatureEnabled;

    std::optional<GuildCollectableRequest> MyRequest;
    bool IsUpdatePending = false; // the player is giving a sticker

private:
    Task<View> FetchGuildCollectableRequests(Task<View> former, bool force);
    Task<View> ReadView(bool force);
    Task<bool> TakeOwn(View view); // collects gifts for the player; false if there was nothing to collect
    void ShowRequests(const GuildCollectableRequestsSharedView& view);
    void ShowCooldown();
    void Clear();
    const Row* FindRow(const std::string& request) const;

    void AskBeforeDonating(const Row& row); // if the player would lose a reward
    Task<> DonateCollectable(Row row);
    void UpdatePending(bool isPending);
    Task<> ThankFor(Row row, ContributedGuildCollectableRequestEvent given);

    const MetaServices _services;
    const Ref<SharedValueFetcher> _fetcher;
    const WeakRef<Container> _container;
    std::string _club; // the club with these requests
    View _cachedView;
    DateTime _lastRequestsUpdate; // when the server was last asked
    Task<View> _lastFetch;        // null at first
    std::vector<Row> _rows;       // those in `Requests`
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

class GuildCollectableRequestsDataProvider final : public MetaDataProvider, public IPerFrameDataModelUpdate {
public:
    static void Describe(DescriptionOf<GuildCollectableRequestsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void Update() override;

    Ref<GuildCollectableRequestsModel> GuildCollectableRequests;

private:
    Task<> AutoUpdateCollectableRequests();

    bool _isUpdating = false;
};

} // namespace Brackwen::Client
