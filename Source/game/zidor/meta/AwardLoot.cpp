#include "game/zidor/meta/AwardLoot.h"

#include "content/IProtoResolver.h"
#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/BonusRoundReport.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/Reward.h"
#include "game/messages/ServerMessages.h"
#include "game/player/Player.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/stats/StatTracker.h"
#include "game/telemetry/DebugEvent.h"
#include "game/zidor/content/LinkedContent.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameAwards.h"
#include "game/zidor/meta/StartGame.h"
#include "game/zidor/round/PowerupManager.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim::Meta::Commands {

using Loot = GameAwards::Loot;

static constexpr std::string_view cLogChannel = "AwardLootCmd";
static constexpr const char* cUnplayedRounds = "daily_unplayed_rounds";

static std::string MessageBoxOf(MetaSimulation& sim) { return Format("zidor_game_results:{0}", sim.Player()->QzID()); }

// Deserializes a message. If that fails, the round's result is unknown, so the message is marked as Discarded and the
// bet is refunded.
static Ref<EndOfGameMessage> Read(const MessageSharedView& sent, const MetaSimulation& sim) {
    Ref<EndOfGameMessage> message;
    try {
        const auto cache = Serialization::TypeHandler::Cache::Global()->CreateCache();
        TryRegisterLoad(*cache, sim.ProtoResolver());
        Serialization::SerializationContext context(cache);
        message = Serialization::SerializationUtil::DeserializeFromBase64<Ref<EndOfGameMessage>>(
            Json::GetValue<std::string>(sent.Data, "base64_payload"), context);
        if (!message) throw InvalidOperationException("There is no message");
    } catch (...) {
        QzLogger::LogWarning(cLogChannel, "Discarding {0} not at current version\n{1}", "EndOfGameMessage",
                             std::current_exception());
        message = New<EndOfGameMessage>();
        message->Discarded = true;
        message->RoomData.SessionID = Json::GetValue<std::string>(sent.Data, "session_id");
        message->Ticket = sim.TicketOf(message->RoomData.SessionID);
    }
    if (message->Ticket == 0) message->Ticket = TicketOfOldRound(message->RoomData.SessionID);
    message->MessageID = sent.ID;
    return message;
}

AwardLootContext::AwardLootContext(const Ref<MetaSimulation>& sim, const SimCommand& command,
                                   const SharedViews& fetched)
    : MetaCommandContext(sim, command) {
    const Ref<Object>* view = fetched.Find(&MetaSharedKeys::AllMessages);
    if (!view) return;
    for (const MessageSharedView& message : view->Cast<MessagesSharedView>()->Messages)
        EndOfGameMessages.push_back(Read(message, *sim));
}
void AwardLootContext::Describe(DescriptionOf<AwardLootContext>& type) {
    type.Base<MetaCommandContext>().Field("EndOfGameMessages", &AwardLootContext::EndOfGameMessages);
}

QZ_COMMAND(AwardLootCmd, "meta_sim_commands.award_loot")

FetchRequests AwardLootCmd::MakeFetchRequests(const Ref<Simulation>& sim) const {
    return {New<MessagesFetchRequest>(MessageBoxOf(*sim.Cast<MetaSimulation>()))};
}
Ref<AwardLootContext> AwardLootCmd::CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const {
    return New<Context>(sim, *this, fetched);
}

void AwardLootCmd::PreExecute(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    const int64_t random = sim->Random()->PeekCurrent();
    const std::string state = Format("====== CheckAwardLootCommand: PreExecute: {0} RandomSeed {1} RandomHashCode {2} "
                                     "Chip: {3} message {4}",
                                     sim->GetStateHash(), random, static_cast<int32_t>(random ^ (random >> 32)),
                                     sim->Resources()->Chips(), context.EndOfGameMessages.size());
    QzLogger::LogNormal("AwardLootCommandHandler", "[Server] {0}", state);
    sim->Publish(DebugEvent{"[Client] " + state, sim->Player()->QzID()});
}

