#include "game/zidor/meta/GameAwards.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/EventLootTables.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"
#include "game/stats/StatTracker.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ZidorAwards.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim::Meta::Commands {

ZidorGameResultContext::ZidorGameResultContext(Ref<MetaSimulation> sim, const EndOfGameMessage& message,
                                               Ref<ProtoZidorRoom> room, Ref<ProtoScriptedZidorGame> scriptedGame)
    : _sim(std::move(sim)), _betLevel(TryResolve(_sim, message.BetLevel).Proto()), _room(std::move(room)),
      _scriptedGame(std::move(scriptedGame)), _numBingosCalled(message.ZidorBonusAwards.Count()),
      _numberOfDaubs(message.NumberOfDaubs) {}
ZidorGameResultContext::~ZidorGameResultContext() = default;
void ZidorGameResultContext::Describe(DescriptionOf<ZidorGameResultContext>& type) {
    type.Implements<IScriptedZidorGameResultContext>();
}
Ref<MetaSimulation> ZidorGameResultContext::Sim() const { return _sim; }
Ref<IRandomNumberGenerator> ZidorGameResultContext::Random() const { return _sim->Random(); }
Ref<ProtoZidorBetLevel> ZidorGameResultContext::BetLevel() const { return _betLevel; }
Ref<ProtoZidorRoom> ZidorGameResultContext::ZidorRoom() const { return _room; }
Ref<ProtoScriptedZidorGame> ZidorGameResultContext::ScriptedGame() const { return _scriptedGame; }

GameAwards::GameAwards(MetaSimulation& sim, const Ref<EndOfGameMessage>& message, const Ref<ProtoZidorRoom>& room,
                       const Ref<ProtoScriptedZidorGame>& scriptedGame)
    : _sim(sim), _message(message), _room(room),
      _context(New<ZidorGameResultContext>(RefTo(&sim), *message, room, scriptedGame)) {
    _sim.IsPayingAwards = true;
}
GameAwards::~GameAwards() { _sim.IsPayingAwards = false; }

RewardsReportGenerated GameAwards::NewReport() const {
    RewardsReportGenerated report;
    report.ZidorLeaderboardAwards = _message->ZidorLeaderboardAwards;
    report.BoardAwards = _message->BoardLoot;
    report.LootContainers = _message->LootContainers;
    report.LootModifiers = _message->LootModifiers;
    report.JackpotLoot = _message->JackpotLoot;
    report.RoomItemLoot = _message->RoomItemLoot;
    report.EndOfGame = _message;
    return report;
}

Ref<BonusLootTableContext> GameAwards::NewBonusContext() const {
    auto context = New<BonusLootTableContext>(RefTo(&_sim), _context->BetLevel());
    context->BoardPickupLoot = _message->BoardLoot;
    context->JackpotLoot = _message->JackpotLoot;
    context->RoomItemLoot = _message->RoomItemLoot;
    context->AmountOfDaubs = _message->NumberOfDaubs;
    return context;
}

void GameAwards::SetSource(std::string_view source, bool push) const {
    _sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "pve",
                                          .Cat02 = std::string(source),
                                          .Name = std::string(_room->ProtoName()),
                                          .Instance = _room->ProtoID(),
                                          .Push = push});
}
void GameAwards::WithSource(std::string_view source, const std::function<void()>& work) const {
    SetSource(source, true);
    work();
    _sim.Publish(PopSourceSinkFieldsEvent());
}

static void Append(std::vector<GeneratedLoot>& all, const std::vector<GeneratedLoot>& more) {
    all.insert(all.end(), more.begin(), more.end());
}

// Skips the awards if there is no bet level, because their tables depend on it.
GameAwards::Loot GameAwards::RollZidorAwards(Dictionary<int32_t, MultiZidorReportData>& byCard) const {
    Loot all;
    for (const auto& [card, bingos] : _message->ZidorBonusAwards) {
        const ProtoRef<ProtoZidorAward> award = TryResolve(RefTo(&_sim), bingos.LootProtoRef);
        if (!award || !award->Award || !_context->BetLevel()) continue;
        Loot loot = RollLoot(*award->Award, Ref<IBetContext>(_context));
        Append(all, loot);
        byCard.Add(byCard.Count(), {bingos.NumBingos, std::move(loot)});
    }
    return all;
}

GameAwards::Loot GameAwards::RollBetTierBonus(const Ref<BonusLootTableContext>& context) const {
    const ProtoRef<ProtoBonusBetTierRewards>& rewards = _room->BonusBetTierRewards;
    if (!rewards || !context->BetLevel) return {};
    const auto tier =
        static_cast<size_t>(std::ranges::count_if(_room->BetLevels, [&](const ProtoRef<ProtoZidorBetLevel>& betLevel) {
            return betLevel && betLevel->BetAmount < context->BetLevel->BetAmount;
        }));
    if (tier >= rewards->BetTiers.size() || !rewards->BetTiers[tier]) return {}; // some tiers have no bonus
    return RollLoot(*rewards->BetTiers[tier], context);
}

