#pragma once
// GameAwards pays what a round of bingo gives on top of the loot that was won in it, and updates statistics and
// scoreboards. Rooms (AwardLoot.h) and scripted rounds (AwardLootScriptedGame.h) use it.
//
//     GameAwards game(sim, message, room);
//     RewardsReportGenerated report = game.NewReport();
//     game.From("campaign_bonus", [&] { Grant(game.RollZidorAwards(report.ZidorBonusAwards)); });
//     const auto bonus = game.NewBonusContext();                    // and fill it
//     Grant(game.RollEventLoot(bonus));
//
// The message may refer to awards that the content no longer has. These pay nothing, and the rest still counts.
#include "game/loot/BonusLootTableContext.h"
#include "game/loot/RewardsReport.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Sim::Meta::Commands {

// The context for bingo awards, and for a room's loot for newcomers.
class ZidorGameResultContext final : public Object, public IScriptedZidorGameResultContext {
public:
    ZidorGameResultContext(Ref<MetaSimulation> sim, const EndOfGameMessage& message, Ref<ProtoZidorRoom> room,
                           Ref<ProtoScriptedZidorGame> scriptedGame);
    ~ZidorGameResultContext() override;
    static void Describe(DescriptionOf<ZidorGameResultContext>& type);

    Ref<MetaSimulation> Sim() const override;
    Ref<IRandomNumberGenerator> Random() const override;
    Ref<ProtoZidorBetLevel> BetLevel() const override;
    Ref<ProtoZidorRoom> ZidorRoom() const override;
    int32_t NumBingosCalled() const override { return _numBingosCalled; }
    int32_t NumberOfDaubs() const override { return _numberOfDaubs; }
    Ref<ProtoScriptedZidorGame> ScriptedGame() const override; // null for a round in a room

private:
    Ref<MetaSimulation> _sim;
    Ref<ProtoZidorBetLevel> _betLevel;
    Ref<ProtoZidorRoom> _room;
    Ref<ProtoScriptedZidorGame> _scriptedGame;
    int32_t _numBingosCalled, _numberOfDaubs;
};

class GameAwards {
public:
    using Loot = std::vector<GeneratedLoot>;

    GameAwards(MetaSimulation& sim, const Ref<EndOfGameMessage>& message, const Ref<ProtoZidorRoom>& room,
               const Ref<ProtoScriptedZidorGame>& scriptedGame = {});
    ~GameAwards();
    GameAwards(const GameAwards&) = delete;

    const Ref<ZidorGameResultContext>& Context() const { return _context; }
    RewardsReportGenerated NewReport() const; // filled with what the message says
    Ref<Proto::BonusLootTableContext> NewBonusContext() const;

    // Tells the telemetry the source of the loot that is granted from now on, or by `work`.
    void SetSource(std::string_view source, bool push) const;
    void From(std::string_view source, const std::function<void()>& work) const;

    Loot RollZidorAwards(Dictionary<int32_t, MultiZidorReportData>& byCard) const;
    Loot RollBetTierBonus(const Ref<Proto::BonusLootTableContext>& context) const;
    Loot RollEventLoot(const Ref<Proto::BonusLootTableContext>& context) const;

    // Also adds the containers to PendingLootContainers, because the client still has to show them.
    void GrantContainers(const std::function<void(Loot&)>& change = {}) const;
    void GrantFirstTimeLoot() const;
    // Rewards the levels reached while the round was paid. From then on, new levels are rewarded immediately.
    Loot GrantLevelRewards(int32_t previousLevel) const;

    void ReportRanks() const; // to the statistics
    // Adds the chips in the loot to the room's scoreboard of today.
    void UpdateScoreboard(const Loot& loot, std::string_view logChannel, std::string_view nameForLog) const;

private:
    void Report(std::string stat, int32_t value = 1) const;
    bool IsClassic() const;

    MetaSimulation& _sim;
    const Ref<EndOfGameMessage> _message;
    const Ref<ProtoZidorRoom> _room;
    const Ref<ZidorGameResultContext> _context;
};

// Ends the telemetry flow that began when the cards were chosen, and removes old rounds that never ended.
void FinishGames(MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta::Commands
