// Tests the parsing and validation of room content.
#include "game/MetaWorld.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorCard.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/content/ZidorAwards.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::HasSubstr;

TEST(ZidorContentTest, ReportsInvalidEntries) {
    const struct {
        const char *content, *error;
    } cCases[] = {
        {R"("zidor_cards": {"a": {"columns": 0, "rows": 5, "values_per_column": 9}})",
         "zidor_cards.a: columns and rows must both be positive, non-zero values\n"},
        {R"("zidor_cards": {"a": {"columns": 5, "rows": 5, "values_per_column": 4}})",
         "zidor_cards.a: values_per_column must be defined with enough values for all rows\n"},
        {R"("zidor_cards": {"a": {"columns": 11, "rows": 3, "values_per_column": 4}})",
         "zidor_cards.a: a card can't have more than 32 spaces\n"},
        {R"("zidor_cards": {"a": {"columns": 2, "rows": 2, "values_per_column": 4, "free_spaces": [{"column": 1}]}})",
         "zidor_cards.a: free_spaces[0] not valid\n"},
        {R"("zidor_cards": {"a": {"columns": 2, "rows": 2, "values_per_column": 4,
                                  "free_spaces": [{"column": 1, "row": 1}, {"column": 2, "row": 0}]}})",
         "zidor_cards.a: free_spaces[1] column and row must be valid to the card\n"},
        {R"("zidor_patterns": {"a": {"pattern": [[false], ["x"]]}})", "zidor_patterns.a: No pattern was defined.\n"},
        {R"("zidor_item_patterns": {"a": {}})", "zidor_item_patterns.a: "},
        {R"("zidor_bet_levels": {"a": {"zidor_payouts": {"one": 10, "two": "x"}}})",
         "zidor_bet_levels.a: zidor_bet_levels.a.zidor_payouts.two does not have a valid value\n"},
        {R"("scripted_zidor_games": {"a": {"zidor_cards": [[1], [2], [3]], "powerups_placements": [[], []]}})",
         "scripted_zidor_games.a: Mismatched bingo card (3) and powerup placement (2) counts\n"},
        {R"("scripted_zidor_games": {"a": {}})", "Proto scripted games must define requirements\n"},
        {R"("power_ups": {"a": {"behavior": "DaubSpaces", "power_up_icon_opacity": 1.5}})",
         "power_ups.a: Must define a quality proto in `quality` field\n"
         "power_ups.a: 'score_exp' must be defined for all powerups\n"
         "power_ups.a: ProtoPowerup power_ups.a with behavior DaubSpaces must have at least one item in daub_sets.\n"
         "power_ups.a: 'power_up_icon_opacity' must be a float between 0 and 1\n"},
        {R"("power_ups": {"a": {"daub_sets": [{}]}})", "Powerup daub_set must specify at least 1 space to daub.\n"},
        {R"("zidor_rooms": {"a": {"preplaced_powerups": {"roll_strategy": "SelectAll",
                                                         "table_entries": [{"zidor_number": 91}]}}})",
         "zidor_rooms.a: Value for 'zidor_card_index' must be within 1-90\n"},
        {R"("zidor_rooms": {"a": {"preplaced_powerups": {"roll_strategy": "SelectAll", "table_entries": [{}]}}})",
         "zidor_rooms.a: Value for 'powerup_proto' must be defined.\n"},
        {R"("zidor_rooms": {"a": {"powerup_roll_settings": {"standard_roll_tables": [
                {"roll": [{"roll_strategy": "SelectAll", "table_entries": [{}]}]}]}}})",
         "zidor_rooms.a: Value for 'powerup_proto' must be defined.\n"},
        {R"("zidor_rooms": {"a": {"powerup_roll_settings": {"premium_roll_tables": [
                {"roll": [{"roll_strategy": "SelectAll", "table_entries": []}]}]}}})",
         "zidor_rooms.a: Each table in 'roll' must have an entry.\n"},
        {R"("zidor_column_collections": {"a": [{"min_value": 15, "max_value": 1}]})",
         "zidor_column_collections.a: Value for 'min_value' must be <= 'max_value'.\n"},
        {R"("system_mail": {"a": {"attached_loot": {"roll_strategy": "SelectAll",
                                                    "table_entries": [{"loot_type": "Resource"}]}}})",
         "system_mail.a: Value for 'resource' must be defined\n"},
        {R"("guild": {"max_members": 30, "sample_time_to_live": "7d"})",
         "guild: Value for 'time_to_live' must be > 0.\n"},
        {R"("scheduled_events": {"a": {"duration": "1h", "preplaced_powerups": [{"rooms": []}]}})",
         "scheduled_events.a: Value for 'powerups' must be defined.\n"},
        {R"("zidor_rooms": {"a": {"powerup_loot": [{"powerup_proto": "power_ups.x"},
                                                {"powerup_proto": "power_ups.x"}]}})",
         "zidor_rooms.a: "},
        {R"("zidor_cards": {"small": {"columns": 3, "rows": 3, "values_per_column": 9}},
            "zidor_patterns": {"cross": {"pattern": [[true, false, true, false], [false, true]]}},
            "zidor_rooms": {"a": {"card": "zidor_cards.small", "zidor_patterns": ["zidor_patterns.cross"]}})",
         "zidor_patterns.cross isn't made for the 3 columns and 3 rows of zidor_cards.small.\n"},
    };
    for (const auto& [content, error] : cCases) {
        testing::internal::CaptureStdout();
        EXPECT_FALSE(Compile("{" + std::string(content) + "}")) << content;
        const std::string messages = testing::internal::GetCapturedStdout();
        EXPECT_THAT(messages, HasSubstr(error));
        EXPECT_THAT(messages, testing::Not(HasSubstr("Some JSON data was not used"))) << content;
    }
}

