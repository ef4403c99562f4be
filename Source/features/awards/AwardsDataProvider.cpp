#include "features/awards/AwardsDataProvider.h"

#include "core/injection/Container.h"
#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/EventLootTables.h"
#include "game/player/Player.h"
#include "game/stats/ReportStatCmd.h"
#include "game/stats/StatTracker.h"
#include "game/zidor/ZidorRoom.h"
#include "game/zidor/content/ZidorAwards.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/GuiHelper.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

void AwardsDataProvider::Describe(DescriptionOf<AwardsDataProvider>& type) {
    using Self = AwardsDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ShowLeaderboard, ShowRewardsOverview, HideBackground, ShowContinueButton, ShowGoodGame,
            ShowGreatGame, ShowAmazingGame, Top3Players, PlayerLeaderboardData, PlacedOutsideTopThree, PlayerXPLoot,
            TotalChipsLoot, AwardedItems, AwardedItemsSummary, CardSummaryItems, LootModifiers,
            QuadPowerballBonusMultiplier, ShowQuadPowerballBonus, EventLootTableIconTemplate, EventCollectiblesTemplate,
            LeaderboardOverlayTemplate, EventLootTableName, EventLootTableDescription, EventLootTableInfoShowing,
            ShowEventCollectiblesPanel, EventBoostActive, PassPointBoostActive, EventStickers)
    type.InjectsIfThere(&Self::_players);
}

void AwardsDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto awards = intent.As<AwardsIntent>();
    if (!awards) return;
    _room = awards->ProtoRoom;
    if (!awards->Report) QzLogger::LogWarning("AwardsDataProvider", "Rewards report is null.");
    _hasLeft = awards->Report && awards->Report->HasLeft;
    const Report report = awards->Report ? awards->Report->Awards : Report();
    if (const auto& elements = _room->ZidorRoomElements) {
        EventCollectiblesTemplate->Set(elements->AwardsEventCollectiblesTemplate);
        LeaderboardOverlayTemplate->Set(elements->AwardsLeaderboardOverlayTemplate);
    }
    SetLootModifiers(report);
    SetAwardedItems(report);
    SetEventAwards(report);
    SetSummary(report);
    ReportLargestWin(report);
    PlayerLeaderboardData->SetPlayer(*Services().Player, *Services().Resolver);
    if (report.EndOfGame) {
        PlayerLeaderboardData->Chips->Set(report.EndOfGame->GetPlayerRankValue(awards->BetLevel));
        SetEventInfo(report);
        SetTopPlaces(*report.EndOfGame);
    }
    for (const auto& card : awards->ZidorCards) CardSummaryItems->Add(New<CardModel>(card, _room));
}

Ref<AwardItemModel> AwardsDataProvider::NewItem(const Ref<ProtoResource>& proto, int32_t quantity) const {
    return New<AwardItemModel>(proto, quantity, Services());
}

void AwardsDataProvider::SetLootModifiers(const Report& report) {
    for (const auto& powerup : report.LootModifiers) {
        const auto proto = powerup.Proto();
        const auto known = std::ranges::find_if(
            *LootModifiers, [&](const Ref<ModelBase>& row) { return row.Cast<ModifierModel>()->Proto == proto; });
        if (known != LootModifiers->end())
            (*known).Cast<ModifierModel>()->MultiplierValue->Set(
                (*known).Cast<ModifierModel>()->MultiplierValue->Value() + 1);
        else if (proto)
            LootModifiers->Add(New<ModifierModel>(proto));
    }
    QuadPowerballBonusMultiplier->Set(report.QuadPowerballBonusAmount().ToFloat());
    ShowQuadPowerballBonus->Set(report.ReceivedQuadPowerballBonus());
}

