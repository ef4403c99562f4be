// The part of MetaSimulation that starts a player's session.
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/GuildEvents.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/LootContainerManager.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/providers/LootAccumulator.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/BattlePass.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/ABMetaData.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "game/powerups/PowerupInventory.h"
#include "game/quests/QuestManager.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/FreePortal.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/stats/StatTracker.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/Shop.h"
#include "game/time/StableTimeManager.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/ZidorGameSession.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "simulation/time/ISynchronizedGameSystem.h"

namespace Brackwen::Sim::Meta {

static int64_t DayOf(DateTime time) { return (time - DateTime::UnixEpoch).ticks / TimeSpan::FromDays(1).ticks; }

void MetaSimulation::PreStartSession(DateTime soonToBeNow) {
    Process([&] {
        CleanUpDeadInstances();
        _lootAccumulator->UpdateLootProviders(soonToBeNow);
    });
}

void MetaSimulation::StartSession(const StartSessionOptions& options) {
    Process([&] {
        StaticDataHash = options.StaticDataHash;
        DynamicDataHash = options.DynamicDataHash;
        if (!_battlePassManager) SetBattlePassManager(New<class BattlePassManager>());
        if (!_zidorPassMetaData) SetZidorPass(New<ZidorPassMetaData>());
        if (!_abMetaData) SetAbMetaData(New<DCC::Shared::ABMetaData>());
        if (!_econEQMetaData) SetEconEQMetaData(New<class EconEQMetaData>());
        _adventureManager->StartSession();
        if (const auto misc = ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc))
            _slotsManager->ClearInvalidSlotsGames(misc->Minigames);
        _freePortal->StartSession();
        _portraitItemsInventory->StartSession();
        _resourceInventory->StartSession();
        _powerupInventory->StartSession();
        _lootContainerInventory->StartSession();
        _lootContainerManager->StartSession();
        _eventScheduler->StartSession();
        _econEQMetaData->StartSession();
        _tacticalOfferManager->StartSession(JsonValue(options.Data)["offers"]);
        _shop->StartSession();
        _questManager->StartSession();
        for (ZidorGameSession& session : _gameSessions)
            if (session.Ticket == 0) session.Ticket = TicketOfOldRound(session.SessionID);
        // If the player left during a scripted round, the round can't be resumed, so its costs are refunded.
        const auto isInProgress = [&](const auto& scripted) { return ScriptedGameIsInProgress(scripted.Proto()); };
        if (const ZidorGameSession* last = _gameSessions.empty() ? nullptr : &_gameSessions.back();
            last && !last->IsHosted && last->RoomProto &&
            std::ranges::any_of(last->RoomProto->ScriptedZidorGames, isInProgress))
            EndGameSession(last->Ticket, true);
        StartFTUESession();
        AddUnopenedPrizeBoxesToPending(*this);
        MarkScriptedGameNoLongerInProgress();

        const DateTime now = Now().ToDateTime();
        if (InitialSessionDate == DateTime()) InitialSessionDate = now;
        ++TotalSessionsPlayed;
        _stats->ReportStat({"ltv_sessions", 1});
        // Counts the days on which the player had a session, not the days in between.
        if (TotalDaysPlayed == 0 || DayOf(LatestSessionDate) < DayOf(now)) ++TotalDaysPlayed;
        LatestSessionDate = now;
        // Keeps the previous schedule if the backend's calendar was unavailable or the server's clock is wrong, because
        // a calendar for the wrong date would end all of the player's events.
        const bool isClockWrong = Now() - CommandTime() > SimTimeSpan(StableTimeManager::cUsualStandstill);
        if (const JsonValue schedule = JsonValue(options.Data)["schedule"]; schedule.Is<JsonArray>() && !isClockWrong)
            _eventScheduler->LoadEventSchedule(TimelineSchedule::FromJson(*ProtoResolver(), schedule));
        if (_player->IsNameSet()) Publish(PublishSocialPlayerEvent());
        if (_guild->PlayerIsMember())
            PublishGlobal(EventDispatcher(), Commands::GuildPublishSampleEvent{_guild->Descriptor});
    });
}

TimeSpan MetaSimulation::TimeSinceInstall() const { return Now().ToDateTime() - InitialSessionDate; }

int32_t MetaSimulation::DaysSinceInstall() const {
    return static_cast<int32_t>((LatestSessionDate - InitialSessionDate).ticks / TimeSpan::FromDays(1).ticks);
}

} // namespace Brackwen::Sim::Meta
