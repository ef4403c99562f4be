#include "game/zidor/meta/StartGame.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/clubs/Guild.h"
#include "game/commands/Refuse.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/EventLootTables.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/Player.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupMultipliers.h"
#include "game/resources/Payments.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/stats/StatTracker.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ZidorAwards.h"
#include "game/zidor/round/ZidorSimDTO.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(ParticipateZidorEvent, AdventurePoint, ZidorRoom)

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

namespace IDs = HardCodedProtoIDs;

void ZidorGameContext::Describe(DescriptionOf<ZidorGameContext>& type) {
    type.Base<MetaCommandContext>();
    type.Property("HasExistingGameRunning", &ZidorGameContext::HasExistingGameRunning);
}
bool ZidorGameContext::HasExistingGameRunning() const { return Sim()->PersistencyStore()->Contains(ZidorSimDTO::PID); }

QZ_COMMAND(StartZidorGameCmd, "meta_sim_commands.start_zidor_game", NumCards, BetLevel, BonusPowerupIndex, Powerups,
           Proto, AdventurePoint, Offline)

Ref<ZidorGameContext> StartZidorGameCmd::CreateContext(const Ref<MetaSimulation>& sim, const SharedViews&) const {
    return New<Context>(sim, *this);
}

static std::vector<Ref<PowerupsBundle>> GetRolledPowerups(const Ref<MetaSimulation>& sim,
                                                          const Ref<Adventures::AdventurePoint>& point,
                                                          const ProtoRef<ProtoZidorRoom>& proto, int32_t numCards) {
    const Ref<ZidorRoom>* room = point ? point->ActiveZidorRooms.Find(proto) : nullptr;
    if (!room) return {};
    return (*room)->RoomPowerups->GetPowerupsBundles(numCards, proto->GetPowerupsSplitByCard(sim));
}

bool HasPowerups(const Ref<MetaSimulation>& sim, const Ref<Adventures::AdventurePoint>& point,
                 const ProtoRef<ProtoZidorRoom>& room, int32_t numCards,
                 const Array<ProtoRef<ProtoPowerup>>& powerups) {
    if (powerups.empty()) return true;
    const auto misc = sim->ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(IDs::Misc);
    if (misc && misc->PreselectedPowerups == powerups) return true;
    return std::ranges::any_of(GetRolledPowerups(sim, point, room, numCards),
                               [&](const Ref<PowerupsBundle>& bundle) { return bundle->Powerups == powerups; });
}

// Checks everything that the client displays as locked, because a manipulated client could send the command anyway.
std::string_view StartZidorGameCmd::GetLockReason() const {
    Adventures::AdventurePoint& point = *AdventurePoint.Instance();
    const Ref<ProtoZidorRoom> room = Proto.Proto();
    if (!point.IsOpen() || !point.ActiveZidorRooms.Contains(Proto)) return "The room isn't open in this casino";
    if (!room->UnlockRequirement->CheckRequirements(New<UnlockableRoomContext>(RefTo(&point))))
        return "The player hasn't unlocked this room";
    if (!std::ranges::count(point.GetUnlockedBetLevels(room), BetLevel.Proto()))
        return "The player hasn't unlocked this bet";
    if (point.GetNumberOfCardsSafe(NumCards, room) == 0) return "The player can't play that many cards";
    return {};
}

// StartGameSessionCmd charges for the round that is recorded here, so its room, bet and cards must be valid.
bool StartZidorGameCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    if (!Proto) return Refuse(failed, "There is no such room");
    if (!std::ranges::count(Proto->BetLevels, BetLevel) || !BetLevel)
        return Refuse(failed, Format("Bet level '{0}' doesn't belong to room '{1}'", BetLevel, Proto));
    if (const std::string_view lock = GetLockReason(); !lock.empty()) return Refuse(failed, lock);
    if (!HasPowerups(context.Sim(), AdventurePoint.Instance(), Proto, NumCards, Powerups))
        return Refuse(failed, "The player doesn't have these powerups");
    return true;
}

static bool IsActive(MetaSimulation& sim, int32_t globalPowerupID) {
    const auto powerup = sim.ProtoResolver()->GetOrDefaultByID<ProtoGlobalPowerup>(globalPowerupID);
    return powerup && sim.GlobalPowerups()->IsPowerupActive(powerup);
}

// Adds the effects of live events to the round.
static void AddEvents(MetaSimulation& sim, ZidorSimDTO& round) {
    const EventScheduler& events = *sim.EventScheduler();
    round.UnlockedZidorPass = sim.ZidorPass()->UnlockedFeature();
    for (const ProtoRef<ProtoScheduledEvent>& event : events.GetActiveEventProtos())
        round.ActiveEventProtos.push_back(event);
    round.PowerupMultipliers = GetPowerupMultipliers(RefTo(&sim), round.Proto, *round.BetLevel.Proto());
    round.CurrentEventCollection = events.GetActiveEventCollection();
    round.CurrentBonusRoundCollection = events.GetActiveBonusRoundCollection();
    round.IsBonusRoundActive = events.GetActiveBonusRoundEvent() != nullptr;
}

