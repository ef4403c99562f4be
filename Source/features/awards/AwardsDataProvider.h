#pragma once
// Shows what a round has brought, after its end: who has won the most, and then each reward, which counts up and flies
// to the HUD.
//
//     panels->ActivatePanel(room->AwardsDialogTemplate, UILayerId::LocalPopupLayer2,
//                           {{&TypeOf<AwardsDataProvider>(), awardsIntent}});
//
// The dialog goes from step to step: EnableLeaderboard(), EnableWalletAnimation(), EnableRewardsOverview(),
// EnableContinueButton(). The player has the rewards already; the amounts are those that were paid.
#include "features/MetaDataProvider.h"
#include "features/awards/AwardItemModel.h"
#include "features/awards/AwardRows.h"
#include "features/room/CardModel.h"
#include "features/stickers/StickerCollectionModel.h"
#include "game/loot/RewardsReport.h"
#include "screens/navigation/Intents.h"
#include "session/SocialPlayerManager.h"

namespace Brackwen::Client {

class AwardsDataProvider final : public MetaDataProvider {
public:
    static constexpr int32_t AWARD_ITEM_SHOW_DELAY = 500, AWARD_ITEM_DOOBER_DELAY = 400,
                             AWARD_BOOST_DELAY = 500; // milliseconds
    static constexpr int32_t NUMBER_ITEM_COLLECTED_ENABLE_AUTO_SCROLL = 5;

    static void Describe(DescriptionOf<AwardsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // an AwardsIntent
    void OnRemove() override;

    const Ref<ProtoZidorRoom>& RoomProto() const noexcept { return _room; }

    // The steps of the dialog.
    void PlayLobbyMusic();
    void EnableLeaderboard();
    void EnableLeaderboardEvent(); // for rooms that show the leaderboard in their own way
    void EnableWalletAnimation();
    void EnableRewardsOverview();
    void EnableContinueButton() { ShowContinueButton->Set(true); }

    Own<BoolModel> ShowLeaderboard, ShowRewardsOverview, HideBackground, ShowContinueButton;
    Own<BoolModel> ShowGoodGame, ShowGreatGame, ShowAmazingGame; // one of them is set in the end
    Own<ArrayModel> Top3Players;                                 // LeaderBoardPlayerModels
    Own<LeaderBoardPlayerModel> PlayerLeaderboardData;
    Own<BoolModel> PlacedOutsideTopThree;
    Ref<AwardItemModel> PlayerXPLoot, TotalChipsLoot;
    Own<ArrayModel> AwardedItems;        // AwardItemModels; for chips, only those from daubs
    Own<ArrayModel> AwardedItemsSummary; // AwardSummaryModels, the best first; the places come last
    Own<ArrayModel> CardSummaryItems;    // CardModels
    Own<ArrayModel> LootModifiers;       // ModifierModels
    Own<FloatModel> QuadPowerballBonusMultiplier;
    Own<BoolModel> ShowQuadPowerballBonus;
    Own<TemplateModel> EventLootTableIconTemplate, EventCollectiblesTemplate, LeaderboardOverlayTemplate;
    Own<StringModel> EventLootTableName, EventLootTableDescription;
    Own<BoolModel> EventLootTableInfoShowing;

    // Stickers for the collection of a live event come last.
    Own<BoolModel> ShowEventCollectiblesPanel, EventBoostActive, PassPointBoostActive;
    Ref<StickerCollectionModel> EventStickers;

private:
    using Report = Sim::Meta::RewardsReportGenerated;
    using Loot = std::vector<GeneratedLoot>;

    void SetLootModifiers(const Report& report);
    void SetAwardedItems(const Report& report);
    void SetSummary(const Report& report);
    void SetEventInfo(const Report& report);
    void SetTopPlaces(const Sim::EndOfGameMessage& endOfGame);
    void PlayFinishCue();
    Task<> ShowProfile(Vintrel::Sim::ZidorSim::PlayerInfo player, Ref<LeaderBoardPlayerModel> row);
    void ReportLargestWin(const Report& report);
    Ref<AwardItemModel> NewItem(const Ref<ProtoResource>& proto, int32_t quantity) const;
    const Ref<BoolModel>& ResultQuality() const;

    // Live events (EventAwards.cpp).
    void SortByEvents(const Report& report);
    bool IsDoubledByEvent(const AwardItemModel& item) const;
    // Returns false if the dialog is closed in the meantime.
    Task<bool> Boost(ArrayModel::Elements items);
    Task<bool> ShowBoost(ArrayModel::Elements items, LootVomitType type); // the items continue their flight afterwards
    Task<> ShowEventRewards();
    ArrayModel::Elements ItemsOf(size_t first, size_t end) const;

    Task<> ShowRewards();
    void FlyTotalChips();
    Task<bool> GoesOnAfter(int32_t milliseconds); // false: the dialog is closed
    Task<> ShowEventInfo();

    Ref<SocialPlayerManager> _players; // may be missing

    Ref<ProtoZidorRoom> _room;
    bool _hasLeft = false;                                  // the player left before the round was over
    bool _hasWon = false;                                   // as EndOfGameMessage says
    int32_t _place = -1;                                    // the player's rank in the room, from 0; -1: none was won
    int32_t _highestNumberOfBingos = 0;                     // on one card
    int32_t _boardChips = 0;                                // chips that have an item of their own
    bool _hasCreditedAll = false;                           // the HUD knows of every reward
    size_t _firstEventResource = 0, _firstEventSticker = 0; // indexes among the items
    bool _isBoosted = false, _arePassPointsBoosted = false; // by a live event
};

} // namespace Brackwen::Client
