#include "features/rewards/GeneratedLootItemData.h"

#include "client/fixtures/RoundFixture.h"
#include "runtime/types/Members.h"

#include <map>

namespace Brackwen::Client {
namespace {

TEST(GeneratedLootItemData, ShowsEachTypeOfLoot) {
    using enum Sim::LootType;
    // Loot that players never receive, or that the game shows in another way.
    const LootType unseen[] = {
        None, Powerup, Gear, CharacterExperience, PlayerExperience, MetaCharacter, Mail, BattlePassEmptyMilestone};
    const std::map<LootType, const char*> examples{{Resource, "resources.stamina"},
                                                   {LootContainer, "loot_containers.wooden_chest"},
                                                   {GlobalPowerup, "global_powerups.daub_hints"},
                                                   {PlayerTitleOption, "player_title_options.pre_title_1"},
                                                   {PortraitItem, "portrait_options.female_1"},
                                                   {PrizeBox, "prize_boxes.small"}};
    for (const Enumerator& each : TypeOf<LootType>().Enumerators()) {
        const auto type = static_cast<LootType>(each.value);
        if (std::ranges::count(unseen, type)) continue;
        ASSERT_TRUE(examples.contains(type)) << each.name << " needs an example, unless players never see it";
        const GeneratedLoot loot{.Type = type, .Proto = GameContent<ProtoIdentifiable>(examples.at(type))};
        const auto item = GeneratedLootItemData::Create(loot, nullptr);
        ASSERT_TRUE(item) << "players must see " << each.name;
        EXPECT_NE(item->FriendlyName->Value(), "") << each.name;
        EXPECT_NE(item->Icon->ResourceIDModel->Value(), "") << each.name;
    }
}

} // namespace
} // namespace Brackwen::Client
