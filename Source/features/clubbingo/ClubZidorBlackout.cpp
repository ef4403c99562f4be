// The celebration of a full card: the card turns gold, the prizes appear and fly to the HUD, and a new card replaces
// the old one. In the meantime, ClubZidorManager claims the prizes and fetches the new card.
#include "features/clubbingo/ClubZidorDataProvider.h"
#include "features/clubbingo/ClubZidorRows.h"
#include "screens/frame/TaskExtensions.h"

#include <numeric>
#include <random>

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

// Milliseconds.
static constexpr int32_t BLACKOUT_PAUSE_BETWEEN_LAST_DAUB_AND_GILDING = 150;
static constexpr int32_t BLACKOUT_POST_GILDING_DELAY = 150;
static constexpr int32_t BLACKOUT_REWARDS_SHOW_SPACING = 50;
static constexpr int32_t POST_BLACKOUT_AUTOCALL_RESUME_DELAY = 500;

static constexpr int32_t BLACKOUT_GILDING_GROUPING_SIZE = 3; // number of cells that turn gold at the same time

Task<> ClubZidorDataProvider::BeginBlackout() {
    if (!_blackoutSequencePending) co_return; // the player left before the celebration began
    if (co_await WaitUnlessLeft(BLACKOUT_PAUSE_BETWEEN_LAST_DAUB_AND_GILDING)) ForgetTask(DoBlackoutSequence());
}

Task<> ClubZidorDataProvider::DoBlackoutSequence() {
    for (const char* sound : {"Play_ambience_crowd_game_end_positive", "Play_vo_host_generic_zidor_blackout",
                              "Play_ui_club_zidor_blackout_sequence"})
        PlaySound(sound);
    std::vector<int32_t> cells(static_cast<size_t>(_clubCardModel->CardCellModels->Count()));
    std::iota(cells.begin(), cells.end(), 0);
    std::ranges::shuffle(cells, std::minstd_rand(std::random_device()()));
    for (int32_t gilded = 0; const int32_t cell : cells) {
        _clubCardModel->MakeSingleCellGold(cell);
        if (++gilded % BLACKOUT_GILDING_GROUPING_SIZE == 0 && !co_await WaitUnlessLeft(1)) co_return;
    }
    if (!co_await WaitUnlessLeft(BLACKOUT_POST_GILDING_DELAY)) co_return;
    // Waits until the server has paid the rewards or refused to. This may take a while, because the rewards for balls
    // that have helped clubmates are paid first.
    while (!_hasBlackoutRewards && _manager->IsReplacingCard())
        if (!co_await WaitUnlessLeft(BLACKOUT_REWARDS_SHOW_SPACING)) co_return;
    _isGivingBlackoutRewards->Set(true);
}

void ClubZidorDataProvider::OnBlackout(const ClubZidorNotifyBlackOutEvent& blackout) {
    _blackOutLootContainer->Clear();
    for (const GeneratedLoot& loot : blackout.Loot)
        _blackOutLootContainer->Add(New<BlackoutPrizeModel>(loot, Services().Actions));
    _hasBlackoutRewards = true;
}

Task<> ClubZidorDataProvider::RevealRewardItems() {
    for (const Ref<ModelBase>& item : ArrayModel::Elements(_blackOutLootContainer->Items())) {
        item.Cast<BlackoutPrizeModel>()->_showing->Set(true);
        PlaySound("Play_ui_club_zidor_item_received");
        if (!co_await WaitUnlessLeft(BLACKOUT_REWARDS_SHOW_SPACING)) co_return;
    }
}

Task<> ClubZidorDataProvider::ClaimRewardItems() {
    for (const Ref<ModelBase>& item : ArrayModel::Elements(_blackOutLootContainer->Items())) {
        PlaySound("Play_ui_loot_vomit_level_00");
        item.Cast<BlackoutPrizeModel>()->Claim();
        if (!co_await WaitUnlessLeft(BLACKOUT_REWARDS_SHOW_SPACING)) co_return;
    }
}

// The new card.

void ClubZidorDataProvider::DoNewCardSequence() {
    _isGivingBlackoutRewards->Set(false);
    _isSwappingForNewCardAfterBlackout->Set(true);
}

void ClubZidorDataProvider::FadeChipsAfterBlackout() {
    for (int32_t cell = 0; cell < _clubCardModel->CardCellModels->Count(); ++cell) _clubCardModel->FadeOutDaub(cell);
}

// If the new card hasn't arrived yet, the old card stays on the screen, faded.
void ClubZidorDataProvider::RevealNewCard(bool leaveCenterUndaubed) {
    if (_manager->Card() && !_manager->Card()->HasBlackedOut())
        _clubCardModel->BindCells(*_manager, Services(), leaveCenterUndaubed);
}

void ClubZidorDataProvider::OnNewCardGenerated() {
    if (IsBoardHeld())
        _isRefreshDue = true;
    else
        RevealNewCard(false);
}

void ClubZidorDataProvider::DaubCenterOnNewCardAfterBlackout() {
    if (!_blackoutSequencePending) return;
    RevealNewCard(false);
    _isSwappingForNewCardAfterBlackout->Set(false);
    _blackoutSequencePending = false;
    if (_resumeAutoCallAfterBlackout) {
        ForgetTask(ResumeAutoCall());
    } else {
        if (_isRefreshDue) RefreshBoard();
        UpdateCallButton();
    }
    if (Services().Reviews) Services().Reviews->ShowRateUsPopupImmediately();
}

Task<> ClubZidorDataProvider::ResumeAutoCall() {
    if (!co_await WaitUnlessLeft(POST_BLACKOUT_AUTOCALL_RESUME_DELAY)) co_return;
    if (_isRefreshDue) RefreshBoard();
    if (_resumeAutoCallAfterBlackout) Trigger("club_zidor_autocall");
    UpdateCallButton();
}

// Ends the celebration early when the player leaves the page.
void ClubZidorDataProvider::EndBlackout() {
    _blackoutSequencePending = false;
    _resumeAutoCallAfterBlackout = false;
    _isGivingBlackoutRewards->Set(false);
    _isSwappingForNewCardAfterBlackout->Set(false);
    _blackOutLootContainer->Clear();
    _clubCardModel->BindCells(*_manager, Services(), false);
}

} // namespace Brackwen::Client
