#include "game/loot/RewardsReport.h"

#include "game/zidor/content/ProtoPowerup.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Meta {

namespace Commands {

QZ_RECORD(MultiZidorReportData, NumBingos, Loots)

void RewardsReportGenerated::Describe(DescriptionOf<RewardsReportGenerated>& type) {
    using Self = RewardsReportGenerated;
    QZ_EACH(QZ_RECORD_FIELD, ZidorLeaderboardAwards, ZidorBonusAwards, BoardAwards, LootContainers, LootModifiers,
            LevelUpAwards, EventLoot, BetTierBonusLoot, JackpotLoot, RoomItemLoot, AllZidorLoot, EndOfGame)
    QZ_EACH(QZ_PROPERTY, ReceivedQuadPowerballBonus, QuadPowerballBonusAmount)
}

} // namespace Commands

std::string Commands::RewardsReportGenerated::ToString() const {
    return Format("ZidorLeaderboardAwards {0} :: ZidorBonusAwards {1} :: BoardAwards {2} :: LootContainers {3} :: "
                  "LootModifiers {4} :: LevelUpAwards {5} :: EventLoot {6} :: BetTierBonusLoot {7} :: ",
                  ZidorLeaderboardAwards.Count(), ZidorBonusAwards.Count(), BoardAwards.size(), LootContainers.size(),
                  LootModifiers.size(), LevelUpAwards.size(), EventLoot.size(), BetTierBonusLoot.size()) +
           Format("AllZidorLoot {0} :: JackpotLoot {1} :: RoomItemLoot {2} :: EndOfGame != null {3}",
                  AllZidorLoot.size(), JackpotLoot.size(), RoomItemLoot.size(), static_cast<bool>(EndOfGame));
}

Commands::RewardsReportGenerated::Loot Commands::RewardsReportGenerated::Multiplied(Loot loot) const {
    for (GeneratedLoot& each : loot)
        if (each.Type == LootType::Resource) each.Amount *= ResourceMultiplier;
    return loot;
}

RewardsReport::RewardsReport(std::string sessionID, const Core::EventChannel& channel)
    : SessionID(std::move(sessionID)) {
    _events.SubscribeGlobal(channel,
                            [this](const ExcessLootGrantedEvent& grant) { ExcessLootGrants.push_back(grant); });
    _events.SubscribeGlobal(channel, [this](const RoundRefundedEvent& refund) {
        if (refund.SessionID == SessionID) IsRefunded = true;
    });
    _events.SubscribeGlobal(channel, [this](const RewardsReportGenerated& awards) {
        if (awards.EndOfGame && awards.EndOfGame->RoomData.SessionID == SessionID) {
            IsValid = true;
            Awards = awards;
        } else {
            AdditionalLoot.insert(AdditionalLoot.end(), awards.AllZidorLoot.begin(), awards.AllZidorLoot.end());
        }
    });
}

} // namespace Brackwen::Sim::Meta