Ref<ZidorSimDTO> StartZidorGameCmd::MakeRound(const Ref<MetaSimulation>& sim) const {
    const auto round = New<ZidorSimDTO>();
    round->ExternalIDs = sim->SharedExternalIDs();
    round->Ticket = sim->NewTicket();
    round->IsHosted = !Offline;
    round->SimSeed = sim->Random()->Long(); // the only random number that this command may use
    round->NumCardsToPlay = NumCards;
    round->BetLevel = BetLevel;
    round->BonusPowerupIndex = BonusPowerupIndex;
    round->Powerups = Powerups;
    round->Proto = Proto;
    AddEvents(*sim, *round);
    round->AdventurePointProto = AdventurePoint.Instance()->Proto();
    round->AdventurePointStars = AdventurePoint.Instance()->Stars;

    const auto tables =
        sim->EventLootTables.For(New<Proto::EventLootTableRequirementContext>(sim, Proto.Proto(), BetLevel.Proto()));
    round->EventLootTables.assign(tables.begin(), tables.end());
    const auto roundels = sim->ZidorRoundels.For(New<ZidorRoundelRequirementContext>(sim, Proto.Proto()));
    round->ZidorRoundels.assign(roundels.begin(), roundels.end());

    round->DaubHintsActive = IsActive(*sim, IDs::GlobalPowerups::DaubHints);
    round->AutoDaubActive = IsActive(*sim, IDs::GlobalPowerups::AutoDaub);
    round->EventBoostActive = IsActive(*sim, IDs::GlobalPowerups::EventBoost);
    round->PassPointBoostActive = IsActive(*sim, IDs::GlobalPowerups::PassPointBoost);
    if (const StatTracker::StatItem* games = sim->Stats()->Stats().Find("play_zidor"))
        round->PlayedGames = games->Value;
    round->PlayerLevel = sim->Player()->Level();
    round->IsInValidGuild = sim->Guild()->PlayerIsMember();
    const auto misc = sim->ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(IDs::Misc);
    round->IsClubZidorEnabled = misc && !ProtoMiscellaneous::IsMet(misc->ClubZidorLocked, sim);
    return round;
}

void StartZidorGameCmd::Apply(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    const Ref<Adventures::AdventurePoint>& point = AdventurePoint.Instance();
    const Ref<ZidorSimDTO> round = MakeRound(sim);
    sim->PersistencyStore()->Drop(ZidorSimDTO::PID); // an interrupted start may have left an older round
    sim->PersistencyStore()->Save<ZidorSimDTO>(ZidorSimDTO::PID, round, PersistenceFlags::SessionData);

    sim->SetLastAdventurePointPlayed(point);
    point->AddAttempt(1);
    point->AddAttemptCompletion(1);
    sim->Publish(ParticipateZidorEvent{point, Proto.Proto()});
    if (Offline) return;
    const auto serializeWithSeed = [round](int64_t seed) {
        const auto hosted = New<ZidorSimDTO>(*round);
        hosted->SimSeed = seed;
        return Serialization::SerializationUtil::SerializeToBase64(hosted);
    };
    sim->Publish(Vintrel::Sim::RequestMatchmakingEvent{Proto, serializeWithSeed});
}

StartGameSessionContext::StartGameSessionContext(const Ref<MetaSimulation>& sim, const SimCommand& command)
    : Command(RefTo(const_cast<SimCommand*>(&command))), _sim(sim) {
    sim->PersistencyStore()->TryLoad<ZidorSimDTO>(ZidorSimDTO::PID, PersistentLoadOp::ReadOnly, _round);
}
StartGameSessionContext::~StartGameSessionContext() = default;
void StartGameSessionContext::Describe(DescriptionOf<StartGameSessionContext>& type) {
    type.Implements<IZidorCostContext>().Field("Command", &StartGameSessionContext::Command);
    type.Property("Proto", &StartGameSessionContext::Proto);
}
Ref<ProtoZidorRoom> StartGameSessionContext::Proto() const { return _round ? _round->Proto.Proto() : nullptr; }
int32_t StartGameSessionContext::CardAmount() const { return _round ? _round->NumCardsToPlay : 0; }
Ref<ProtoZidorBetLevel> StartGameSessionContext::BetLevel() const {
    return _round ? _round->BetLevel.Proto() : nullptr;
}

QZ_COMMAND(StartGameSessionCmd, "meta_sim_commands.start_game_session", SessionID)

Ref<StartGameSessionContext> StartGameSessionCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                const SharedViews&) const {
    return New<Context>(sim, *this);
}

