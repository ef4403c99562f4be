#include "features/clubs/stickers/GuildCollectableRequestsDataProvider.h"

#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/clubs/stickers/ReceivedStickers.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/shared/MetaSharedKeys.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using View = GuildCollectableRequestsModel::View;

static constexpr const char* cLogChannel = "GuildCollectableRequestsModel";
static const TimeSpan cMinInterval = TimeSpan::FromMinutes(1), cBackgroundInterval = TimeSpan::FromSeconds(30);
static constexpr int32_t cMaxRepeats = 5; // limits repeated claims, because clubmates may donate again after each one

QZ_SCREEN_DATA(GuildCollectableRequestsModel, NamedModelCollection, Requests, RequestOnCooldown, RequestCooldownTimer,
               RequestOrDonateStickersFeatureEnabled)
QZ_SCREEN_DATA(GuildCollectableRequestsDataProvider, MetaDataProvider, GuildCollectableRequests)

GuildCollectableRequestsModel::GuildCollectableRequestsModel(Container& services)
    : RequestCooldownTimer(New<TimerModel>(services.Resolve<ITimeProvider>())), _services(services),
      _fetcher(services.Resolve<SharedValueFetcher>()), _container(RefTo(&services)) {
    const auto& config = _services.Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->StickersConfig;
    RequestOrDonateStickersFeatureEnabled->Set(config && config->RequestAndDonateEnabled());
}

void GuildCollectableRequestsModel::OnAdd() {
    NamedModelCollection::OnAdd();
    _actions.On(_services.Actions, "sticker_request_donate", this,
                [](GuildCollectableRequestsModel& self, const Value& param) {
                    const auto row = ModelParam<GuildCollectableRequestModel>(param);
                    if (!row || !self.RequestOrDonateStickersFeatureEnabled->Value()) return;
                    if (row->IsNeededForReward())
                        self.AskBeforeDonating(row);
                    else
                        ForgetTask(self.DonateCollectable(row));
                });
    _actions.On(_services.Actions, "update_pips", this, [](GuildCollectableRequestsModel& self) {
        for (const Row& row : self._rows) row->Refresh(row->Request); // the player may have spent stickers
    });
    _subscriber.SubscribeGlobal(
        _services.Player->EventDispatcher(),
        {this, [](GuildCollectableRequestsModel& self, const ClaimedGuildCollectableRequestEvent& received) {
             if (const auto services = self._container.Lock()) ShowReceivedStickers(*services, received);
         }});
}

void GuildCollectableRequestsModel::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

// Requests of the club.

bool GuildCollectableRequestsModel::IsOutdated() const {
    return _services.Player->Now().ToDateTime() >= _lastRequestsUpdate + cBackgroundInterval;
}

void GuildCollectableRequestsModel::ResetIfClubChanged() {
    const std::string& club = _services.Player->Guild()->Descriptor.GroupId;
    if (_club == club) return;
    _club = club;
    Clear();
    _cachedView = nullptr;
    _lastRequestsUpdate = {};
}

Task<> GuildCollectableRequestsModel::UpdateCollectableRequestData(bool forceUpdate) {
    ResetIfClubChanged();
    if (!_services.Player->Guild()->PlayerIsMember() || !RequestOrDonateStickersFeatureEnabled->Value())
        co_return Clear();
    const std::string club = _club;
    const Task<View> fetch = _lastFetch = FetchGuildCollectableRequests(_lastFetch, forceUpdate);
    const View view = co_await fetch;
    if (club != _club) co_return; // the player has left the club
    ShowRequests(*view);
    ShowCooldown();
}

// Fetches run one after another, because concurrent fetches would claim the same donations.
Task<View> GuildCollectableRequestsModel::FetchGuildCollectableRequests(Task<View> previous, bool force) {
    if (previous) co_await previous.End();
    View view = co_await ReadView(force);
    for (int32_t repeats = 0; co_await ClaimOwnRequest(view) && repeats < cMaxRepeats; ++repeats)
        view = co_await ReadView(true);
    co_return view;
}

