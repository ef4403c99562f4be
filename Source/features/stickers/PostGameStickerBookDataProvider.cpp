#include "features/stickers/PostGameStickerBookDataProvider.h"

#include "core/localization/Translated.h"
#include "features/awards/AwardItemModel.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventurePoint.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

static constexpr int32_t cExcessInterval = 250; // milliseconds
static constexpr float cHUDSeconds = 0.8f;

void PostGameStickerBookDataProvider::Describe(DescriptionOf<PostGameStickerBookDataProvider>& type) {
    using Self = PostGameStickerBookDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, StickerCollection, ShowCollectButton, ShowCollectStarButton, ShowContinueButton,
            AnimationRunning, ShowInfoText, AlsoFound)
}

static int32_t QualityOf(const GeneratedLoot& loot, const Sim::Proto::ProtoStickerCollection& collection) {
    for (const auto& [sticker, required] : collection.StickerSet)
        if (sticker->ProtoResource.ProtoID() == loot.Proto.ProtoID()) return sticker->Quality->Value;
    return 0;
}

// Replaces loot that exceeded the player's maximum with the loot that was granted instead.
static std::vector<GeneratedLoot> WithReplacements(std::vector<GeneratedLoot> loot,
                                                   const std::vector<ExcessLootGrantedEvent>& excess) {
    std::vector<GeneratedLoot> replacements;
    for (const ExcessLootGrantedEvent& each : excess)
        for (GeneratedLoot& source : loot)
            if (source.Proto.ProtoID() == each.SourceProto.ProtoID()) {
                source.Amount -= FixedPointNumber(each.SourceAmount);
                replacements.insert(replacements.end(), each.ExcessLoot.begin(), each.ExcessLoot.end());
            }
    std::erase_if(loot, [](const GeneratedLoot& each) { return each.HasAmount() && each.WholeAmount() <= 0; });
    loot.insert(loot.end(), replacements.begin(), replacements.end());
    return Sim::AggregateLoot(loot);
}

void PostGameStickerBookDataProvider::Initialize(const Ref<IIntent>& intent) {
    StickerCollection = New<StickerCollectionModel>(Services());
    const auto won = intent.As<PostGameStickerBookIntent>();
    if (!won) return;
    _adventurePoint = won->AdventurePoint;
    StickerCollection->IsAfterRound = true;
    // Without new stickers, nothing would later add those that a present has brought during the round.
    StickerCollection->Set(_adventurePoint, 0, won->Stickers.empty() ? nullptr : &won->StickerStartAmounts);
    for (const GeneratedLoot& loot : won->Stickers) {
        const auto sticker = New<PostGameStickerLoot>();
        sticker->StickerLoot = loot;
        sticker->Quality = QualityOf(loot, *StickerCollection->ProtoStickerCollection);
        for (const auto& excess : won->ExcessLootGrants)
            if (excess.SourceProto.ProtoID() == loot.Proto.ProtoID())
                sticker->ExcessResourceGrants.insert(sticker->ExcessResourceGrants.end(), excess.ExcessLoot.begin(),
                                                     excess.ExcessLoot.end());
        _stickerLoot.push_back(sticker);
    }
    std::ranges::stable_sort(_stickerLoot, std::greater(), [](const auto& sticker) { return sticker->Quality; });
    for (const GeneratedLoot& loot : WithReplacements(won->AlsoFound, won->ExcessLootGrants))
        if (const auto resource = loot.ProtoAs<ProtoResource>())
            AlsoFound->Add(New<AwardItemModel>(resource, loot.WholeAmount(), Services()));
    ShowCollectButton->Set(!_stickerLoot.empty());
    ShowContinueButton->Set(_stickerLoot.empty());
}

void PostGameStickerBookDataProvider::OnAdd() {
    using Self = PostGameStickerBookDataProvider;
    MetaDataProvider::OnAdd();
    if (!_adventurePoint) return;
    const auto& actions = Services().Actions;
    _actions.On(actions, "post_game_sticker_book_collect", this, &Self::OnCollect);
    _actions.On(actions, "post_game_sticker_book_collect_star", this, &Self::OnCollectStar);
    _actions.On(actions, "post_game_sticker_book_update_sticker", this, &Self::OnUpdateSticker);
    _actions.On(actions, "post_game_sticker_book_stickers_finished", this, &Self::OnStickersFinished);
    _actions.On(actions, "post_game_sticker_book_show_star_up_taptip", this, &Self::ShowStarUpTip);
    _actions.On(actions, "post_game_sticker_book_hide_star_up_taptip", this,
                [](Self& self) { self.Services().Panels().TapTipDeactivated(STAR_UP_TAP_TIP_ID); });
    _actions.On(actions, "star_up_finished", this, &Self::OnStarUpFinished);
    _container.Lock()->Resolve<ToasterManager>()->PauseToasters(RefTo(this));
    if (_stickerLoot.empty()) DeferredClient::ForgetTask(ShowAlsoFound());
}

