#pragma once
// All that the player got for a round of bingo, for the client's awards screens.
//
//     RewardsReport report(sessionID, sim->EventDispatcher());       // before the command that awards the round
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

// The awards of a round were granted.
struct RewardsReportGenerated {
    using Loot = std::vector<GeneratedLoot>;

    Dictionary<int32_t, Loot> ZidorLeaderboardAwards; // by place
    Dictionary<int32_t, MultiZidorReportData> ZidorBonusAwards;
    Loot BoardAwards;
    std::vector<Loot> LootContainers;
    std::vector<ProtoRef<ProtoPowerup>> LootModifiers;
    Loot LevelUpAwards, EventLoot, BetTierBonusLoot, JackpotLoot, RoomItemLoot;
    Loot AllZidorLoot; // all of the above with multipliers, except LootContainers and LevelUpAwards
    // The multiplier for resources, from powerups and from the bonus for four powerballs. It doesn't apply to
    // EventLoot, BetTierBonusLoot and JackpotLoot.
    FixedPointNumber ResourceMultiplier = FixedPointNumber::One;
    Ref<EndOfGameMessage> EndOfGame;

    Loot Multiplied(Loot loot) const; // returns the loot with its resources multiplied by ResourceMultiplier
    bool ReceivedQuadPowerballBonus() const { return EndOfGame && EndOfGame->ReceivedQuadPowerballBonus; }
    FixedPointNumber QuadPowerballBonusAmount() const {
        return EndOfGame ? EndOfGame->QuadPowerballBonusAmount : FixedPointNumber::Zero;
    }
    std::string ToString() const; // the number of rewards in each list

    static void Describe(DescriptionOf<RewardsReportGenerated>& type); // for the triggers of offers
};

// The player's bet was refunded, because the round couldn't be finished.
struct RoundRefundedEvent {
    std::string SessionID;
};

} // namespace Commands

class RewardsReport final : public Object {
public:
    RewardsReport(std::string sessionID, const Core::EventChannel& where);

    const std::string SessionID;
    bool HasLeft = false;    // the player didn't stay to the end of the round
    bool IsValid = false;    // `Awards` is set
    bool IsRefunded = false; // the bet was refunded, so there are no awards
    RewardsReportGenerated Awards;
    std::vector<GeneratedLoot> AdditionalLoot; // from other rounds that were awarded along with this one
    std::vector<ExcessLootGrantedEvent> ExcessLootGrants;

private:
    Core::Subscriber _events;
};

} // namespace Brackwen::Sim::Meta