Task<View> GuildCollectableRequestsModel::ReadView(bool force) {
    const auto request = New<SharedKeyFetchRequest>(MetaSharedKeys::GuildCollectableRequests);
    const DateTime now = _services.Player->Now().ToDateTime();
    if (force || now > _lastRequestsUpdate + cMinInterval) {
        _lastRequestsUpdate = now;
        _cachedView = co_await _fetcher->FetchViewAsync<GuildCollectableRequestsSharedView>(
            request, FetchOption::RetrieveValuesOnly);
    }
    if (_cachedView) co_return _cachedView;
    co_return co_await _fetcher->GetOrFetchViewAsync<GuildCollectableRequestsSharedView>(
        request, FetchOption::RetrieveValuesOnly);
}

Task<bool> GuildCollectableRequestsModel::ClaimOwnRequest(View view) {
    MyRequest.reset();
    const int64_t player = _services.Player->Player()->QzID();
    for (const auto& [id, request] : view->Requests()) {
        if (request.MemberId != player || !request.Collectable) continue; // the content may no longer have the sticker
        if (request.Contributions.empty() && !request.IsExpired(_services.Player->Now().ToDateTime())) {
            MyRequest = request;
            break;
        }
        co_return co_await _services.Commands->CheckAndDispatchAsync(New<ClaimGuildCollectableRequestCmd>(id),
                                                                     _services.Messages());
    }
    co_return false;
}

const GuildCollectableRequestsModel::Row* GuildCollectableRequestsModel::FindRow(const std::string& request) const {
    const auto row = std::ranges::find(_rows, request, [](const Row& each) -> const auto& { return each->Request.Id; });
    return row == _rows.end() ? nullptr : &*row;
}

// Updates the rows without reordering them, and appends new ones. Requests from players who have left the club are
// omitted, because those players can't receive anything.
void GuildCollectableRequestsModel::ShowRequests(const GuildCollectableRequestsSharedView& view) {
    const DateTime now = _services.Player->Now().ToDateTime();
    const auto isOpen = [&](const GuildCollectableRequest* request) {
        return request && request->Collectable && !request->IsExpired(now) &&
               _services.Player->Guild()->HasMember(request->MemberId);
    };
    for (const Row& row : std::vector(_rows)) {
        if (isOpen(view.GetRequest(row->Request.Id))) continue;
        std::erase(_rows, row);
        Requests->Remove(row);
        _services.Actions->TryTriggerAction("sticker_request_removed", row->Request.Id);
    }
    for (const auto& [id, request] : view.Requests()) {
        if (!isOpen(&request)) continue;
        if (const Row* const row = FindRow(id)) {
            (*row)->Refresh(request);
            continue;
        }
        const auto row = New<GuildCollectableRequestModel>(_services.Player, request);
        _rows.push_back(row);
        Requests->Add(row);
        _services.Actions->TryTriggerAction("sticker_request_added", Ref<ModelBase>(row));
    }
}

void GuildCollectableRequestsModel::ShowCooldown() {
    if (!_services.Player->Player()->IsNameSet()) return;
    const DateTime end = _services.Player->StickerRequestCooldownEnd();
    RequestOnCooldown->Set(end > _services.Player->Now().ToDateTime());
    RequestCooldownTimer->UpdateEndTime(end);
}

void GuildCollectableRequestsModel::Clear() {
    _rows.clear();
    Requests->Clear();
    RequestOnCooldown->Set(false);
    RequestCooldownTimer->Clear();
    MyRequest.reset();
}

// Donations to clubmates.

void GuildCollectableRequestsModel::AskBeforeDonating(const Row& row) {
    const auto give = [self = WeakTo(this), row] {
        if (const Ref<GuildCollectableRequestsModel> model = self.Lock()) ForgetTask(model->DonateCollectable(row));
    };
    _services.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, Translated("Are You Sure?"),
        Translated("Without this {0}, you can't collect the reward for its page.", row->Sticker->Name->Value()), false,
        StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::YES), .ButtonCallback = give},
         {.ButtonText = TextOf(BuiltInLocStrings::CANCEL)}});
}

