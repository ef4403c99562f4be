#include "serialization/GameGraph.h"

namespace Game {

QZ_ENUMERATION(Suit, None, Hearts, Spades)
QZ_SERIALIZED_RECORD(Prize, amount, kind, isShared, limit)

void Card::Describe(DescriptionOf<Card>& type) {
    type.Implements<INamed>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("name", &Card::name).Mark(SerializedField());
    type.Field("suit", &Card::suit).Mark(SerializedField());
    type.Field("owner", &Card::owner).Mark(SerializedField());
}

void Player::Describe(DescriptionOf<Player>& type) {
    type.Mark(SerializedType().PostDeserializeRoot(&Player::CountCards));
    type.Constructor<>();
    type.Field("cards", &Player::cards).Mark(SerializedField());
    type.Field("best", &Player::best).Mark(SerializedField());
    type.Field("lost", &Player::lost).Mark(SerializedField());
    type.Field("prizes", &Player::prizes).Mark(SerializedField());
    type.Field("scores", &Player::scores).Mark(SerializedField());
    type.Field("range", &Player::range).Mark(SerializedField());
    type.Field("names", &Player::names).Mark(SerializedField());
    type.Field("rates", &Player::rates).Mark(SerializedField());
    type.Field("anything", &Player::anything).Mark(SerializedField());
    type.Property("Level", &Player::Level, &Player::SetLevel).Mark(SerializedProperty());
}

Ref<Player> MakePlayer() {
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
    player->rates = {0.5, 2};
    player->anything = Range<int32_t>{4, 5};
    player->SetLevel(9);
    return player;
}

} // namespace Game