bool StartGameSessionCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    static constexpr size_t cMaxIDLength = 200; // the player's state keeps the id until the round is settled
    if (SessionID.size() > cMaxIDLength) return Refuse(failed, "The session's id is too long");
    const Ref<ZidorSimDTO>& round = context.Round();
    if (!round || !round->Proto) return Refuse(failed, "No round was started");
    const Ref<MetaSimulation> sim = context.Sim();
    if (sim->HasPaidFor(round->Ticket)) return Refuse(failed, "The round has been paid for already");
    if (sim->IsSettled(round->Ticket)) return Refuse(failed, "The round is over");
    return HasPowerups(sim, sim->LastAdventurePointPlayed(), round->Proto, round->NumCardsToPlay, round->Powerups) ||
           Refuse(failed, "The powerups have been used in another round");
}

static void SetTelemetrySource(MetaSimulation& sim, const ProtoRef<ProtoZidorRoom>& room) {
    sim.Publish(SetSourceSinkFieldsEvent{
        .Cat01 = "pve", .Cat02 = "campaign", .Name = std::string(room->ProtoName()), .Instance = room.ProtoID()});
}

static void CountRound(MetaSimulation& sim, const ZidorGameSession& session) {
    const Ref<ProtoZidorRoom> room = session.RoomProto.Proto();
    const bool isSingle = room->RoomType == ProtoZidorRoom::ERoomType::Single;
    const auto report = [&](const char* stat) {
        sim.Stats()->ReportStat({stat, 1, eStatReport::Add, isSingle ? eStatSource::Single : eStatSource::Classic});
    };
    report("play_zidor");
    report("ltv_play_zidor");
    if (session.BetLevel == room->BetLevels.back()) report("ltv_play_zidor_max_bet");
}

// Begins a round that has just been paid for: consumes the player's powerups, and updates the statistics.
static void BeginPaidRound(const Ref<MetaSimulation>& sim, ZidorGameSession session,
                           const std::vector<SpendableAndAmount>& costs) {
    const ProtoRef<ProtoZidorRoom>& room = session.RoomProto;
    if (const auto point = FindAdventurePointOf(*sim, room)) {
        session.Powerups = GetRolledPowerups(sim, point, room, session.NumCards);
        point->ClearPowerupsBundles(room, session.NumCards);
    }
    sim->StartGameSession(session, costs);
    CountRound(*sim, session);
}

bool PayForGameSession(const Ref<MetaSimulation>& sim, const ZidorGameSession& session) {
    const auto costs = session.RoomProto->CostToPlay->GetCosts(
        New<Proto::ZidorCostContext>(session.NumCards, session.BetLevel.Proto(), sim));
    if (!CanSpend(costs)) return false;
    SetTelemetrySource(*sim, session.RoomProto);
    Pay(*sim, costs);
    BeginPaidRound(sim, session, costs);
    return true;
}

void StartGameSessionCmd::PreExecute(Context& context) const { SetTelemetrySource(*context.Sim(), context.Proto()); }

void StartGameSessionCmd::Apply(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    const ZidorSimDTO& round = *context.Round();
    BeginPaidRound(sim,
                   {.Ticket = round.Ticket,
                    .SessionID = SessionID,
                    .RoomProto = round.Proto,
                    .BetLevel = round.BetLevel,
                    .NumCards = round.NumCardsToPlay,
                    .IsHosted = round.IsHosted},
                   context.SpentCosts);
    const auto getSecondsLeft = [&](int32_t globalPowerupID) {
        const auto powerup = sim->ProtoResolver()->GetOrDefaultByID<ProtoGlobalPowerup>(globalPowerupID);
        const TimeSpan left = powerup ? sim->GlobalPowerups()->RemainingPowerupTime(powerup).ToTimeSpan() : TimeSpan();
        return static_cast<int32_t>(left.ticks / TimeSpan::cTicksPerSecond);
    };
    BrackwenTelemetry::Emit(sim->TelemetryReceiver(), TelemetryType::ZidorGameStart,
                            {{"room_id", SessionID},
                             {"auto_hint", getSecondsLeft(IDs::GlobalPowerups::DaubHints)},
                             {"event_boost", getSecondsLeft(IDs::GlobalPowerups::EventBoost)},
                             {"pass_point_boost", getSecondsLeft(IDs::GlobalPowerups::PassPointBoost)}});
}

QZ_COMMAND(EndZidorGameCmd, "meta_sim_commands.end_zidor_game")
Ref<ZidorGameContext> EndZidorGameCmd::CreateContext(const Ref<MetaSimulation>& sim, const SharedViews&) const {
    return New<Context>(sim, *this);
}
void EndZidorGameCmd::Apply(Context& context) const {
    context.Sim()->PersistencyStore()->Drop(ZidorSimDTO::PID);
    context.Sim()->Publish(EndZidorGameEvent());
}

} // namespace Brackwen::Sim::Meta::Commands