TEST(ZidorContentTest, ReportsAllMissingKeysOfARoom) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(Compile(R"({"zidor_rooms": {"a": {"room_type": "Single", "cost_to_play": [], "max_players": -1,
                                                   "card_amounts_available": [{"amount": 1}],
                                                   "unlockable_features": [{"name": "x"}]}}})"));
    const std::string errors = testing::internal::GetCapturedStdout();
    for (const char* error : {
             "card must be defined",
             "bonus loot must be defined",
             "bot_settings must be defined",
             "Value for 'territory_icons' must define at least one icon.",
             "Value for 'cost_to_play' must be defined.",
             "Value for 'unlock_requirement' must be defined.",
             "Value for 'zidor_patterns' must be defined.",
             "Value for 'max_players' must be > 0.",
             "Value for 'bingos_per_card' must be > 0.",
             "Value for 'total_zidor_percent' must be > 0.",
             "Value for 'ball_interval' must be > 0.",
             "Value for 'four_card_powerup_cooldown' must be > 0.",
             "Value for 'zidor_place_rewards' must be defined.",
             "Value for 'zidor_rewards' must be defined and have at least one entry.",
             "Value for 'column_colors' must be defined and have at least one entry.",
             "'unlockable_features' failed to parse correctly",
             "'visibility_requirement' failed to parse correctly",
             "Value for 'room_background_prefab' must be defined.",
             "Value for 'zidor_columns' must be defined.",
             "Value for 'single_room_data' must be defined.",
         })
        EXPECT_THAT(errors, HasSubstr("zidor_rooms.a: " + std::string(error) + '\n'));
}

TEST(ZidorContentTest, ReadsFieldsWithSpecialFormats) {
    const Ref<ProtoDataRoot> root = Compile(R"j({
        "zidor_cards": {"small": {"columns": 2, "rows": 2, "values_per_column": 3,
                                  "free_spaces": [{"column": 1, "row": 0}]}},
        "zidor_patterns": {"diagonal": {"pattern": [[true, false], [false, true]]}},
        "scripted_zidor_games": {"none": {"requirement": {"exp": true}, "preplaced_powerups": []},
                                 "room": {"requirement": {"exp": true}}},
        "roundel_data": {"first": {"priority_order": 1}, "last": {}},
        "paytable_pages": {"a": {"text_fields": {"title": "^Hi^", "odd": 5}, "image_fields": {"odd": 5, "icon": "i"}}},
        "room_items": {"cup": {"item_image_size_2_3": "c", "item_image_size_1_1": ""}}
    })j");
    ASSERT_TRUE(root);
    const auto find = [&]<class T>(Ref<T>& found, const char* path) {
        found = root->GetByID<T>(ProtoIDGen::FromPath(path));
    };
    Ref<ProtoZidorCard> card;
    find(card, "zidor_cards.small");
    EXPECT_EQ(card->MaxValue(), 6);
    EXPECT_EQ(card->FreeSpaces, 0b0100u);
    EXPECT_EQ(card->IndexToColumnRow(2), std::pair(1, 0));
    Ref<ProtoZidorPattern> pattern;
    find(pattern, "zidor_patterns.diagonal");
    EXPECT_EQ(pattern->DaubPattern, 0b1001u);

    // An empty list means no powerups. Without a list, the room's own powerups are used.
    Ref<ProtoScriptedZidorGame> none, room;
    find(none, "scripted_zidor_games.none");
    find(room, "scripted_zidor_games.room");
    EXPECT_TRUE(none->PreplacedPowerups);
    EXPECT_FALSE(room->PreplacedPowerups);

    Ref<ProtoZidorRoundel> first, last;
    find(first, "roundel_data.first");
    find(last, "roundel_data.last");
    EXPECT_EQ(first->CompareTo(last.Get()), -1);
    EXPECT_EQ(last->CompareTo(first.Get()), 1);
    EXPECT_EQ(last->CompareTo(nullptr), -1);

    Ref<ProtoPayTablePage> page;
    find(page, "paytable_pages.a");
    EXPECT_FALSE(page->TextFields.At("odd"));
    EXPECT_EQ(page->ImageFields, (Dictionary<std::string, std::string>{{"odd", ""}, {"icon", "i"}}));
    Ref<ProtoRoomItem> cup;
    find(cup, "room_items.cup");
    EXPECT_EQ(cup->ImageSizeList, (Dictionary<Vector2<int32_t>, std::string>{{{2, 3}, "c"}}));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
