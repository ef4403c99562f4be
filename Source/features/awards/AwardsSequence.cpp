// The animated steps of the awards dialog, from the leaderboard to the last reward that flies to the HUD.
#include "features/awards/AwardsDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

// Returns how long the HUD counts up for a reward: longer for larger amounts, up to 1.35 seconds.
static float CountSeconds(int32_t quantity) { return static_cast<float>(std::min(quantity, 10) - 1) * 0.15f; }

void AwardsDataProvider::OnRemove() {
    Services().Audio->PostEvent("Stop_ui_rewards_counter"); // the counter's sound may still be playing
    // The dialog may be closed before all rewards have reached the HUD.
    if (!_hasCreditedAll) Services().Actions->TryTriggerAction("update_hud_resources_instant");
    MetaDataProvider::OnRemove();
}

void AwardsDataProvider::PlayLobbyMusic() {
    Services().Audio->SetMusic(Services().Resolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->MusicLobby);
}

void AwardsDataProvider::EnableLeaderboard() {
    Services().Audio->PostEvent("Play_ui_rewards_fireworks");
    ShowLeaderboard->Set(true);
}

void AwardsDataProvider::EnableLeaderboardEvent() {
    PlayLobbyMusic();
    Services().Audio->PostEvent("Play_ui_rewards_fireworks");
}

const Ref<BoolModel>& AwardsDataProvider::ResultQuality() const {
    return _indexInTop3 == 0 ? ShowAmazingGame : _indexInTop3 > 0 ? ShowGreatGame : ShowGoodGame;
}

void AwardsDataProvider::EnableWalletAnimation() {
    if (TotalChipsLoot->Quantity->Value() > 0 || AwardedItems->Count() > 0)
        Services().Audio->PostEvent("Play_ui_rewards_winnings");
    HideBackground->Set(true);
    if (_hasWon || !_hasLeft) ResultQuality()->Set(true); // players who left without a win aren't praised
}

void AwardsDataProvider::EnableRewardsOverview() {
    HideBackground->Set(false);
    ResultQuality()->Set(false);
    ShowRewardsOverview->Set(true);
    if (!EventLootTableName->Value().empty()) DeferredClient::ForgetTask(ShowEventInfo());
    DeferredClient::ForgetTask(
        Services().Sequencer->SequencePresentation([self = RefTo(this)] { return self->ShowRewards(); }));
}

Task<> AwardsDataProvider::ShowEventInfo() {
    if (co_await WaitUnlessClosed(2000)) EventLootTableInfoShowing->Set(true);
}

// Waits, then returns whether the dialog is still open. If it isn't, the caller must end the sequence, because commands
// wait for the sequence to finish.
Task<bool> AwardsDataProvider::WaitUnlessClosed(int32_t milliseconds) {
    co_await Services().Sequencer->ScaledDelay(milliseconds);
    co_return static_cast<bool>(OwningService());
}

Task<> AwardsDataProvider::ShowRewards() {
    if (!OwningService()) co_return;
    if (TotalChipsLoot->Quantity->Value() > 0) {
        Services().Audio->PostEvent("Play_ui_rewards_counter");
        Services().Audio->PostEvent(_highestNumberOfBingos > 0 ? "Play_ui_loot_vomit_level_03"
                                                               : "Play_ui_loot_vomit_level_02");
        TotalChipsLoot->UpdateDisplayQuantity(1.8f);
        if (!co_await WaitUnlessClosed(180)) co_return;
        FlyTotalChips();
    }

    const ArrayModel::Elements items = ItemsInRange(0, _firstEventSticker);
    for (const Ref<ModelBase>& each : items) {
        const auto item = each.Cast<AwardItemModel>();
        if (IsDoubledByEvent(*item))
            item->DisplayHalf();
        else
            item->UpdateDisplayQuantity(0);
        if (!co_await WaitUnlessClosed(AWARD_ITEM_SHOW_DELAY)) co_return;
    }
    // A long list scrolls to each item, unless event stickers follow, because the list would shift when they appear.
    const bool isCentered =
        items.size() == AwardedItems->Items().size() && items.size() >= NUMBER_ITEM_COLLECTED_ENABLE_AUTO_SCROLL;
    for (const Ref<ModelBase>& each : items) {
        const auto item = each.Cast<AwardItemModel>();
        const bool isChips = item->Proto == TotalChipsLoot->Proto;
        const int32_t quantity = item->Quantity->Value();
        if (isCentered) item->Centered->Set(true);
        item->IsShowing->Set(true);
        item->Fly(isChips ? LootVomitType::ChipsSplashSmall : LootVomitType::ResourceSplashSmall,
                  [registry = Services().Actions, proto = item->Proto, quantity, isChips] {
                      CreditHUD(*registry, proto, CountSeconds(quantity),
                                isChips ? std::optional(quantity) : std::nullopt);
                  });
        Services().Audio->PostEvent("Play_ui_loot_vomit_level_00");
        if (!co_await WaitUnlessClosed(AWARD_ITEM_DOOBER_DELAY)) co_return;
    }
    _hasCreditedAll = true;
    co_await ShowEventRewards();
}

void AwardsDataProvider::FlyTotalChips() {
    const LootVomitType type = _highestNumberOfBingos == 0  ? LootVomitType::ChipsFountainSmall
                               : _highestNumberOfBingos < 4 ? LootVomitType::ChipsFountainMedium
                                                            : LootVomitType::ChipsFountainLarge;
    Services().Audio->PostEvent("Play_ui_rewards_item_collected");
    // Chips for daubs are credited later, when their own item flies to the HUD.
    const int32_t credited = TotalChipsLoot->Quantity->Value() - _boardChips;
    TotalChipsLoot->Fly(type, [registry = Services().Actions, proto = TotalChipsLoot->Proto, credited, type,
                               bingos = _highestNumberOfBingos] {
        static constexpr float cSeconds = 1.35f;
        CreditHUD(*registry, proto, cSeconds, credited);
        if (bingos > 1) registry->TryTriggerAction("HUD_chips_spin_grow", ActionParams{cSeconds, type});
        if (bingos == 1) registry->TryTriggerAction("HUD_chips_spin");
    });
}

} // namespace Brackwen::Client
