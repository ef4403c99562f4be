#include "server/admin/PlayerEdits.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loyalty/Loyalty.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "server/admin/AdminForm.h"
#include "server/admin/PlayerPage.h"

namespace Brackwen::Server {

namespace {

using AdminForm::NumberOrZero, AdminForm::RequireNumber;
namespace IDs = HardCodedProtoIDs;

struct Target {
    MetaSimulation& Sim;
    DateTime Now; // the time on the server; the simulation's time stopped when the player left
};

void EditInfo(const JsonObject& section, const Target& target) {
    std::string name;
    if (!Json::TryGetValue(section, {"Set Name", "Name"}, name)) return;
    target.Sim.Player()->SetName(name);
    target.Sim.Player()->NameReservationExpired = false;
}

void EditDailyBonus(const JsonObject& section, const Target& target) {
    const JsonValue* submitted = section.Find("Streak");
    const int32_t streak = submitted ? RequireNumber("Streak", *submitted) : 0; // an empty section resets it
    if (streak < 0) return;
    DailyRewards& rewards = *target.Sim.DailyRewards();
    rewards.NumConsecutiveCollections = streak;
    // If the old streak has expired, the player gets one more day to continue the new one.
    if (streak > 0 && rewards.IsStreakLost(target.Now)) rewards.LastCollectedTime = target.Now - TimeSpan::FromDays(1);
}

void EditCurrencies(const JsonObject& section, const Target& target) {
    ResourceInventory& resources = *target.Sim.Resources();
    for (const auto& [name, value] : section) {
        const int32_t amount = RequireNumber(name, value);
        const int32_t id = Proto::ProtoIDGen::FromPath(Format("{0}{1}", RESOURCES_PATH_PREFIX, name));
        // VIP points can only be added. GrantVIPPoints also reports them to the loyalty backend.
        if (name == "belwickPoints" || id == IDs::Resources::BelwickPoints) {
            const int32_t current = resources.At(IDs::Resources::BelwickPoints)->Current();
            if (amount > current) target.Sim.Loyalty()->GrantVIPPoints(amount - current);
            continue;
        }
        const Ref<Resource> resource = resources.Find(id);
        if (!resource)
            throw ArgumentException(
                Format("There is no resource '{0}'. Here, chips are called 'stamina', and diamonds 'gold'.", name));
        if (amount < 0)
            throw ArgumentException(
                Format("'{0}' can't become {1}: enter how many the player should have afterwards.", name, amount));
        const int32_t before = resource->Current();
        resource->SetStackCount(amount);
        resource->ReportCorrection(before, "admin_edit");
    }
    target.Sim.ZidorPass()->ReportPoints(); // the edits may include pass points, or the golden pass
}

void EditGlobalPowerups(const JsonObject& section, const Target& target) {
    GlobalPowerupManager& powerups = *target.Sim.GlobalPowerups();
    for (const auto& [name, value] : section) {
        if (name.starts_with(cRemainingTimePrefix)) continue;
        const auto powerup = target.Sim.ProtoResolver()->GetOrDefaultByID<ProtoGlobalPowerup>(
            Proto::ProtoIDGen::FromPath("global_powerups." + name));
        if (!powerup) throw ArgumentException(Format("There is no powerup '{0}'.", name));
        const int32_t hours = NumberOrZero(name, value);
        if (hours == 0) continue;
        if (constexpr int32_t cTenYears = 87'600; hours > cTenYears)
            throw ArgumentException(Format("'{0}' is in hours, and {1} are too many.", name, hours));
        const TimeSpan time = TimeSpan::FromHours(hours);
        if (hours < 0) {
            powerups.SubtractPowerupTimeAdmin(powerup, time);
            QzLogger::LogNormal("DLLExports", "Global Powerups subtract time : {0}", hours);
            continue;
        }
        // Compensates for the time since the player left. Otherwise, the added hours could expire before the player
        // returns.
        const TimeSpan away = target.Now - target.Sim.Now().ToDateTime();
        const TimeSpan left = powerups.RemainingPowerupTime(powerup).ToTimeSpan();
        powerups.AddPowerupTime(powerup, time + std::max(TimeSpan::Zero, away - left));
        QzLogger::LogNormal("DLLExports", "Global Powerups add time : {0}", hours);
    }
}

void EditLoyaltyPoints(const JsonObject& section, const Target& target) {
    static constexpr char cAdd[] = "Add Corvath LP"; // the id of both the button and its number field
    const JsonValue& action = section[cAdd];
    const int32_t amount = NumberOrZero(cAdd, action.Is<JsonObject>() ? action[cAdd] : action);
    if (amount < 0) throw ArgumentOutOfRangeException(cAdd);
    const auto reason = static_cast<int32_t>(WyCorvathPersistence::BalanceUpdateReason::GlpConversion);
    PublishGlobal(target.Sim.EventDispatcher(), UpdateCorvathPlayerLoyaltyEvent{static_cast<uint32_t>(amount), reason});
}

} // namespace

// Uses a debug command, because it also grants the rewards of the skipped levels.
static void RaiseLevel(int32_t wanted, const PlayerServices& player) {
    const MetaSimulation& sim = *player.Shared.MetaSim->Sim();
    const int32_t current = LevelOf(sim);
    if (wanted <= current) return;
    const auto command = New<Commands::DEBUG_GainPlayerLevelCmd>(wanted - current);
    const auto handler = player.Shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*command);
    if (!handler) throw InvalidOperationException("No ISimCommandHandler found for command 'DEBUG_GainPlayerLevelCmd'");
    handler->Handle(*command); // only logs failures
    if (LevelOf(sim) == current)
        throw InvalidOperationException(Format("The player can't be raised from level {0} to {1}", current, wanted));
}

void ApplyEdits(const JsonValue& submittedPage, const PlayerServices& player) {
    static constexpr struct {
        const char* id;
        void (*edit)(const JsonObject& section, const Target& target);
    } cSections[] = {
        {"Info", &EditInfo},
        {"Daily Bonus", &EditDailyBonus},
        {"Currencies", &EditCurrencies},
        {"Global Powerups", &EditGlobalPowerups},
        {"Wy Loyalty Points", &EditLoyaltyPoints},
    };
    MetaSimulation& sim = *player.Shared.MetaSim->Sim();
    sim.IsProcessingAdminInteraction = true; // allows commands that players can't use
    sim.Process([&] {
        for (const auto& [id, edit] : cSections)
            if (const auto* section = submittedPage[id].TryAs<JsonObject>())
                edit(*section, {sim, player.Shared.Time->CoordinatedNow()});
    });
    RaiseLevel(NumberOrZero("New Level", submittedPage["Player Level"]["Set Player Level"]["New Level"]), player);
}

} // namespace Brackwen::Server
