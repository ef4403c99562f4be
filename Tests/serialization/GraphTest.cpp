// Tests that an object graph with all kinds of members is the same after loading.
#include "serialization/GameGraph.h"
#include "serialization/SerializationUtil.h"

using namespace Game;

static void ExpectSameContent(const Player& loaded, const Player& player) {
    ASSERT_EQ(loaded.cards.size(), 3);
    for (size_t i = 0; i < 3; ++i) {
        EXPECT_EQ(loaded.cards[i]->name, player.cards[i]->name);
        EXPECT_EQ(loaded.cards[i]->suit, Suit::Spades);
        EXPECT_EQ(loaded.cards[i]->owner.Lock().AsObject(), &loaded);
    }
    EXPECT_EQ(loaded.best, loaded.cards[1]);
    EXPECT_EQ(loaded.prizes, player.prizes);
    EXPECT_EQ(loaded.scores, player.scores);
    EXPECT_EQ(loaded.range, player.range);
    EXPECT_EQ(loaded.names, player.names);
    EXPECT_EQ(loaded.rates, player.rates);
    EXPECT_EQ(loaded.anything.As<Range<int32_t>>(), (Range<int32_t>{4, 5}));
    EXPECT_EQ(loaded.Level(), 9);
    EXPECT_EQ(loaded.cardCount, 3);
}

class SerializedGraph : public testing::TestWithParam<bool> {};

TEST_P(SerializedGraph, IsTheSameAfterLoading) {
    const Ref<Player> player = MakePlayer();
    const Ref<Card> lost = New<Card>();
    player->lost = lost;
    const std::string text = SerializationUtil::SerializeToBase64(player);
    const auto loaded = SerializationUtil::DeserializeFromBase64<Ref<Player>>(text, GetParam());
    ExpectSameContent(*loaded, *player);
    EXPECT_FALSE(loaded->lost.Lock()); // only a weak reference pointed to this card

    player->lost = nullptr;
    EXPECT_EQ(SerializationUtil::SerializeToBase64(loaded), SerializationUtil::SerializeToBase64(player));
}

// An earlier build wrote the bytes in `cStored`. Every build must be able to read them, and must write the same bytes.
TEST_P(SerializedGraph, KeepsTheBytesOfEarlierBuilds) {
    static constexpr std::string_view cStored =
        "PAEAAKxvXp8BAAAACQAAABQAAABrUsR/AQAAANqUtKUFAAAABAAAABYAAABpDkgeAQAAAAQEAAAABGtpbmf+////MgAAAGfCoboD"
        "AAAAEQAAAGkOSB4EAwAAAANhY2X+////1v///w0AAABpDkgeBKf////+/////////xgAAAAdy/lNAwAAAAEAAAABeAAAAAABAAAA"
        "AXlEAAAAJ6pFewIAAAAXAAAA6aMTvgEFAAAABQAAAAVjb2luc/////8dAAAA6aMTvgAHAAAAp////wwAAACsQwXXRgAAAAAAAAAM"
        "AAAAb9q/6gMAAACn////GAAAAFWwvpUCAAAAAAAAAAAA4D8AAAAAAAAAQDAAAABxmv0rAgAAABAAAAAPvGVcAwAAAANBbm4FAAAA"
        "EAAAAA+8ZVwDAAAAA0JvYgYAAAA=";
    const Ref<Player> player = MakePlayer();
    EXPECT_EQ(SerializationUtil::SerializeToBase64(player), cStored);
    ExpectSameContent(*SerializationUtil::DeserializeFromBase64<Ref<Player>>(cStored, GetParam()), *player);
}

INSTANTIATE_TEST_SUITE_P(, SerializedGraph, testing::Values(true, false),
                         [](const auto& info) { return info.param ? "Directly" : "ThroughTheTree"; });
