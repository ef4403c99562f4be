#include "game/zidor/meta/GameChoices.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/Reward.h"
#include "game/resources/ResourceInventory.h"
#include "game/stats/StatTracker.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim::Meta::Commands {

namespace IDs = HardCodedProtoIDs;

QZ_RECORD(NotEnoughResourcesEvent, Resource, AmountNeeded, AmountOwned)
QZ_RECORD(NotEnoughResourceForPreviousBetEvent)
QZ_RECORD(FourCardsNoDaubHintEvent, Resource, AmountNeeded, AmountOwned)

QZ_COMMAND(RoomSelectedCmd, "meta_sim_commands.room_selected", Room)
void RoomSelectedCmd::Apply(MetaSimulation& sim) const { sim.LastSelectedRoom = Room; }

QZ_COMMAND(SetPreviousBetLevelCmd, "meta_sim_commands.set_previous_bet_level", AdventurePoint, BetLevel)
void SetPreviousBetLevelCmd::Apply(MetaSimulation&) const {
    if (AdventurePoint.Instance()) AdventurePoint.Instance()->PreviousBetLevel = BetLevel;
}

QZ_COMMAND(PlayerSelectedZidorCardsCmd, "meta_sim_commands.player_selected_zidor_cards", CasinoName, NumCards, BetLevel,
           IsMaxBet, Jackpot)
void PlayerSelectedZidorCardsCmd::Apply(MetaSimulation& sim) const {
    Ref<LinkIdManager> links;
    if (!sim.PersistencyStore()->TryLoad<LinkIdManager>(LinkIdManager::PID(), links)) {
        links = New<LinkIdManager>();
        sim.PersistencyStore()->Save<LinkIdManager>(LinkIdManager::PID(), links);
    }
    links->LockLinkId(sim);
    BrackwenTelemetry::Emit(sim.TelemetryReceiver(), TelemetryType::ZidorGameCardSelection,
                            {{"casino_name", CasinoName},
                             {"number_of_cards", NumCards},
                             {"bet_amount", BetLevel ? BetLevel->BetAmount : 0},
                             {"max_bet", IsMaxBet},
                             {"progressive_jackpot_amount", Jackpot}});
}

QZ_COMMAND(MarkScriptedGameInProgressCmd, "meta_sim_commands.mark_scripted_game_in_progress", ProtoScriptedGame)
void MarkScriptedGameInProgressCmd::Apply(MetaSimulation& sim) const {
    sim.MarkScriptedGameInProgress(ProtoScriptedGame);
}

// Returns whether the player can't afford the most expensive round. Players who lack chips get cheap offers, so the
// client can't be trusted to report this.
static bool LacksChipsForSomeRound(MetaSimulation& sim) {
    int32_t highestPrice = 0;
    for (const Ref<Adventures::Adventure>& adventure : sim.AdventureManager()->GetAdventures())
        for (const Ref<Adventures::AdventurePoint>& point : adventure->GetPoints())
            for (const auto& [room, state] : point->ActiveZidorRooms)
                if (point->IsOpen() && room)
                    for (const Ref<Proto::CardAmountOption>& option : room->CardAmountsAvailable)
                        highestPrice = std::max(highestPrice, option->Amount * point->GetMaxBetAmount(room.Proto()));
    return sim.Resources()->Chips()->Current() < highestPrice;
}

QZ_COMMAND(NotEnoughResourcesCmd, "meta_sim_commands.not_enough_resources", ResourceID, AmmountNeeded)
void NotEnoughResourcesCmd::Apply(MetaSimulation& sim) const {
    const Ref<Resource> resource = sim.Resources()->Find(ResourceID);
    if (!resource || resource->Current() >= AmmountNeeded) return;
    if (resource == sim.Resources()->Chips() && !LacksChipsForSomeRound(sim)) return;
    sim.Publish(NotEnoughResourcesEvent{resource->Proto(), AmmountNeeded, resource->Current()});
}

QZ_COMMAND(NotEnoughResourceForPreviousBetCmd, "meta_sim_commands.not_enough_resource_for_previous_bet")
void NotEnoughResourceForPreviousBetCmd::Apply(MetaSimulation& sim) const {
    if (LacksChipsForSomeRound(sim)) sim.Publish(NotEnoughResourceForPreviousBetEvent());
}

QZ_COMMAND(FourCardsNoDaubHintCmd, "meta_sim_commands.four_cards_no_daub_hint")
void FourCardsNoDaubHintCmd::Apply(MetaSimulation& sim) const { sim.Publish(FourCardsNoDaubHintEvent()); }

QZ_COMMAND(GiveOutOfChipsConsolationCmd, "meta_sim_commands.award_out_of_chips_consolation")
void GiveOutOfChipsConsolationCmd::Apply(MetaSimulation& sim) const {
    GrantLoot(sim,
              {{.Type = LootType::Resource,
                .Proto = sim.Resources()->Chips()->Proto(),
                .Amount = FixedPointNumber(sim.EligibleConsolationOfferAmount())}},
              {.Celebration = false});
    sim.Stats()->ReportStat({"daily_consolations", 1});
}

QZ_COMMAND(DEBUG_MidGameStateCmd, "meta_sim_commands.DEBUG_mid_game_state", StateDefinition)
void DEBUG_MidGameStateCmd::Apply(MetaSimulation& sim) const {
    Ref<ProtoStateDefinitions> state = StateDefinition.Proto();
    if (!state) state = sim.ProtoResolver()->GetByID<ProtoStateDefinitions>(IDs::StateDefinitions::Lvl20);
    sim.Resources()->Clear();
    if (state->LootTable) ClaimLoot(sim, RollLoot(*state->LootTable, New<LootMetaSimContext>(RefTo(&sim))));
    AdventureManager& adventures = *sim.AdventureManager();
    adventures.DEBUG_UnlockAdventures(state->ActiveAdventures);
    adventures.DEBUG_CompleteAdventures(state->CompletedAdventures);
    adventures.DEBUG_CompleteAdventurePoints(state->CompletedAdventurePoints);
    sim.EndAllFTUESteps();
}

} // namespace Brackwen::Sim::Meta::Commands
