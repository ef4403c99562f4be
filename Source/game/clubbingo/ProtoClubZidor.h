#pragma once
// Content settings for the clubs' bingo game.
//
//     "club_zidor": {"cb_config": {"zidor_cards": "zidor_cards.classic", "max_predefined_balls_in_doc": 10,
//                                  "paytable": ["paytable_pages.club"], "rewards": [{"reward": ["tier_rewards.first"]}]}},
//     "tier_rewards": {"first": {"loot": {…}}},
//     "club_zidor_mail": {"club_zidor_weekly_rewards": {…}}                     // same format as "external_mail"
#include "core/localization/LocalizedString.h"
#include "game/MetaSimContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/mail/ProtoMailMessageTemplate.h"

namespace Brackwen::Sim::Meta {

// The context for the reward tables.
class ClubRewardLootContext final : public MetaSimContext {
public:
    using MetaSimContext::MetaSimContext;
    static void Describe(DescriptionOf<ClubRewardLootContext>& type) { type.Base<MetaSimContext>(); }
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

class ProtoPayTablePage;
class ProtoZidorCard;
class ProtoZidorPattern;

class ProtoClubZidorTierRewards final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoClubZidorTierRewards>& type);

    Ref<Proto::LootTable<ClubRewardLootContext>> LootTable;
};

class ProtoClubZidor final : public ProtoObject {
public:
    class RewardData final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<RewardData>& type);
        Array<ProtoRef<ProtoClubZidorTierRewards>> TierRewards;
    };

    static void Describe(DescriptionOf<ProtoClubZidor>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    // Returns the rewards for the next card after `blackouts` completed cards. The last entry applies to all further
    // cards.
    const RewardData& RewardsAfter(int32_t blackouts) const;

    ProtoRef<ProtoZidorCard> ZidorCard;
    std::vector<ProtoRef<ProtoZidorPattern>> ZidorPatterns;
    Array<ProtoRef<ProtoPayTablePage>> PaytablePages;
    int32_t MaxPreAllocatedBalls = 0; // the maximum number of uncalled balls that are assigned to a member
    int32_t RefreshBallAtCount = 0;   // if fewer balls are left, the client requests more
    int32_t JoinGuildStartAmount = 0;
    FixedPointNumber UpdateFrequency;
    int32_t CellDaubRewardAmount = 0, BlackoutRewardAmount = 0; // diamonds for marking another member's card
    Dictionary<std::string, std::string> ZidorBallSpriteIds;    // by column, such as "B"
    std::vector<Ref<RewardData>> Rewards;
    Ref<LocalizedString> FriendlyDialogTitle;
};

// The template of the mail in which the backend sends the weekly rewards.
class ProtoClubZidorMailTemplate final : public ProtoMailMessageTemplate<Mail::ExternalMailContext> {
public:
    static void Describe(DescriptionOf<ProtoClubZidorMailTemplate>& type);
};

} // namespace Brackwen::Sim::Proto
