#pragma once
// The settings of the clubs' bingo game in the content.
//
//     "club_zidor": {"cb_config": {"zidor_cards": "zidor_cards.classic", "max_predefined_balls_in_doc": 10,
//                                  "paytable": ["paytable_pages.club"], "rewards": [{"reward": ["tier_rewards.first"]}]}},
//     "tier_rewards": {"first": {"loot": {…}}},
//     "club_zidor_mail": {"club_zidor_weekly_rewards": {…}}                     // like "external_mail"
#include "core/localization/LocalizedString.h"
#include "game/MetaSimContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/mail/ProtoMailMessageTemplate.h"

namespace Brackwen::Sim::Meta {

// The context of the reward tables.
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

    // Returns the rewards for the card after `blackouts` completed ones. The last entry applies to all further cards.
    const RewardData& RewardsAfter(int32_t blackouts) const;

    ProtoRef<ProtoZidorCard> ZidorCard;
    std::vector<ProtoRef<ProtoZidorPattern>> ZidorPatterns;
    Array<ProtoRef<ProtoPayTablePage>> PaytablePages;
    int32_t MaxPreAllocatedBalls = 0; // how many a member can have waiting to be called
    int32_t RefreshBallAtCount = 0;   // with fewer, the client asks for more
    int32_t JoinGuildStartAmount = 0;
    FixedPointNumber UpdateFrequency;
    int32_t CellDaubRewardAmount = 0, BlackoutRewardAmount = 0; // diamonds for help on another's card
    Dictionary<std::string, std::string> ZidorBallSpriteIds;    // by column: "B"
    std::vector<Ref<RewardData>> Rewards;
    Ref<LocalizedString> FriendlyDialogTitle;
};

// For the mail with which the backend sends a week's rewards.
class ProtoClubZidorMailTemplate final : public ProtoMailMessageTemplate<Mail::ExternalMailContext> {
public:
    static void Describe(DescriptionOf<ProtoClubZidorMailTemplate>& type);
};

} // namespace Brackwen::Sim::Proto