namespace {

// The multipliers for experience and resources. Each starts at 1, and increases by 1 for each of the round's powerups
// that multiply it. The bonus for a quad powerball then multiplies both.
class Multipliers {
public:
    explicit Multipliers(const EndOfGameMessage& message) {
        using Vintrel::Sim::ZidorSim::PowerupManager;
        for (const ProtoRef<ProtoPowerup>& powerup : message.LootModifiers) {
            if (!powerup) continue;
            const auto multiplies = PowerupManager::KindOf(powerup->Behavior).multiplies;
            if (multiplies == LootType::PlayerExperience) _experience += 1;
            if (multiplies == LootType::Resource) _resources += 1;
        }
        if (!message.ReceivedQuadPowerballBonus) return;
        _experience *= message.QuadPowerballBonusAmount;
        _resources *= message.QuadPowerballBonusAmount;
    }

    FixedPointNumber Resources() const noexcept { return _resources; }
    void Apply(Loot& loot) const {
        for (GeneratedLoot& each : loot) {
            if (each.Type == LootType::PlayerExperience) each.Amount *= _experience;
            if (each.Type == LootType::Resource) each.Amount *= _resources;
        }
    }

private:
    FixedPointNumber _experience = FixedPointNumber::One, _resources = FixedPointNumber::One;
};

// Reports the stickers that count towards a live event's bonus round, and the share of the bet set aside for it.
void ReportBonusRound(MetaSimulation& sim, const EndOfGameMessage& message) {
    const auto collection = TryResolve(RefTo(&sim), message.BonusRoundEventCollection);
    const auto betLevel = TryResolve(RefTo(&sim), message.BetLevel);
    if (message.RoomItemLoot.empty() || !collection || !collection->BonusRoundData || !betLevel) return;
    const FixedPointNumber bet(int64_t{message.NumberOfCards} * betLevel->BetAmount);
    sim.Publish(BonusRoundGameEvent::Of(sim, message.RoomItemLoot, collection,
                                        bet * collection->BonusRoundData->AddPercentBetChip));
}

// Returns whether the player may have another exception today: a round that stays unpaid, or whose powerups can't be
// checked. Exceptions are limited, because players could cause them on purpose.
bool HasExceptionsLeft(MetaSimulation& sim) {
    static constexpr int32_t cMaxADay = 10;
    const StatTracker::StatItem* today = sim.Stats()->Stats().Find(cUnplayedRounds);
    return !today || today->Value < cMaxADay;
}

// Returns whether the round may stay unpaid. If it has no daubs, the connection was probably lost while the player was
// joining. But players could also join to see whether they would win, and then leave, so HasExceptionsLeft limits the
// number of these rounds.
bool MayStayUnpaid(MetaSimulation& sim, const EndOfGameMessage& message) {
    return message.NumberOfDaubs == 0 && HasExceptionsLeft(sim);
}

// Returns whether the player was in the round, and still has to pay for it.
bool OwesPrice(MetaSimulation& sim, const EndOfGameMessage& message) {
    return message.Connected && !sim.HasPaidFor(message.Ticket) && !MayStayUnpaid(sim, message) &&
           TryResolve(RefTo(&sim), message.RoomData.RoomProto) && TryResolve(RefTo(&sim), message.BetLevel);
}

void GrantAwards(MetaSimulation& sim, const Ref<EndOfGameMessage>& message, const ProtoRef<ProtoZidorRoom>& room) {
    const GameAwards game(sim, message, room.Proto());
    game.SetSource("campaign", false);
    const Multipliers multipliers(*message);
    const int32_t previousLevel = sim.Player()->Level();
    RewardsReportGenerated report = game.NewReport();
    report.ResourceMultiplier = multipliers.Resources();
    Loot& all = report.AllZidorLoot;
    const auto grant = [&](const Loot& loot) {
        GrantLoot(sim, loot, {.Celebration = false});
        all.insert(all.end(), loot.begin(), loot.end());
    };
    const auto grantMultiplied = [&](Loot loot) {
        multipliers.Apply(loot);
        grant(loot);
    };

    game.WithSource("campaign_bonus_leaderboard", [&] {
        for (const auto& [place, loot] : message->ZidorLeaderboardAwards) grantMultiplied(loot);
    });
    const Ref<Proto::BonusLootTableContext> bonus = game.NewBonusContext();
    bonus->LeaderboardLoot = all;
    game.WithSource("campaign_bonus", [&] {
        bonus->ZidorAwardLoot = game.RollZidorAwards(report.ZidorBonusAwards);
        grantMultiplied(bonus->ZidorAwardLoot);
    });
    game.WithSource("campaign_bonus_pickup", [&] { grantMultiplied(message->BoardLoot); });
    game.GrantContainers([&](Loot& loot) { multipliers.Apply(loot); });
    game.WithSource("campaign_bonus_jackpots", [&] {
        if (!message->JackpotLoot.empty()) grant(message->JackpotLoot);
    });
    game.WithSource("campaign_bonus_room_items", [&] { grantMultiplied(message->RoomItemLoot); });

    bonus->AllLoot = all;
    game.WithSource("campaign_bonus_bet_tier", [&] {
        report.BetTierBonusLoot = game.RollBetTierBonus(bonus);
        if (!report.BetTierBonusLoot.empty()) grant(report.BetTierBonusLoot);
    });
    bonus->BetTierBonusLoot = report.BetTierBonusLoot;
    bonus->AllLoot = all;
    game.WithSource("campaign_bonus_event", [&] { grant(report.EventLoot = game.RollEventLoot(bonus)); });

    game.GrantFirstTimeLoot();
    report.LevelUpAwards = game.GrantLevelRewards(previousLevel);
    game.ReportRanks();
    game.UpdateScoreboard(all, cLogChannel, room->ProtoName());
    sim.Publish(report);
    ReportBonusRound(sim, *message);
}

// Settles the round, unless it is already settled. Returns false if the player can't afford the round's price yet.
bool Settle(const Ref<MetaSimulation>& sim, const Ref<EndOfGameMessage>& message) {
    if (sim->IsSettled(message->Ticket)) return true;
    const ProtoRef<ProtoZidorRoom> room = TryResolve(sim, message->RoomData.RoomProto);
    const std::string& sessionID = message->RoomData.SessionID;
    const bool isPlayed = message->Connected && room; // a content patch may have removed the room
    bool hasPowerups = true;                          // false if they were used in another round
    bool isRoomClosed = false;                        // the room has closed, so the powerups can't be checked
    if (OwesPrice(*sim, *message)) {
        const int32_t numCards = message->NumberOfCards;
        const auto point = FindAdventurePointOf(*sim, room);
        hasPowerups = HasPowerups(sim, point, room, numCards, message->Powerups);
        isRoomClosed = !hasPowerups && !point && HasExceptionsLeft(*sim);
        if (!PayForGameSession(sim, {.Ticket = message->Ticket,
                                     .SessionID = sessionID,
                                     .RoomProto = room,
                                     .BetLevel = TryResolve(sim, message->BetLevel),
                                     .NumCards = numCards,
                                     .IsHosted = true}))
            return false;
    }
    const bool isPaid = sim->EndGameSession(message->Ticket, !isPlayed);
    if (!isPlayed && isPaid) sim->Publish(RoundRefundedEvent{sessionID});
    if (isPlayed && (!isPaid || isRoomClosed)) sim->Stats()->ReportStat({cUnplayedRounds, 1});
    if (isPlayed && isPaid && (hasPowerups || isRoomClosed)) GrantAwards(*sim, message, room);
    return true;
}

} // namespace