Task<> GuildCollectableRequestsModel::DonateCollectable(Row row) {
    if (IsUpdatePending || row->IsUpdating->Value())
        co_return QzLogger::LogWarning(cLogChannel, "Tried to Donate during pending actions.");
    const struct Pending {
        explicit Pending(GuildCollectableRequestsModel& model) : model(model) { model.UpdatePending(true); }
        ~Pending() { model.UpdatePending(false); }
        GuildCollectableRequestsModel& model;
    } pending(*this);
    co_await UpdateCollectableRequestData(true);
    if (!FindRow(row->Request.Id) || row->Request.RemainingDonations() <= 0)
        co_return QzLogger::LogWarning(
            cLogChannel,
            "Tried donating sticker but request had either expired or been filled since last data refresh");
    const std::string sticker = row->Request.Collectable->ProtoPath();
    if (row->MyCount->Value() <= 0)
        co_return QzLogger::LogWarning(cLogChannel, "Tried to donate {0} but player has none available.", sticker);
    QzLogger::LogDebug(cLogChannel, "Donating {0}, player has {1}.", sticker, row->MyCount->Value());

    Subscriber subscriber;
    subscriber.SubscribeGlobal(
        _services.Player->EventDispatcher(),
        {this, [row](GuildCollectableRequestsModel& self, const ContributedGuildCollectableRequestEvent& given) {
             ForgetTask(self.ShowDonationReward(row, given));
         }});
    if (!co_await _services.Commands->CheckAndDispatchAsync(New<FillGuildCollectableRequestCmd>(row->Request.Id, 1),
                                                            _services.Messages()))
        co_await UpdateCollectableRequestData(true); // others may have filled the request in the meantime
}

void GuildCollectableRequestsModel::UpdatePending(bool isPending) {
    IsUpdatePending = isPending;
    for (const Row& row : _rows) row->UpdatePending(isPending);
}

Task<> GuildCollectableRequestsModel::ShowDonationReward(Row row, ContributedGuildCollectableRequestEvent given) {
    for (const GeneratedLoot& loot : given.Loot) {
        row->LootVomitData->Set(LootVomitProvider::GenerateLootVomitData(loot));
        co_await Yield();
    }
    row->LootVomitData->Clear();
    for (const char* counter : {"increment_HUD_chips", "increment_HUD_diamonds", "increment_HUD_xp"})
        _services.Actions->TryTriggerAction(counter, IncrementHUDParam{.TweenTime = 1.3f});
    co_await UpdateCollectableRequestData(true);
}

// The data provider.

void GuildCollectableRequestsDataProvider::Initialize(const Ref<IIntent>&) {
    GuildCollectableRequests = New<GuildCollectableRequestsModel>(*_container.Lock());
}

void GuildCollectableRequestsDataProvider::Update() {
    GuildCollectableRequests->ResetIfClubChanged();
    if (_isUpdating || !GuildCollectableRequests->RequestOrDonateStickersFeatureEnabled->Value() ||
        !Services().Player->Guild()->PlayerIsMember() || !GuildCollectableRequests->IsOutdated())
        return;
    QzLogger::LogDebug("GuildDataProvider", "Auto-updating Guild Collectable Requests");
    ForgetTask(AutoUpdateCollectableRequests());
}

// Logs failures instead of throwing, so that automatic updates continue.
Task<> GuildCollectableRequestsDataProvider::AutoUpdateCollectableRequests() {
    _isUpdating = true;
    const Task<> update = GuildCollectableRequests->UpdateCollectableRequestData(true);
    co_await update.End();
    _isUpdating = false;
    if (update.HasFailed())
        QzLogger::LogWarning("GuildDataProvider", "The club's requests can't be fetched: {0}",
                             MessageOf(update.Failure()));
}

} // namespace Brackwen::Client
