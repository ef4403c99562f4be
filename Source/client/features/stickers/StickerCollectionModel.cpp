#include "client/features/stickers/StickerCollectionModel.h"

#include "client/features/rewards/PotentialLootItemData.h"
#include "client/features/rewards/RewardFlights.h"
#include "client/features/rewards/SimpleRewardsDataProvider.h"
#include "client/features/rewards/StarUpDataProvider.h"
#include "client/frame/TaskExtensions.h"
#include "client/ui/ColorUtils.h"
#include "game/adventures/AdventurePoint.h"
#include "game/quests/StickerBook.h"
#include "game/quests/StickerCommands.h"
#include "game/resources/ResourceInventory.h"

namespace Brackwen::Client {

MODELS(StickerModel, NamedModelCollection, Name, Description, ResourceId, Progress, Quantity, QualityFriendlyName,
       QualityValue, QualityColor, IconEmpty, IconInProgress, IconCompleted, IsEmpty, IsCompleted, ExcessLootVomit,
       ExcessLootFlyoff, ShowExcessLootVFX)
MODELS(StickerCollectionModel, NamedModelCollection, IndexValue, Title, SubTitle, Background, Stars, IsMaxStars,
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
    ProtoStickerCollection = casino->CurrentStickerCollection();
    IndexValue->Set(index + 1);
    Title->Set(ProtoStickerCollection->FriendlyName);
    SubTitle->Set(ProtoStickerCollection->FriendlyDescription);
    Background->Set(ProtoStickerCollection->Background);
    Stars->Set(casino->Stars);
    IsMaxStars->Set(casino->Stars >= casino->Proto()->MaxStars());
    IsReadyToCollect->Set(ProtoStickerCollection->IsCollectionCompleted(_services.Player));

    Stickers->Clear();
    for (const auto& [sticker, required] : ProtoStickerCollection->StickerSet) {
        const int32_t* amount = shown ? shown->Find(sticker.Proto()) : nullptr;
        const auto model = New<StickerModel>(_services.Player);
        model->Set(sticker.Proto(), required, amount ? std::optional(*amount) : std::nullopt);
        Stickers->Add(model);
    }
    ShowTotalProgress();
    ShowRewards();
}

// What he has too many of doesn't stand in for what he lacks.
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

void StickerCollectionModel::SetExcessStickerLootData(const Ref<Sim::Proto::ProtoResource>& resource,
                                                      const Ref<LootVomitData>& flight, const FlyoffData& text) {
    for (const Ref<ModelBase>& each : *Stickers)
        if (const auto sticker = each.Cast<StickerModel>();
            sticker->Proto->ProtoResource.ProtoID() == resource->ProtoID()) {
            sticker->ExcessLootVomit->Set(flight);
            sticker->ExcessLootFlyoff->Set(text);
            sticker->ShowExcessLootVFX->Set(true);
            return;
        }
}

// Those of the level on which he completed the collection.
void StickerCollectionModel::ShowRewards() {
    const auto* completed =
        _services.Player->StickerBook()->GetStickyDataOfCompletedCollection(ProtoStickerCollection->ProtoID());
    const auto context =
        New<Sim::Proto::StickerCollectionLootContext>(_services.Player, completed ? completed->Level : 0);
    Rewards->Clear();
    const auto add = [&](const Sim::PotentialLoot& loot) {
        Rewards->Add(
            New<PotentialLootItemData>(_services.Actions, Rewards->Count(), loot, LootPlace{.IsShowing = false}));
    };
    for (const Sim::PotentialLoot& loot : Sim::PreviewLoot(*ProtoStickerCollection->Loot, context)) add(loot);
    if (!IsMaxStars->Value())
        add({.FriendlyName = "Star Bonus+",
             .FriendlyDescription = "Increase the Star Bonus to your daily and hourly rewards!",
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
    if (IsProcessing->Set(true)) DeferredClient::ForgetTask(Collect());
    return true;
}

Task<> StickerCollectionModel::Collect() {
    const MetaServices services = _services;
    const Ref<Sim::Adventures::AdventurePoint> casino = AdventurePoint;
    const int32_t before = casino->Stars;
    const auto claim = New<Sim::Meta::Commands::ClaimStickerCollectionCmd>(ProtoStickerCollection);
    claim->MilestoneIndex = before;
    const std::vector<GeneratedLoot> loot = co_await DispatchForLoot(services, claim);
    if (services.Reviews) services.Reviews->SetAppReviewReadyState("Claim sticker collection");
    IsProcessing->Set(false);
    services.Actions->TryTriggerAction("update_pips");
    if (casino->Stars == before) {
        Client::ShowRewards(services, loot, UILayerId::CelebrationLayer);
        co_return;
    }
    const auto star = New<StarUpIntent>();
    star->AdventurePoint = casino;
    star->PreviousStars = before;
    star->Rewards = loot;
    services.Panels().ActivatePanel("StarUpDialog", UILayerId::LocalPopupLayer5,
                                    {{&TypeOf<StarUpDataProvider>(), star}});
}

} // namespace Brackwen::Client