GameAwards::Loot GameAwards::RollEventLoot(const Ref<BonusLootTableContext>& context) const {
    Loot all;
    for (const ProtoRef<ProtoEventLootTable>& each : _message->EventLootTables)
        if (const auto table = TryResolve(RefTo(&_sim), each); table && context->BetLevel)
            Append(all, RollLoot(*table->LootTable, context));
    return all;
}

void GameAwards::GrantContainers(const std::function<void(Loot&)>& change) const {
    WithSource("campaign_bonus_chests", [&] {
        for (Loot loot : _message->LootContainers) {
            if (change) change(loot);
            GrantLoot(_sim, loot, {.Celebration = false});
            _sim.PendingLootContainers.push_back(std::move(loot));
        }
    });
    if (!_message->LootContainers.empty())
        Report("collect_treasure", static_cast<int32_t>(_message->LootContainers.size()));
}

void GameAwards::GrantFirstTimeLoot() const {
    if (!_room->FtueLoot || !_context->BetLevel()) return;
    if (!_room->FtueLootRequirement || _room->FtueLootRequirement->CheckRequirements(_context))
        GrantLoot(_sim, RollLoot(*_room->FtueLoot, Ref<IMetaSimZidorGameResultContext>(_context)),
                  {.Celebration = false});
}

// Reads the player's level again after each reward, because the reward may lift the player to the next level.
GameAwards::Loot GameAwards::GrantLevelRewards(int32_t previousLevel) const {
    static const std::string cSource = "player_level_up";
    _sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = cSource, .Cat02 = cSource, .Name = cSource, .Push = true});
    Loot all;
    for (int32_t level = previousLevel + 1; level <= _sim.Player()->Level(); ++level) {
        const Loot loot = RollLoot(*_sim.Player()->Proto()->GetLoot(level), New<LootMetaSimContext>(RefTo(&_sim)));
        GrantLoot(_sim, loot, {.Celebration = false});
        Append(all, loot);
    }
    _sim.IsPayingAwards = false;
    _sim.Publish(PopSourceSinkFieldsEvent());
    return all;
}

bool GameAwards::IsClassic() const { return _room->RoomType == ProtoZidorRoom::ERoomType::Classic; }

void GameAwards::Report(std::string stat, int32_t value) const {
    _sim.Stats()->ReportStat(
        {std::move(stat), value, eStatReport::Add, IsClassic() ? eStatSource::Classic : eStatSource::Single});
}

void GameAwards::ReportRanks() const {
    if (!IsClassic()) return;
    static const std::string cPlaces[] = {"won_first_place", "won_second_place", "won_third_place"};
    for (const auto& [place, loot] : _message->ZidorLeaderboardAwards) {
        if (place < 1 || place > 3) continue;
        const std::string& name = cPlaces[place - 1];
        Report(name + "_daily");
        Report(name + "_weekly");
        if (place == 1) Report(name + "_lifetime");
    }
    if (!_message->HasWon()) return;
    const std::vector<Vintrel::Sim::ZidorSim::RankedPlayer>& players = _message->RoomData.TopPlayers;
    const auto rank =
        std::ranges::find(players, _sim.Player()->QzID(), [](const auto& each) { return each.Player.QzID; }) -
        players.begin();
    if (rank == std::ssize(players) || rank >= std::ssize(cPlaces)) return;
    Report(cPlaces[rank]);
    Report("won_top_three");
}

void GameAwards::UpdateScoreboard(const Loot& loot, std::string_view logChannel, std::string_view nameForLog) const {
    if (_room->ScoreboardName.empty())
        return QzLogger::LogWarning(logChannel, "Cannot update scoreboard for proto '{0}', scoreboard_name is empty.",
                                    nameForLog);
    int64_t chips = 0;
    for (const GeneratedLoot& each : loot)
        if (each.Type == LootType::Resource && each.Proto.ProtoID() == HardCodedProtoIDs::Resources::Chips)
            chips += each.WholeAmount();
    PublishGlobal(_sim.EventDispatcher(),
                  RequestScoreboardUpdate{
                      .ScoreboardName = _room->GetTodayScoreboardName(_sim),
                      .EntryId = std::to_string(_sim.Player()->QzID()),
                      .Delta = chips,
                      .CreateParams = ScoreboardCreateParams{10, TimeSpan::FromDays(1), TimeSpan::FromDays(3), "gap"},
                      .HashMods = _sim.Player()->GetScoreboardEntryHashMods()});
}

void CleanUpAfterAwards(MetaSimulation& sim) {
    sim.RemoveOldGameSessions(sim.Now() - SimTimeSpan(TimeSpan::FromDays(5)));
    Ref<LinkIdManager> links;
    if (sim.PersistencyStore()->TryLoad<LinkIdManager>(LinkIdManager::PID(), links)) links->UnlockLinkId();
}

} // namespace Brackwen::Sim::Meta::Commands