void AwardsDataProvider::SetAwardedItems(const Report& report) {
    const auto chips = Services().Resolver->GetByID<ProtoResource>(HardCodedProtoIDs::Resources::Chips);
    PlayerXPLoot = NewItem(nullptr, 0);
    TotalChipsLoot = NewItem(chips, ChipsIn(report.AllZidorLoot));
    TotalChipsLoot->IsShowing->Set(true);

    ArrayModel::Elements items;
    _boardChips = (FixedPointNumber(ChipsIn(report.BoardAwards)) * report.ResourceMultiplier).ToInt();
    if (_boardChips > 0) items.push_back(NewItem(chips, _boardChips));
    for (const GeneratedLoot& loot : Sim::AggregateLoot(report.AllZidorLoot)) {
        const auto resource = loot.ProtoAs<ProtoResource>();
        if (loot.Type == LootType::PlayerExperience)
            PlayerXPLoot->Aggregate(loot.WholeAmount());
        else if (loot.Type == LootType::Resource && resource && resource != chips && loot.WholeAmount() > 0)
            items.push_back(NewItem(resource, loot.WholeAmount()));
    }
    if (PlayerXPLoot->Quantity->Value() > 0) items.insert(items.begin(), PlayerXPLoot);
    AwardedItems->AddRange(items);
}

// The chips in these rows and in the separate item for daubs add up to the total.
void AwardsDataProvider::SetSummary(const Report& report) {
    std::vector<Ref<AwardSummaryModel>> rows;
    const auto add = [&](std::string name, const Loot& loot) {
        rows.push_back(New<AwardSummaryModel>(std::move(name), loot, Services().Player));
    };
    for (const auto& [card, bonus] : report.ZidorBonusAwards) {
        _highestNumberOfBingos = std::max(_highestNumberOfBingos, bonus.NumBingos + 1); // + 1 for this award's bingo
        const auto index = static_cast<size_t>(bonus.NumBingos);
        const auto award = index < _room->ZidorRewards.size() ? _room->ZidorRewards[index].Proto() : nullptr;
        add(award ? TextOf(award->Name) : std::string(), report.Multiplied(bonus.Loots));
    }
    int32_t jackpotChips = 0; // later jackpot rewards get the rank of the chips, and are listed right below them
    for (const GeneratedLoot& loot : report.JackpotLoot) {
        add(Services().Text(Strings::AwardsReportJackpotMessage), {loot});
        if (rows.back()->Chips > 0) jackpotChips = rows.back()->Chips;
        rows.back()->Rank = jackpotChips;
    }
    for (const GeneratedLoot& loot : report.RoomItemLoot)
        if (ChipsIn({loot}) > 0) add(Services().Text(Strings::AwardsReportRoomItemMessage), report.Multiplied({loot}));
    for (const Loot* bonus : {&report.BetTierBonusLoot, &report.EventLoot})
        for (const GeneratedLoot& loot : *bonus)
            if (ChipsIn({loot}) > 0) add(Translated("Bonus"), {loot});
    std::ranges::stable_sort(rows, std::greater(), [](const auto& row) { return row->Rank; });
    for (const auto& [place, loot] : report.ZidorLeaderboardAwards)
        add(Translated("{0} place bingo!", UI::GuiHelper::GetOrdinalNumberString(place)), report.Multiplied(loot));
    AwardedItemsSummary->AddRange({rows.begin(), rows.end()});
}

static Task<> ReportStat(Ref<DeferredClient::CommandDispatcher> commands, Sim::Meta::StatReportedData stat) {
    const Task<bool> reported = commands->CheckAndDispatchAsync(New<ReportStatCmd>(stat));
    co_await reported.End();
    if (reported.HasSucceeded() && reported.Result()) co_return;
    QzLogger::LogError("AwardsDataProvider",
                       "SetAwardedItems :: Name {0} :: Value {1} :: Type {2} :: eMsg {3} :: task.Result {4}", stat.Name,
                       stat.Value, stat.Type, reported.HasFailed() ? MessageOf(reported.Failure()) : "NULL", false);
}

