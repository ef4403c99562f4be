#include "features/stickers/StickerCollectionModel.h"

#include "core/logging/QzLogger.h"
#include "features/rewards/PotentialLootItemData.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "features/rewards/StarUpDataProvider.h"
#include "game/adventures/AdventurePoint.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/ColorUtils.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(StickerModel, NamedModelCollection, Name, Description, ResourceId, Progress, Quantity,
               QualityFriendlyName, QualityValue, QualityColor, IconEmpty, IconInProgress, IconCompleted, IsEmpty,
               IsCompleted, ResourcesModel, BonusRoundPlayFinishTimeline, BonusRoundQualityColor, ExcessLootVomit,
               ExcessLootFlyoff, ShowExcessLootVFX)
QZ_SCREEN_DATA(StickerCollectionModel, NamedModelCollection, IndexValue, Title, SubTitle, Background, Stars, IsMaxStars,
               IsReadyToCollect, IsProcessing, Progress, Stickers, Rewards)

void StickerModel::Set(const Ref<ProtoSticker>& proto, int32_t required, std::optional<int32_t> shown) {
    Proto = proto;
    const auto resource = proto->ProtoResource.Proto();
    const auto owned = _player->Resources()->Find(resource->ProtoID());
    const int32_t count = shown.value_or(owned ? owned->Current() : 0);
    Name->Set(TextOf(resource->FriendlyName));
    Description->Set(TextOf(resource->FriendlyDescription));
    ResourceId->Set(std::string(proto->ProtoName()));
    Quantity->Set(count);
    Progress->Max->SetUntyped(required);
    Progress->Current->SetUntyped(std::min(count, required));
    IsCompleted->Set(count >= required);
    IsEmpty->Set(count == 0 && required > 0);
    ResourcesModel->Set(resource);
    BonusRoundPlayFinishTimeline->Set(IsCompleted->Value());
    BonusRoundQualityColor->Set(IsCompleted->Value() ? Color{0, 1, 0, 1} : Color{1, 1, 1, 1});
    IconEmpty->Set(proto->EmptyIcon);
    IconInProgress->Set(resource->Icon);
    IconCompleted->Set(proto->CompleteIcon);
    if (const auto quality = proto->Quality.Proto()) {
        QualityFriendlyName->Set(TextOf(quality->FriendlyName));
        QualityValue->Set(quality->Value);
        QualityColor->Set(UI::ColorUtils::ToColor(quality->Color));
    }
}

void StickerCollectionModel::Set(const Ref<Sim::Adventures::AdventurePoint>& casino, int32_t index,
                                 const StickerAmounts* shown) {
    AdventurePoint = casino;
    IndexValue->Set(index + 1);
    Stars->Set(casino->Stars);
    IsMaxStars->Set(casino->Stars >= casino->Proto()->MaxStars());
    Set(casino->CurrentStickerCollection(), shown);
    ShowRewards();
}

void StickerCollectionModel::Set(const Event& event) {
    ScheduledEvent = event;
    if (const auto collection = event->CurrentStickerCollection()) return Set(collection);
    ProtoStickerCollection = nullptr; // the event's last collection is complete
    IsReadyToCollect->Set(false);
    Stickers->Clear();
    ShowTotalProgress();
}

void StickerCollectionModel::Set(const StickerCollectionModel& other) {
    AdventurePoint = other.AdventurePoint;
    IndexValue->Set(other.IndexValue->Value());
    Stars->Set(other.Stars->Value());
    IsMaxStars->Set(other.IsMaxStars->Value());
    Set(other.ProtoStickerCollection);
    ShowRewards();
}

void StickerCollectionModel::Set(const Collection& collection, const StickerAmounts* shown) {
    ProtoStickerCollection = collection;
    Title->Set(Translated(ProtoStickerCollection->FriendlyName));
    SubTitle->Set(Translated(ProtoStickerCollection->FriendlyDescription));
    Background->Set(ProtoStickerCollection->Background);
    IsReadyToCollect->Set(ProtoStickerCollection->IsCollectionCompleted(_services.Player));

    Stickers->Clear();
    for (const auto& [sticker, required] : ProtoStickerCollection->StickerSet) {
        const int32_t* amount = shown ? shown->Find(sticker.Proto()) : nullptr;
        const auto model = New<StickerModel>(_services.Player);
        model->Set(sticker.Proto(), required, amount ? std::optional(*amount) : std::nullopt);
        Stickers->Add(model);
    }
    ShowTotalProgress();
}

// Excess stickers of one kind don't make up for missing stickers of another.
void StickerCollectionModel::ShowTotalProgress() {
    int32_t collected = 0, required = 0;
    for (const Ref<ModelBase>& each : *Stickers) {
        const auto sticker = each.Cast<StickerModel>();
        collected += sticker->Progress->Current->AsInt();
        required += sticker->Required();
    }
    Progress->Max->SetUntyped(required);
    Progress->Current->SetUntyped(collected);
}

void StickerCollectionModel::RefreshAllStickerAmounts() {
    for (const Ref<ModelBase>& sticker : *Stickers) sticker.Cast<StickerModel>()->RefreshAmount();
    ShowTotalProgress();
}

Ref<StickerModel> StickerCollectionModel::FindSticker(const Ref<ProtoResource>& resource) const {
    for (const Ref<ModelBase>& each : *Stickers)
        if (const auto sticker = each.Cast<StickerModel>();
            sticker->Proto->ProtoResource.ProtoID() == resource->ProtoID())
            return sticker;
    return nullptr;
}