void PostGameStickerBookDataProvider::OnRemove() {
    _container.Lock()->Resolve<ToasterManager>()->ResumeToasters(RefTo(this));
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

// Shows the rest of the chests' contents. Chips and diamonds fly to the HUD as soon as they have appeared.
Task<> PostGameStickerBookDataProvider::ShowAlsoFound() {
    namespace Resources = HardCodedProtoIDs::Resources;
    for (const Ref<ModelBase>& each : *AlsoFound) {
        const auto item = each.Cast<AwardItemModel>();
        item->UpdateDisplayQuantity(0);
        item->IsShowing->Set(true);
        const int32_t id = item->Proto->ProtoID(), amount = item->Quantity->Value();
        if (id != Resources::Chips && id != Resources::Diamonds) continue;
        co_await Services().Sequencer->ScaledDelay(cExcessInterval);
        Services().Audio->PostEvent("Play_ui_loot_vomit_level_00");
        item->Fly(LootVomitType::ResourceSplashSmall, [actions = Services().Actions, proto = item->Proto, amount] {
            CreditHUD(*actions, proto, cHUDSeconds, amount);
        });
    }
}

// Also called automatically, possibly after the player has already tapped the button.
void PostGameStickerBookDataProvider::OnCollect() {
    if (!ShowCollectButton->Value()) return;
    ShowCollectButton->Set(false);
    AnimationRunning->Set(true);
    Services().ReportTap("ClaimStickerBookTap", "Collected_Post_Game_StickerLoot");
    Services().Actions->TriggerAction("post_game_sticker_book_show_stickers", _stickerLoot);
}

void PostGameStickerBookDataProvider::OnCollectStar() {
    const auto room = _container.Lock()->Resolve<IDataProvidingService>()->GetDataProvider<ZidorRoomDataProvider>();
    const bool mayReview = room && !room->IsScriptedGame->Value();
    StickerCollection->ReviewReason = mayReview ? "Claim sticker collection after playing bingo match" : "";
    StickerCollection->TryDefaultActionHandling("Collect", {});
}

void PostGameStickerBookDataProvider::OnUpdateSticker(const Value& landed) {
    if (!landed.Is<Ref<PostGameStickerLoot>>()) return StickerCollection->RefreshAllStickerAmounts();
    const auto& sticker = landed.As<Ref<PostGameStickerLoot>>();
    StickerCollection->RefreshStickerAmount(sticker->StickerLoot.ProtoAs<ProtoResource>());
    DeferredClient::ForgetTask(ShowExcess(sticker));
}

// The HUD counts up chips, diamonds and experience. All other amounts are updated immediately.
static void CreditExcess(const MetaServices& services, const GeneratedLoot& loot) {
    namespace Resources = HardCodedProtoIDs::Resources;
    const int32_t id = loot.Proto.ProtoID();
    if (loot.Type == LootType::PlayerExperience || id == Resources::Chips || id == Resources::Diamonds)
        CreditHUD(*services.Actions, loot.ProtoAs<ProtoResource>(), cHUDSeconds,
                  loot.HasAmount() ? std::optional(loot.WholeAmount()) : std::nullopt);
    else
        services.Actions->TryTriggerAction("update_hud_resources_instant");
}

// Shows the loot that the player receives in place of an excess sticker.
Task<> PostGameStickerBookDataProvider::ShowExcess(Ref<PostGameStickerLoot> landed) {
    for (const GeneratedLoot& loot : landed->ExcessResourceGrants) {
        Services().Audio->PostEvent("Play_ui_rewards_collect_item_chips");
        const auto resource = loot.ProtoAs<ProtoResource>();
        const Ref<LootVomitData> flight = LootVomitProvider::GenerateLootVomitData(loot);
        flight->Type = LootVomitType::ResourceSplashSmall;
        flight->WhenArrived([services = Services(), loot] {
            CreditExcess(services, loot);
            services.Audio->PostEvent("Play_ui_doober_chips");
        });
        const std::string resourceName = resource ? " " + TextOf(resource->FriendlyName) : std::string();
        StickerCollection->SetExcessStickerLootData(
            landed->StickerLoot.ProtoAs<ProtoResource>(), flight,
            {.Text = Translated("Max Reached!\n+{0}{1}\n", flight->Quantity, resourceName),
             .Color = {1, 1, 1, 1},
             .Scale = 0.65f});
        co_await Services().Sequencer->ScaledDelay(cExcessInterval);
    }
}

// Refreshes all amounts, because the animation of a sticker may have failed.
void PostGameStickerBookDataProvider::OnStickersFinished() {
    StickerCollection->RefreshAllStickerAmounts();
    const bool isComplete = StickerCollection->ProtoStickerCollection->IsCollectionCompleted(Services().Player);
    AnimationRunning->Set(false);
    ShowCollectButton->Set(false);
    ShowCollectStarButton->Set(isComplete);
    ShowContinueButton->Set(!isComplete);
    if (!isComplete) ShowInfoText->Set(true);
    DeferredClient::ForgetTask(ShowAlsoFound());
}

void PostGameStickerBookDataProvider::OnStarUpFinished() {
    if (_adventurePoint->CurrentStickerCollection()) StickerCollection->Set(_adventurePoint, 0);
    ShowCollectButton->Set(false);
    ShowCollectStarButton->Set(false);
    ShowContinueButton->Set(true);
}

void PostGameStickerBookDataProvider::ShowStarUpTip() {
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = TextOf(BuiltInLocStrings::STAR_BONUS_ITEM_NAME);
    tip->Message = TextOf(BuiltInLocStrings::STAR_BONUS_ITEM_DESC);
    Services().Panels().ActivateTapTip(STAR_UP_TAP_TIP_ID, tip);
}

} // namespace Brackwen::Client
