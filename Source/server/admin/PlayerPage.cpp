#include "server/admin/PlayerPage.h"

#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/Guild.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/FriendsList.h"
#include "game/player/Player.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "game/shared/MetaSharedKeys.h"
#include "server/admin/AdminForm.h"
#include "server/admin/AdminMail.h"

namespace Brackwen::Server {

using namespace AdminForm;
namespace IDs = HardCodedProtoIDs;

int32_t LevelOf(const MetaSimulation& sim) {
    const Ref<ProtoPlayer> proto = sim.Player()->Proto();
    return proto ? proto->GetLevelFromXP(sim.Player()->XP()) : 1;
}

static JsonObject TopLevel(const PlayerPage& page) {
    const MetaSimulation& sim = page.Sim;
    return Collection({{"Name", ReadOnlyText(sim.Player()->Name())},
                       {"QZID", ReadOnlyText(sim.Player()->QzID())},
                       {"Days", ReadOnlyNumber(sim.TotalDaysPlayed)},
                       {"Join", ReadOnlyText(sim.InitialSessionDate)},
                       {"Last", ReadOnlyText(sim.LatestSessionDate)}});
}

// Shown in rows for which the game has no data.
static constexpr const char* cUnknown = "TODO";

static JsonObject Info(const PlayerPage& page) {
    const MetaSimulation& sim = page.Sim;
    return Collection({{"Set Name", Action({{"Name", Text(sim.Player()->Name())}})},
                       {"Lang", ReadOnlyText(sim.Player()->Language)},
                       {"Paid", ReadOnlyText(cUnknown)},
                       {"Guild", ReadOnlyText("")},
                       {"Ignored", ReadOnlyText("")},
                       {"Client version", ReadOnlyText(sim.ClientVersion)},
                       {"Server version", ReadOnlyText(sim.ServerVersion)},
                       {"Backup", ReadOnlyText(cUnknown)}});
}

static JsonObject Currencies(const PlayerPage& page) {
    JsonObject entries;
    for (const auto& [protoID, resource] : *page.Sim.Resources()) {
        const Ref<Proto::ProtoResource> proto = resource->Proto();
        if (!proto || proto->Hide || proto->IsMaterial || proto->Deprecated || protoID == IDs::Resources::LP) continue;
        const int32_t max = proto->HardDefined() ? resource->StackHardLimit() : INT32_MAX;
        entries.Edit().Add(std::string(proto->ProtoName()), Number(resource->Current(), {.max = max}));
    }
    return Collection(entries);
}

static TimeSpan RemainingTime(const PlayerPage& page, const Ref<ProtoGlobalPowerup>& powerup) {
    const TimeSpan remainingAtExit = page.Sim.GlobalPowerups()->RemainingPowerupTime(powerup).ToTimeSpan();
    return std::max(TimeSpan::Zero, remainingAtExit - (page.Now - page.Sim.Now().ToDateTime()));
}

static JsonObject GlobalPowerups(const PlayerPage& page) {
    JsonObject entries;
    for (const Ref<ProtoGlobalPowerup>& powerup : page.Sim.GlobalPowerups()->GlobalPowerupProtos()) {
        const std::string name(powerup->ProtoName());
        entries.Edit().Add(name, Number(0)); // the hours to add; negative to subtract
        entries.Edit().Add(Format("{0}{1}", cRemainingTimePrefix, name), ReadOnlyText(RemainingTime(page, powerup)));
    }
    return Collection(entries);
}

static JsonObject Adventures(const PlayerPage& page) {
    JsonObject adventures;
    for (const Ref<Sim::Adventures::Adventure>& adventure : page.Sim.AdventureManager()->GetAdventures()) {
        const Ref<ProtoAdventure> proto = adventure->Proto();
        if (!proto) continue;
        JsonObject entries{{"Completed", Boolean(adventure->IsCompleted())},
                           {"Rewards Claimed", Boolean(adventure->RewardsClaimed)}};
        for (const Ref<Sim::Adventures::AdventurePoint>& point : adventure->GetPoints())
            entries.Edit().TryAdd(std::string(point->Proto()->ProtoName()),
                                  Collection({{"Attempts", Number(point->AttemptCount())},
                                              {"Fails", Number(point->FailedAttemptCount())},
                                              {"Successes", Number(point->CompletionCount())}}));
        // TryAdd, because live events may have started the same adventure twice.
        adventures.Edit().TryAdd(std::string(proto->ProtoName()), Collection(entries));
    }
    return Collection(adventures);
}

static JsonObject LoyaltyPoints(const PlayerPage& page) {
    const bool isAnonymous = page.Sim.Loyalty()->IsAnonymousAccount();
    const int32_t points =
        page.Views.ResolveView<CorvathPlayerLoyaltyExternalView>(MetaSharedKeys::CorvathPlayerLoyalty)->LoyaltyPoints;
    const Look look{.disabled = isAnonymous};
    return Collection({{"Has Corvath Account", Boolean(!isAnonymous, {.disabled = true})},
                       {"Game LP", ReadOnlyNumber(page.Sim.Resources()->LP()->Current())},
                       {"Corvath LP", Number(points, {.min = points}, {.disabled = true})},
                       {"Add Corvath LP", Action({{"Add Corvath LP", Number(0, {}, look)}}, look)}});
}

static JsonObject PlayerLevel(const PlayerPage& page) {
    const int32_t level = LevelOf(page.Sim);
    return Collection({{"Set Player Level", Action({{"Current Level", ReadOnlyNumber(level)},
                                                    {"New Level", Number(level, {.min = level})}})}});
}

static JsonObject Describe(const ScheduledEvent& event) {
    const auto flag = [](bool isSet) { return isSet ? "True" : "False"; };
    const Ref<ProtoScheduledEvent> proto = event.Proto();
    return {{"EventID", event.EventId()},
            {"WasActivated", flag(event.WasEverActive())},
            {"IsActive", flag(event.IsActive())},
            {"WasSkipped", flag(event.WasSkipped())},
            {"PopupShownCount", std::to_string(event.PopupShownCount())},
            {"StartTime", TextOf(event.StartTime())},
            {"EndTime", TextOf(event.EndTime())},
            {"ProtoRef", proto ? JsonValue(proto->ToSchedulingJson()).ToJson() : ""}};
}

static JsonObject LiveEvents(const EventScheduler& scheduler) {
    JsonObject events;
    for (const auto& [id, event] : scheduler.Events()) events.Set(id, Describe(*event));
    const auto idsOf = [](const auto& list) {
        std::vector<std::string> ids;
        for (const Ref<ScheduledEvent>& event : list) ids.push_back(event->EventId());
        return List(ids);
    };
    return {{"Events", events},
            {"UnseenActivatedEvents", idsOf(scheduler.UnseenActivatedEvents())},
            {"UnseenDeactivatedEvents", idsOf(scheduler.UnseenDeactivatedEvents())}};
}

static JsonObject Friends(const FriendsList& list) {
    std::vector<std::string> names;
    for (const FriendsList::Friend& each : list.Friends) names.push_back(each.Name);
    return Collection({{"Name", List(names)}});
}

static JsonObject Club(const Guild::GuildDescriptor& club) {
    return Collection({{"Name", Text(club.Name)},
                       {"LevelRequirement", Text(club.LevelRequirement)},
                       {"MemberCount", Text(std::to_string(club.MemberCount))},
                       {"GroupId", Text(club.GroupId)},
                       {"LeagueIndex", Text(std::to_string(club.LeagueIndex))},
                       {"LeaderId", Text(std::to_string(club.LeaderId))}});
}

static JsonObject ExtendedData(const PlayerPage& page) {
    JsonObject powerups;
    for (const Ref<ProtoGlobalPowerup>& powerup : page.Sim.GlobalPowerups()->GlobalPowerupProtos()) {
        const TimeSpan remaining = RemainingTime(page, powerup);
        powerups.Edit().Add(std::string(powerup->ProtoName()),
                            JsonObject{{"Name", powerup->ProtoName()},
                                       {"IsActive", remaining > TimeSpan::Zero ? "True" : "False"},
                                       {"RemainingPowerupTime", TextOf(remaining)}});
    }
    return {{"Event Scheduler", LiveEvents(*page.Sim.EventScheduler())},
            {"Friend List", Friends(*page.Sim.FriendsList())},
            {"Guild", Club(page.Sim.Guild()->Descriptor)},
            {"Global Powerups Game State", Collection(powerups)}};
}

static JsonObject DailyBonus(const PlayerPage& page) {
    const DailyRewards& rewards = *page.Sim.DailyRewards();
    const int32_t streak = rewards.IsStreakLost(page.Now) ? 0 : rewards.NumConsecutiveCollections;
    return Collection({{"Streak", Number(streak)}, {"NextCollectionTime", ReadOnlyText(rewards.NextCollectionTime())}});
}

static JsonObject Mail(const PlayerPage&) { return MailForm(false); }

JsonObject StateActions() {
    return Collection({{"Import Gamestate", Action({{"File Upload", Upload()}})}, {"Reset Gamestate", Action({})}});
}

void AddPlayerSections(JsonObject& sections, const PlayerPage& page) {
    static constexpr struct {
        const char* id;
        JsonObject (*write)(const PlayerPage& page);
    } cSections[] = {
        {"Top Level", &TopLevel},
        {"Info", &Info},
        {"Currencies", &Currencies},
        {"Global Powerups", &GlobalPowerups},
        {"Adventures", &Adventures},
        {"Wy Loyalty Points", &LoyaltyPoints},
        {"Player Level", &PlayerLevel},
        {"In-app Purchases (IAP)", &Purchases},
        {"Extended Data", &ExtendedData},
        {"Daily Bonus", &DailyBonus},
        {"Send Mail", &Mail},
    };
    for (const auto& [id, write] : cSections) sections.Set(id, write(page));
}

} // namespace Brackwen::Server