void StickerCollectionModel::RefreshStickerAmount(const Ref<ProtoResource>& resource) {
    if (const auto sticker = FindSticker(resource)) sticker->RefreshAmount();
    ShowTotalProgress();
}

void StickerCollectionModel::SetExcessStickerLootData(const Ref<ProtoResource>& resource,
                                                      const Ref<LootVomitData>& flight, const FlyoffData& text) {
    const auto sticker = FindSticker(resource);
    if (!sticker) return;
    sticker->ExcessLootVomit->Set(flight);
    sticker->ExcessLootFlyoff->Set(text);
    sticker->ShowExcessLootVFX->Set(true);
}

// Shows the rewards for the level at which the player completed the collection.
void StickerCollectionModel::ShowRewards() {
    const auto context = _services.Player->StickerBook()->LootContextOf(*ProtoStickerCollection);
    Rewards->Clear();
    const auto add = [&](const Sim::PotentialLoot& loot) {
        Rewards->Add(
            New<PotentialLootItemData>(_services.Actions, Rewards->Count(), loot, LootDisplay{.IsShowing = false}));
    };
    for (const Sim::PotentialLoot& loot : Sim::PreviewLoot(*ProtoStickerCollection->Loot, context)) add(loot);
    if (AdventurePoint && !IsMaxStars->Value())
        add({.FriendlyName = TextOf(BuiltInLocStrings::STAR_BONUS_ITEM_NAME),
             .FriendlyDescription = TextOf(BuiltInLocStrings::STAR_BONUS_ITEM_DESC),
             .ImageResourceId = "UI/ResourceIcons/icon_starlevel"});
    DeferredClient::ForgetTask(RevealRewards(++_reveal));
}

Task<> StickerCollectionModel::RevealRewards(int32_t reveal) {
    for (const Ref<ModelBase>& reward : ArrayModel::Elements(Rewards->Items())) {
        co_await _services.Sequencer->ScaledDelay(200);
        if (reveal != _reveal) co_return;
        reward.Cast<PotentialLootItemData>()->IsShowing->Set(true);
    }
}

void StickerCollectionModel::OnAdd() {
    NamedModelCollection::OnAdd();
    _actions.On(_services.Actions, "simple_rewards_close", this,
                [](StickerCollectionModel& self) { self._services.Actions->TryTriggerAction("star_up_finished"); });
}

void StickerCollectionModel::OnRemove() {
    ++_reveal;
    _actions.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

bool StickerCollectionModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "Collect") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    if (ProtoStickerCollection && !IsTurnInRunningBonusRound && IsProcessing->Set(true))
        DeferredClient::ForgetTask(Collect());
    return true;
}

Ref<ClaimStickerCollectionCmd> StickerCollectionModel::CreateClaimCommand() const {
    const auto claim = New<ClaimStickerCollectionCmd>(ProtoStickerCollection);
    if (IsAfterRound) {
        if (const auto casino = AdventurePoint->Proto()) claim->SourceName = casino->ProtoName();
        return claim;
    }
    claim->MilestoneIndex = Stars->Value();
    if (!ScheduledEvent) return claim;
    claim->MilestoneIndex = ScheduledEvent->CurrentStickerCollectionIndex();
    if (const auto* saved = ScheduledEvent->BonusRoundPiggyLoot().Find(
            {ScheduledEvent->CurrentRecompletionIndex(), ProtoStickerCollection->ProtoPath()}))
        claim->BonusRoundPiggyLoot = *saved;
    if (const auto proto = ScheduledEvent->Proto()) {
        claim->SourceName = proto->ProtoName();
        claim->SeasonId = proto->SeasonId;
    }
    return claim;
}

Task<> StickerCollectionModel::Collect() {
    const MetaServices services = _services;
    const Ref<Sim::Adventures::AdventurePoint> casino = AdventurePoint;
    const bool isOfEvent = static_cast<bool>(ScheduledEvent);
    const int32_t before = casino ? casino->Stars : 0;
    std::vector<GeneratedLoot> loot;
    const bool isClaimed = co_await DispatchForLoot(services, CreateClaimCommand(), loot, services.Messages());
    if (services.Reviews && !isOfEvent && !ReviewReason.empty()) services.Reviews->SetAppReviewReadyState(ReviewReason);
    IsProcessing->Set(false);
    if (!isClaimed && IsAfterRound)
        QzLogger::LogWarning("PostGameStickerBookDataProvider", "Failed to claim sticker collection.");
    services.Actions->TryTriggerAction("update_pips");
    if (isOfEvent) {
        if (isClaimed) services.Actions->TryTriggerAction("event_collection_turned_in", loot);
        co_return;
    }
    if (!casino || casino->Stars == before) {
        Client::ShowRewards(services, loot, UILayerId::CelebrationLayer);
        ClearPendingBoxes(services, loot);
        // The rewards dialog triggers this action when it closes, but it doesn't open without rewards.
        if (isClaimed && loot.empty()) services.Actions->TryTriggerAction("star_up_finished");
        co_return;
    }
    const auto star = New<StarUpIntent>();
    star->AdventurePoint = casino;
    star->PreviousStars = before;
    star->Rewards = loot;
    services.Panels().Open<StarUpDataProvider>(star);
}

} // namespace Brackwen::Client
