#pragma once
// The sticker requests of the player's club. The provider exists while the player is in the lobby. It updates the
// requests regularly, and claims the donations that the player has received.
//
//     const auto requests = dataProviders->GetDataProvider<GuildCollectableRequestsDataProvider>()->GuildCollectableRequests;
//     co_await requests->UpdateCollectableRequestData(false);            // queries the server at most once a minute
//     if (requests->MyRequest) …                                         // the player is waiting for a sticker
//
// "sticker_request_donate" with a row donates a copy of the sticker. "sticker_request_added" is triggered with each new
// row, and "sticker_request_removed" with the id of each removed request.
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
    // Returns whether the data is old enough for an automatic update.
    bool IsOutdated() const;
    void ResetIfClubChanged(); // drops the requests of the previous club

    Own<ArrayModel> Requests; // GuildCollectableRequestModels, oldest first
    Own<BoolModel> RequestOnCooldown;
    Ref<TimerModel> RequestCooldownTimer; // time until the player can request another sticker
    Own<BoolModel> RequestOrDonateStickersFeatureEnabled;

    std::optional<GuildCollectableRequest> MyRequest;
    bool IsUpdatePending = false; // true while the player's donation is being processed

private:
    Task<View> FetchGuildCollectableRequests(Task<View> previous, bool force);
    Task<View> ReadView(bool force);
    // Claims the player's request if it has received donations or has expired, and returns whether the claim succeeded.
    // A request that is still waiting for donations is stored in MyRequest.
    Task<bool> ClaimOwnRequest(View view);
    void ShowRequests(const GuildCollectableRequestsSharedView& view);
    void ShowCooldown();
    void Clear();
    const Row* FindRow(const std::string& request) const;

    void AskBeforeDonating(const Row& row); // asks for confirmation, because the player's own page needs the sticker
    Task<> DonateCollectable(Row row);
    void UpdatePending(bool isPending);
    Task<> ShowDonationReward(Row row, ContributedGuildCollectableRequestEvent given);

    const MetaServices _services;
    const Ref<SharedValueFetcher> _fetcher;
    const WeakRef<Container> _container;
    std::string _club; // id of the club that the requests belong to
    View _cachedView;
    DateTime _lastRequestsUpdate; // time of the last query to the server
    Task<View> _lastFetch;        // null before the first fetch
    std::vector<Row> _rows;       // the rows in `Requests`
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
