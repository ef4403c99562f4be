#pragma once
// The stickers for which the members of the player's club ask. It is there as long as he is in the lobby, keeps itself
// current, and takes in what others have given him.
//
//     const auto requests = dataProviders->GetDataProvider<GuildCollectableRequestsDataProvider>()->GuildCollectableRequests;
//     co_await requests->UpdateCollectableRequestData(false);            // asks the server at most once a minute
//     if (requests->MyRequest) …                                         // he waits for a sticker
//
// "sticker_request_donate" with a row gives the sticker. "sticker_request_added" tells of a new row,
// "sticker_request_removed" of one that has gone, by its request's id.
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
    // Old enough to ask again by itself.
    bool IsOutdated() const;
    void FollowClub(); // what another club has asked for is forgotten

    Own<ArrayModel> Requests; // the oldest first
    Own<BoolModel> RequestOnCooldown;
    Ref<TimerModel> RequestCooldownTimer; // until he may ask for another one
    Own<BoolModel> RequestOrDonateStickersFeatureEnabled;

    std::optional<GuildCollectableRequest> MyRequest;
    bool IsUpdatePending = false; // the player is giving one

private:
    Task<View> FetchGuildCollectableRequests(Task<View> former, bool force);
    Task<View> ReadView(bool force);
    Task<bool> TakeOwn(View view); // whether there was something to take
    void ShowRequests(const GuildCollectableRequestsSharedView& view);
    void ShowCooldown();
    void Clear();
    const Row* FindRow(const std::string& request) const;

    void AskBeforeDonating(const Row& row); // he would lose a reward
    Task<> DonateCollectable(Row row);
    void UpdatePending(bool isPending);
    Task<> ThankFor(Row row, ContributedGuildCollectableRequestEvent given);

    const MetaServices _services;
    const Ref<SharedValueFetcher> _fetcher;
    const WeakRef<Container> _container;
    std::string _club; // whose requests these are
    View _cachedView;
    DateTime _lastRequestsUpdate; // when the server was last asked
    Task<View> _lastFetch;        // none at first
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