// Reports the round's chips, before any multipliers, to the player's profile if they are a new record for this casino.
void AwardsDataProvider::ReportLargestWin(const Report& report) {
    int32_t chips = 0;
    for (const Loot* loot :
         {&report.BoardAwards, &report.JackpotLoot, &report.RoomItemLoot, &report.BetTierBonusLoot, &report.EventLoot})
        chips += ChipsIn(*loot);
    for (const auto& [card, bonus] : report.ZidorBonusAwards) chips += ChipsIn(bonus.Loots);
    for (const auto& [place, loot] : report.ZidorLeaderboardAwards) chips += ChipsIn(loot);

    const auto player = Services().Player;
    const auto casino = Sim::Meta::FindAdventurePointOf(*player, _room);
    if (!casino) return;
    const std::string name = "casino_largest_win_" + casino->Proto()->Name();
    const auto* stat = player->Stats()->Stats().Find(name);
    if (chips <= (stat ? stat->Value : 0)) return;
    using namespace Sim::Meta;
    const bool isSingle = _room->RoomType == ProtoZidorRoom::ERoomType::Single;
    DeferredClient::ForgetTask(ReportStat(
        Services().Commands, {name, chips, eStatReport::Set, isSingle ? eStatSource::Single : eStatSource::Classic}));
}

void AwardsDataProvider::SetEventInfo(const Report& report) {
    const Sim::EndOfGameMessage& endOfGame = *report.EndOfGame;
    if (const auto table = endOfGame.EventLootTables.empty() ? nullptr : endOfGame.EventLootTables.front().Proto()) {
        EventLootTableName->Set(TextOf(table->Name));
        // If there is a roundel, the icon and description are replaced below.
        EventLootTableIconTemplate->Set(table->AwardIconTemplate);
        EventLootTableDescription->Set(TextOf(table->Description));
    }
    if (const auto roundel = endOfGame.ZidorRoundels.empty() ? nullptr : endOfGame.ZidorRoundels.front().Proto()) {
        EventLootTableIconTemplate->Set(roundel->AwardIconTemplate);
        EventLootTableDescription->Set(TextOf(roundel->AwardDescription));
    }
}

// If the player hasn't won anything, the list omits the player and everyone else without a win.
void AwardsDataProvider::SetTopPlaces(const Sim::EndOfGameMessage& endOfGame) {
    const auto player = Services().Player;
    _hasWon = endOfGame.HasWon();
    PlayerLeaderboardData->SetPlace(endOfGame.HighestZidorPlace);
    PlacedOutsideTopThree->Set(true);
    for (const auto& ranked : endOfGame.RoomData.TopPlayers) {
        const bool isPlayer = ranked.Player.QzID == player->Player()->QzID();
        if (!_hasWon && (isPlayer || ranked.Score <= 0)) continue;
        const int32_t index = Top3Players->Count();
        const auto row = New<LeaderBoardPlayerModel>(ranked.Player.Name, index + 1, ranked.Score);
        Top3Players->Add(row);
        if (!isPlayer) {
            DeferredClient::ForgetTask(ShowProfile(ranked.Player, row));
            continue;
        }
        row->SetPlayer(*player, *Services().Resolver);
        PlacedOutsideTopThree->Set(false);
        _indexInTop3 = index;
    }
    PlayFinishCue();
}

Task<> AwardsDataProvider::ShowProfile(Vintrel::Sim::ZidorSim::PlayerInfo player, Ref<LeaderBoardPlayerModel> row) {
    if (!_players) co_return;
    const auto profile = co_await _players->FindRival(player.QzID, player.Name);
    if (!profile) co_return;
    row->Name->Set(profile->Name);
    row->Title->Set(Sim::Meta::Player::GetTitleText(profile->PreTitle, profile->PostTitle));
    row->Portrait->Set(*profile, *Services().Resolver);
}

void AwardsDataProvider::PlayFinishCue() {
    static constexpr const char* cPlaces[] = {"first_place", "second_place", "third_place"};
    const char* cue = _indexInTop3 >= 0 && _indexInTop3 < 3 ? cPlaces[_indexInTop3]
                      : AwardedItemsSummary->Count() == 0   ? "poor_finish"
                                                            : "decent_finish";
    if (const std::string* sound = _room->VOAudioCues.Find(cue)) Services().Audio->PostEvent(*sound);
}

} // namespace Brackwen::Client
