#include "game/zidor/meta/AwardLootScriptedGame.h"

#include "content/IProtoResolver.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/commands/Refuse.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameAwards.h"

namespace Brackwen::Sim::Meta::Commands {

using Loot = GameAwards::Loot;

static constexpr std::string_view cChannel = "AwardLootScriptedGameCmd";

QZ_COMMAND(AwardLootScriptedGameCmd, "meta_sim_commands.award_loot_scripted_game", ProtoScriptedGame, EndOfGameMessage)

bool AwardLootScriptedGameCmd::CheckAdditionalPreconditions(MetaSimulation&, IFailedPreconditionHandler& failed) const {
    return (ProtoScriptedGame && EndOfGameMessage) || Refuse(failed, "There is no such round to pay");
}

namespace {

// Decides how much of the claimed loot the player may keep.
class Allowance {
public:
    explicit Allowance(const ProtoScriptedZidorGame& game) : _game(game) {}

    // Removes the loot that the round can't award, and collects the allowed resources. Pass each item only once.
    void Filter(Loot& loot) {
        std::erase_if(loot, [&](const GeneratedLoot& each) { return !Collect(each); });
    }
    const Loot& Collected() const { return _collected; }

    // Throws if the player would receive more than the content allows. Compares the total amounts, rounded down.
    void Validate(IProtoResolver& content, const Loot& boardLoot) const {
        const Loot sums = AggregateLoot(_collected);
        for (const auto& [id, limit] : _game.AllowedResourceLoot) {
            const auto sum =
                std::ranges::find(sums, id, [](const GeneratedLoot& each) { return each.Proto.ProtoID(); });
            const int32_t amount = sum == sums.end() ? 0 : sum->WholeAmount();
            if (amount <= limit) continue;
            const auto resource = content.GetOrDefaultByID<Proto::ProtoResource>(id);
            throw InvalidOperationException(
                resource ? Format("player attempted to claim more resource loot ({0} x{1}) for scripted game than was "
                                  "allowed (x{2})",
                                  resource->ProtoName(), amount, limit)
                         : Format("player attempted to claim more resource loot (x{0}) for scripted game than was "
                                  "allowed (x{1})",
                                  amount, limit));
        }
        FixedPointNumber experience;
        for (const GeneratedLoot& each : boardLoot)
            if (each.Type == LootType::PlayerExperience) experience += each.Amount;
        if (const int32_t xp = GeneratedLoot{.Amount = experience}.WholeAmount(); xp >= _game.MaxXP)
            throw InvalidOperationException(Format(
                "player attempted to claim more xp (x{0}) for scripted game than was allowed (x{1})", xp, _game.MaxXP));
    }

private:
    bool Collect(const GeneratedLoot& loot) {
        if (_game.AllowedResourceLoot.Count() == 0) return false;
        if (loot.Type == LootType::PlayerExperience || loot.Type == LootType::LootContainer) return true;
        if (loot.Type != LootType::Resource || !_game.AllowedResourceLoot.Contains(loot.Proto.ProtoID())) return false;
        _collected.push_back(loot);
        return true;
    }

    const ProtoScriptedZidorGame& _game;
    Loot _collected;
};

// Rolls and checks all loot before granting any, because grants aren't undone if a check throws.
void PayOut(MetaSimulation& sim, const Ref<EndOfGameMessage>& message, const GameAwards& game,
            const Ref<ProtoScriptedZidorGame>& scriptedGame) {
    if (std::ssize(message->LootContainers) >= scriptedGame->MaxCollectibleContainers)
        throw InvalidOperationException(
            "player attempted to claim more collectible boxes for scripted game than was allowed");
    game.SetSource("campaign", false);
    const int32_t previousLevel = sim.Player()->Level();
    Allowance allowance(*scriptedGame);
    for (auto [place, loot] : message->ZidorLeaderboardAwards) allowance.Filter(loot);
    const Loot leaderboard = allowance.Collected();
    Dictionary<int32_t, MultiZidorReportData> awardsByCard;
    Loot awards = game.RollZidorAwards(awardsByCard);
    allowance.Filter(awards);
    for (Loot* loot : {&message->BoardLoot, &message->JackpotLoot, &message->RoomItemLoot}) allowance.Filter(*loot);

    RewardsReportGenerated report = game.NewReport();
    report.ZidorBonusAwards = std::move(awardsByCard);
    const Ref<Proto::BonusLootTableContext> bonus = game.NewBonusContext();
    bonus->LeaderboardLoot = leaderboard;
    bonus->ZidorAwardLoot = std::move(awards);
    bonus->AllLoot = allowance.Collected();
    report.BetTierBonusLoot = game.RollBetTierBonus(bonus);
    allowance.Filter(report.BetTierBonusLoot);
    bonus->BetTierBonusLoot = report.BetTierBonusLoot;
    bonus->AllLoot = allowance.Collected();
    report.EventLoot = game.RollEventLoot(bonus);
    allowance.Filter(report.EventLoot);
    allowance.Validate(*sim.ProtoResolver(), message->BoardLoot);

    game.GrantContainers();
    game.GrantFirstTimeLoot();
    report.LevelUpAwards = game.GrantLevelRewards(previousLevel);
    report.AllZidorLoot = allowance.Collected();
    GrantLoot(sim, report.AllZidorLoot, {.Celebration = false});
    sim.Publish(report);
    game.ReportRanks();
    if (const Ref<Adventures::AdventurePoint> point = sim.LastAdventurePointPlayed(); point && point->Proto())
        game.UpdateScoreboard(report.AllZidorLoot, cChannel, point->Proto()->ProtoName());
    sim.MarkScriptedGameComplete(scriptedGame);
}

} // namespace

void AwardLootScriptedGameCmd::Apply(MetaSimulation& sim) const {
    const auto& [room, sessionID, players] = EndOfGameMessage->RoomData;
    const int64_t ticket = EndOfGameMessage->Ticket;
    if (!room || !sim.HasPaidFor(ticket)) // AwardLootCmd settles unpaid rounds if they were hosted
        return QzLogger::LogWarning(cChannel, "Discarding end of game message for unknown session {0} ({1})", sessionID,
                                    room ? room->ProtoPath() : room.ToString());
    sim.EndGameSession(ticket, false);
    // Modifies a copy of the message, because the command still has to be sent to the server.
    const auto message = New<Sim::EndOfGameMessage>(*EndOfGameMessage);
    const Ref<ProtoScriptedZidorGame> scriptedGame = ProtoScriptedGame.Proto();
    const GameAwards game(sim, message, room.Proto(), scriptedGame);
    if (!scriptedGame->CompletionRequirement ||
        scriptedGame->CompletionRequirement->CheckRequirements(game.Context())) {
        PayOut(sim, message, game, scriptedGame);
    } else {
        RewardsReportGenerated emptyReport;
        emptyReport.EndOfGame = message;
        sim.Publish(emptyReport);
        sim.MarkScriptedGameNoLongerInProgress();
    }
    CleanUpAfterAwards(sim);
    AddUnopenedPrizeBoxesToPending(sim);
}

} // namespace Brackwen::Sim::Meta::Commands
