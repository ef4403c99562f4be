#pragma once
// GameAwards pays the additional awards after a round of bingo, and updates statistics and scoreboards. It is used for
// rounds in rooms (AwardLoot.h) and for scripted rounds (AwardLootScriptedGame.h).
//
//     GameAwards game(sim, message, room);
//     RewardsReportGenerated report = game.NewReport();
//     game.WithSource("campaign_bonus", [&] { Grant(game.RollZidorAwards(report.ZidorBonusAwards)); });
//     const auto bonus = game.NewBonusContext();                    // set its loot
//     Grant(game.RollEventLoot(bonus));
//
// Awards in the message that no longer exist in the content are skipped.
#include "game/loot/BonusLootTableContext.h"
#include "game/loot/RewardsReport.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Sim::Meta::Commands {

// The context for the requirements and loot tables of a round's awards.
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
    Ref<ProtoScriptedZidorGame> ScriptedGame() const override; // null if the round isn't scripted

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
    RewardsReportGenerated NewReport() const; // filled with the loot in the message
    Ref<Proto::BonusLootTableContext> NewBonusContext() const;

    // Sets the source that telemetry reports for loot: SetSource for all loot granted from now on, WithSource for the
    // loot granted by `work`.
    void SetSource(std::string_view source, bool push) const;
    void WithSource(std::string_view source, const std::function<void()>& work) const;

    Loot RollZidorAwards(Dictionary<int32_t, MultiZidorReportData>& byCard) const;
    Loot RollBetTierBonus(const Ref<Proto::BonusLootTableContext>& context) const;
    Loot RollEventLoot(const Ref<Proto::BonusLootTableContext>& context) const;

    // Also adds the containers to PendingLootContainers, because the client still has to show them.
    void GrantContainers(const std::function<void(Loot&)>& change = {}) const;
    void GrantFirstTimeLoot() const;
    // Grants the rewards for levels reached while the round was paid. Afterwards, new levels are rewarded immediately.
    Loot GrantLevelRewards(int32_t previousLevel) const;

    void ReportRanks() const; // adds the player's ranks to the statistics
    // Adds the chips in `loot` to the room's scoreboard for today.
    void UpdateScoreboard(const Loot& loot, std::string_view logChannel, std::string_view nameForLog) const;

private:
    void Report(std::string stat, int32_t value = 1) const;
    bool IsClassic() const;

    MetaSimulation& _sim;
    const Ref<EndOfGameMessage> _message;
    const Ref<ProtoZidorRoom> _room;
    const Ref<ZidorGameResultContext> _context;
};

// Ends the telemetry flow that began with the selection of cards, and removes old rounds that were never settled.
void CleanUpAfterAwards(MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta::Commands
