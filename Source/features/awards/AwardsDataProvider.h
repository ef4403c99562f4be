#pragma once
// Provides the data and the steps of the awards dialog, which opens after a round. The dialog shows the leaderboard,
// and then each reward, which counts up and flies to the HUD.
//
//     panels->ActivatePanel(room->AwardsDialogTemplate, UILayerId::LocalPopupLayer2,
//                           {{&TypeOf<AwardsDataProvider>(), awardsIntent}});
//
// The steps of the dialog are, in this order: EnableLeaderboard(), EnableWalletAnimation(), EnableRewardsOverview(),
// EnableContinueButton(). The rewards are paid before the dialog opens.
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
    void Initialize(const Ref<IIntent>& intent) override; // expects an AwardsIntent
    void OnRemove() override;

    const Ref<ProtoZidorRoom>& RoomProto() const noexcept { return _room; }

    // The steps of the dialog.
    void PlayLobbyMusic();
    void EnableLeaderboard();
    void EnableLeaderboardEvent(); // for rooms with a custom leaderboard
    void EnableWalletAnimation();
    void EnableRewardsOverview();
    void EnableContinueButton() { ShowContinueButton->Set(true); }

    Own<BoolModel> ShowLeaderboard, ShowRewardsOverview, HideBackground, ShowContinueButton;
    Own<BoolModel> ShowGoodGame, ShowGreatGame, ShowAmazingGame; // at most one is true, during the wallet animation
    Own<ArrayModel> Top3Players;                                 // LeaderBoardPlayerModels
    Own<LeaderBoardPlayerModel> PlayerLeaderboardData;
    Own<BoolModel> PlacedOutsideTopThree;
    Ref<AwardItemModel> PlayerXPLoot, TotalChipsLoot;
    Own<ArrayModel> AwardedItems;        // AwardItemModels; the only chips are those for daubs
    Own<ArrayModel> AwardedItemsSummary; // AwardSummaryModels, highest rank first; leaderboard rewards come last
    Own<ArrayModel> CardSummaryItems;    // CardModels
    Own<ArrayModel> LootModifiers;       // ModifierModels
    Own<FloatModel> QuadPowerballBonusMultiplier;
    Own<BoolModel> ShowQuadPowerballBonus;
    Own<TemplateModel> EventLootTableIconTemplate, EventCollectiblesTemplate, LeaderboardOverlayTemplate;
    Own<StringModel> EventLootTableName, EventLootTableDescription;
    Own<BoolModel> EventLootTableInfoShowing;

    // The panel for a live event's sticker collection, which is shown last.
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

    // Awards of live events (EventAwards.cpp).
    void SetEventAwards(const Report& report);
    bool IsDoubledByEvent(const AwardItemModel& item) const;
    // Both functions return false if the dialog is closed before they finish.
    Task<bool> BoostItems(ArrayModel::Elements items);
    Task<bool> BoostAndFlyItems(ArrayModel::Elements items, LootVomitType type);
    Task<> ShowEventRewards();
    ArrayModel::Elements ItemsInRange(size_t first, size_t end) const;

    Task<> ShowRewards();
    void FlyTotalChips();
    Task<bool> WaitUnlessClosed(int32_t milliseconds); // returns false if the dialog was closed in the meantime
    Task<> ShowEventInfo();

    Ref<SocialPlayerManager> _players; // may be null

    Ref<ProtoZidorRoom> _room;
    bool _hasLeft = false;                                  // whether the player left before the end of the round
    bool _hasWon = false;                                   // EndOfGameMessage::HasWon()
    int32_t _indexInTop3 = -1;                              // the player's index in Top3Players, or -1 if not listed
    int32_t _highestNumberOfBingos = 0;                     // the maximum on a single card
    int32_t _boardChips = 0;                                // chips for daubs, which are a separate item
    bool _hasCreditedAll = false;                           // whether the HUD includes every reward except stickers
    size_t _firstEventResource = 0, _firstEventSticker = 0; // indexes into AwardedItems
    bool _isBoosted = false, _arePassPointsBoosted = false; // whether live events double event items and pass points
};

} // namespace Brackwen::Client
