#include "game/clubbingo/ProtoClubZidor.h"

#include "game/MetaSimulation.h"
#include "game/zidor/content/JsonTables.h"
#include "game/zidor/content/ProtoZidorCard.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "game/zidor/content/ZidorAwards.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoClubZidorTierRewards, Category("tier_rewards"), QZ_KEY(LootTable, "loot").Required().Validated())

void ProtoClubZidor::RewardData::Describe(DescriptionOf<RewardData>& type) {
    ProtoDescription b(type);
    type.Inside<ProtoClubZidor>();
    QZ_KEY(TierRewards, "reward");
}

QZ_CONTENT(ProtoClubZidor, Category("club_zidor"), QZ_KEY(ZidorCard, "zidor_cards").Required("card must be defined"),
           QZ_KEY(ZidorPatterns, "zidor_patterns"), QZ_KEY(JoinGuildStartAmount, "join_guild_allocation"),
           QZ_KEY(MaxPreAllocatedBalls, "max_predefined_balls_in_doc"), QZ_KEY(RefreshBallAtCount, "refresh_ball_at"),
           QZ_KEY(UpdateFrequency, "update_frequency"), QZ_KEY(CellDaubRewardAmount, "cell_daub_reward_amount"),
           QZ_KEY(BlackoutRewardAmount, "blackout_daub_reward_amount"),
           QZ_KEY(FriendlyDialogTitle, "friendly_dialog_title"), QZ_KEY(PaytablePages, "paytable"),
           QZ_KEY(Rewards, "rewards"),
           b.Field("ZidorBallSpriteIds", &ProtoClubZidor::ZidorBallSpriteIds).Mark(Serialization::SerializedField()))

void ProtoClubZidor::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadValidValues(json.GetChild("zidor_ball_sprite_ids"), ZidorBallSpriteIds);
}

void ProtoClubZidor::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!ZidorCard.HasValue()) services.RecordError("Zidor Card not defined");
    if (Rewards.empty()) services.RecordError("Rewards must contain at least one tier reward");
    if (MaxPreAllocatedBalls == 0)
        services.RecordError("MaxStoreBalls must be more than 0 balls when deciding the size of predefined allocated "
                             "Club Zidor Balls");
    if (PaytablePages.empty()) services.RecordError("PaytablePages must contain at least one page");
}

QZ_CONTENT(ProtoClubZidorMailTemplate,
           Category("club_zidor_mail").Base<ProtoMailMessageTemplate<Mail::ExternalMailContext>>())

const ProtoClubZidor::RewardData& ProtoClubZidor::RewardsAfter(int32_t blackouts) const {
    return *Rewards.at(std::min(static_cast<size_t>(std::max(0, blackouts)), Rewards.size() - 1));
}

} // namespace Brackwen::Sim::Proto