void AwardLootCmd::Apply(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    if (context.EndOfGameMessages.empty())
        return QzLogger::LogWarning(cLogChannel, "No messages found to process, can't award loot");
    std::vector<std::string> settled;
    const auto settle = [&](const Ref<EndOfGameMessage>& message) {
        // If a round can't be settled, the others must still be settled.
        try {
            if (!Settle(sim, message)) return;
        } catch (...) {
            QzLogger::LogError(cLogChannel, "Failed to award the round {0}: {1}", message->RoomData.SessionID,
                               std::current_exception());
        }
        settled.push_back(message->MessageID);
    };
    // Settles unpaid rounds last, so that the player can pay for them with the winnings of the other rounds.
    std::vector<Ref<EndOfGameMessage>> debts;
    for (const Ref<EndOfGameMessage>& message : context.EndOfGameMessages)
        if (OwesPrice(*sim, *message))
            debts.push_back(message);
        else
            settle(message);
    std::ranges::for_each(debts, settle);
    // Drops the results, so that a repeated command finds none until the server has fetched them again.
    sim->PersistencyStore()->Drop(MetaSharedKeys::AllMessages.PersistenceID());
    sim->Publish(CheckStickerBookCompleteEvent());
    if (!settled.empty()) sim->Publish(RequestDeleteMessages{MessageBoxOf(*sim), std::move(settled)});
    CleanUpAfterAwards(*sim);
    AddUnopenedPrizeBoxesToPending(*sim);
}

} // namespace Brackwen::Sim::Meta::Commands
