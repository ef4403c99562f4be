// One graph with everything in it, written once and rebuilt the same.
#include "runtime/collections/Dictionary.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"

using namespace Qz;
using namespace Qz::Serialization;

namespace Game {

enum class Suit : uint8_t { None, Hearts, Spades = 4 };
void Describe(DescriptionOf<Suit>&);
QZ_ENUMERATION(Suit, None, Hearts, Spades)

struct Prize {
    int32_t amount = 0;
    std::string kind;
    bool isShared = false;
    std::optional<int64_t> limit;
    bool operator==(const Prize&) const = default;
    static void Describe(DescriptionOf<Prize>&);
};
QZ_SERIALIZED_RECORD(Prize, amount, kind, isShared, limit)

template<class T> struct Range {
    T first{};
    int32_t length = 0;
    bool operator==(const Range&) const = default;
    static void Describe(DescriptionOf<Range>& type) {
        type.Mark(SerializedType());
        type.Field("first", &Range::first).Mark(SerializedField());
        type.Field("length", &Range::length).Mark(SerializedField());
    }
};

struct INamed {
    virtual ~INamed() = default;
    virtual std::string Name() const = 0;
};

class Card : public Object, public INamed {
public:
    std::string Name() const override { return name; }
    static void Describe(DescriptionOf<Card>& type) {
        type.Implements<INamed>().Mark(SerializedType());
        type.Constructor<>();
        type.Field("name", &Card::name).Mark(SerializedField());
        type.Field("suit", &Card::suit).Mark(SerializedField());
        type.Field("owner", &Card::owner).Mark(SerializedField());
    }
    std::string name;
    Suit suit = Suit::None;
    WeakRef<Object> owner;
};

class Player : public Object {
public:
    static void Describe(DescriptionOf<Player>& type) {
        type.Mark(SerializedType().PostDeserializeRoot(&Player::Count));
        type.Constructor<>();
        type.Field("cards", &Player::cards).Mark(SerializedField());
        type.Field("best", &Player::best).Mark(SerializedField());
        type.Field("prizes", &Player::prizes).Mark(SerializedField());
        type.Field("scores", &Player::scores).Mark(SerializedField());
        type.Field("range", &Player::range).Mark(SerializedField());
        type.Field("names", &Player::names).Mark(SerializedField());
        type.Field("anything", &Player::anything).Mark(SerializedField());
        type.Property("Level", &Player::Level, &Player::SetLevel).Mark(SerializedProperty());
    }
    int32_t Level() const { return _level; }
    void SetLevel(int32_t level) { _level = level; }
    void Count() { counted = static_cast<int32_t>(cards.size()); }

    std::vector<Ref<Card>> cards;
    Ref<INamed> best;
    std::vector<Prize> prizes;
    Dictionary<std::string, int32_t> scores;
    Range<std::string> range;
    Array<std::string> names;
    Value anything;
    int32_t counted = 0;

private:
    int32_t _level = 0;
};

} // namespace Game

using namespace Game;

TEST(SerializedGraph, IsRebuiltTheSame) {
    Ref<Player> player = New<Player>();
    for (const char* name : {"ace", "king", "ace"}) {
        Ref<Card> card = New<Card>();
        card->name = name;
        card->suit = Suit::Spades;
        card->owner = Ref<Object>(player);
        player->cards.push_back(card);
    }
    player->best = player->cards[1];
    player->prizes = {{5, "coins", true, {}}, {7, "ace", false, 70}};
    player->scores = {{"Ann", 5}, {"Bob", 6}};
    player->range = {"ace", 3};
    player->names = {"x", "", "y"};
    player->anything = Range<int32_t>{4, 5};
    player->SetLevel(9);

    std::string text = SerializationUtil::SerializeToBase64(player);
    auto loaded = SerializationUtil::DeserializeFromBase64<Ref<Player>>(text, true);
    EXPECT_EQ(SerializationUtil::SerializeToBase64(loaded), text);
    ASSERT_EQ(loaded->cards.size(), 3);
    EXPECT_EQ(loaded->cards[2]->name, "ace");
    EXPECT_EQ(loaded->cards[0]->owner, Ref<Object>(loaded));
    EXPECT_EQ(loaded->best, loaded->cards[1]);
    EXPECT_EQ(loaded->prizes, player->prizes);
    EXPECT_EQ(loaded->scores, player->scores);
    EXPECT_EQ(loaded->range, player->range);
    EXPECT_EQ(loaded->names, player->names);
    EXPECT_EQ(loaded->anything.As<Range<int32_t>>(), (Range<int32_t>{4, 5}));
    EXPECT_EQ(loaded->Level(), 9);
    EXPECT_EQ(loaded->counted, 3);
}
