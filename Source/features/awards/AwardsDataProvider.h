#pragma once
// The awards dialog after a round: it shows who has won the most, and then each reward, which counts up and flies to
// the HUD.
//
//     panels->ActivatePanel(room->AwardsDialogTemplate, UILayerId::LocalPopupLayer2,
//                           {{&TypeOf<AwardsDataProvider>(), awardsIntent}});
//
// The dialog goes from step to step: EnableLeaderboard(), EnableWalletAnimation(), EnableRewardsOverview(),
// EnableContinueButton(). The rewards have already been paid when it opens.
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
    Own<BoolModel> ShowGoodGame, ShowGreatGame, ShowAmazingGame; // one of them is set during the wallet animation
    Own<ArrayModel> Top3Players;                                 // LeaderBoardPlayerModels
    Own<LeaderBoardPlayerModel> PlayerLeaderboardData;
    Own<BoolModel> PlacedOutsideTopThree;
    Ref<AwardItemModel> PlayerXPLoot, TotalChipsLoot;
    Own<ArrayModel> AwardedItems;        // AwardItemModels; for chips, only those from daubs
    Own<ArrayModel> AwardedItemsSummary; // AwardSummaryModels, the best first; rewards for places come last
    Own<ArrayModel> CardSummaryItems;    // CardModels
    Own<ArrayModel> LootModifiers;       // ModifierModels
    Own<FloatModel> QuadPowerballBonusMultiplier;
    Own<BoolModel> ShowQuadPowerballBonus;
    Own<TemplateModel> EventLootTableIconTemplate, EventCollectiblesTemplate, LeaderboardOverlayTemplate;
    Own<StringModel> EventLootTableName, EventLootTableDescription;
    Own<BoolModel> EventLootTableInfoShowing;

    // The panel with stickers for a live event's collection, which is shown last.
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
    Task<bool> ShowBoost(ArrayModel::Elements items, LootVomitType type); // boosts the items, then lets them fly again
    Task<> ShowEventRewards();
    ArrayModel::Elements ItemsOf(size_t first, size_t end) const;

    Task<> ShowRewards();
    void FlyTotalChips();
    Task<bool> GoesOnAfter(int32_t milliseconds); // false: the dialog is closed
    Task<> ShowEventInfo();

    Ref<SocialPlayerManager> _players; // may be null

    Ref<ProtoZidorRoom> _room;
    bool _hasLeft = false;                                  // the player left before the round was over
    bool _hasWon = false;                                   // EndOfGameMessage::HasWon()
    int32_t _place = -1;                                    // the player's index in Top3Players; -1: not listed
    int32_t _highestNumberOfBingos = 0;                     // on one card
    int32_t _boardChips = 0;                                // chips for daubs, which have their own item
    bool _hasCreditedAll = false;                           // the HUD has counted every reward except stickers
    size_t _firstEventResource = 0, _firstEventSticker = 0; // indexes in AwardedItems
    bool _isBoosted = false, _arePassPointsBoosted = false; // by a live event
};

} // namespace Brackwen::Client
