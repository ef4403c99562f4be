#pragma once
// Collects everything that the player received for a round of bingo, for the client's awards screens.
//
//     RewardsReport report(sessionID, sim->EventDispatcher()); // create it before the command that awards the round
//     …
//     if (report.IsValid) Show(report.Awards.BoardAwards);
#include "core/events/Subscriber.h"
#include "game/loot/LootEvents.h"
#include "game/zidor/EndOfGameMessage.h"

namespace Brackwen::Sim::Proto {
class ProtoPowerup;
}

namespace Brackwen::Sim::Meta {

namespace Commands {

struct MultiZidorReportData {
    int32_t NumBingos = 0;
    std::vector<GeneratedLoot> Loots;

    static void Describe(DescriptionOf<MultiZidorReportData>& type);
};

// Published when the awards of a round have been granted.
struct RewardsReportGenerated {
    using Loot = std::vector<GeneratedLoot>;

    Dictionary<int32_t, Loot> ZidorLeaderboardAwards; // by rank
    Dictionary<int32_t, MultiZidorReportData> ZidorBonusAwards;
    Loot BoardAwards;
    std::vector<Loot> LootContainers;
    std::vector<ProtoRef<ProtoPowerup>> LootModifiers;
    Loot LevelUpAwards, EventLoot, BetTierBonusLoot, JackpotLoot, RoomItemLoot;
    Loot AllZidorLoot; // all of the above except LootContainers and LevelUpAwards, with multipliers applied
    // The multiplier for resources. It comes from powerups and the bonus for four powerballs, and doesn't apply to
    // EventLoot, BetTierBonusLoot or JackpotLoot.
    FixedPointNumber ResourceMultiplier = FixedPointNumber::One;
    Ref<EndOfGameMessage> EndOfGame;

    Loot Multiplied(Loot loot) const; // returns the loot with its resources multiplied by ResourceMultiplier
    bool ReceivedQuadPowerballBonus() const { return EndOfGame && EndOfGame->ReceivedQuadPowerballBonus; }
    FixedPointNumber QuadPowerballBonusAmount() const {
        return EndOfGame ? EndOfGame->QuadPowerballBonusAmount : FixedPointNumber::Zero;
    }
    std::string ToString() const; // lists the number of rewards by category

    static void Describe(DescriptionOf<RewardsReportGenerated>& type); // used by the triggers of offers
};

// Published when the player's bet has been refunded because the round couldn't be finished.
struct RoundRefundedEvent {
    std::string SessionID;
};

} // namespace Commands

class RewardsReport final : public Object {
public:
    RewardsReport(std::string sessionID, const Core::EventChannel& channel);

    const std::string SessionID;
    bool HasLeft = false;    // whether the player left before the end of the round
    bool IsValid = false;    // whether `Awards` is set
    bool IsRefunded = false; // whether the bet was refunded; if so, there are no awards
    RewardsReportGenerated Awards;
    std::vector<GeneratedLoot> AdditionalLoot; // loot from other rounds that were awarded at the same time
    std::vector<ExcessLootGrantedEvent> ExcessLootGrants;

private:
    Core::Subscriber _events;
};

} // namespace Brackwen::Sim::Meta
