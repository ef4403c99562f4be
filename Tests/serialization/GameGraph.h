#pragma once
// An object graph with every kind of serializable member, shared by several tests.
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Array.h"
#include "serialization/Markup.h"

namespace Game {

using namespace Qz;
using namespace Qz::Serialization;

enum class Suit : uint8_t { None, Hearts, Spades = 4 };
void Describe(DescriptionOf<Suit>&);

struct Prize {
    int32_t amount = 0;
    std::string kind;
    bool isShared = false;
    std::optional<int64_t> limit;
    bool operator==(const Prize&) const = default;
    static void Describe(DescriptionOf<Prize>&);
};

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
    static void Describe(DescriptionOf<Card>& type);
    std::string Name() const override { return name; }

    std::string name;
    Suit suit = Suit::None;
    WeakRef<Object> owner;
};

class Player : public Object {
public:
    static void Describe(DescriptionOf<Player>& type);
    int32_t Level() const { return _level; }
    void SetLevel(int32_t level) { _level = level; }
    void CountCards() { cardCount = static_cast<int32_t>(cards.size()); }

    std::vector<Ref<Card>> cards;
    Ref<INamed> best;
    WeakRef<Card> lost; // null after loading, because no Ref keeps this card alive
    std::vector<Prize> prizes;
    Dictionary<std::string, int32_t> scores;
    Range<std::string> range;
    Array<std::string> names;
    std::optional<std::vector<double>> rates;
    Value anything;
    int32_t cardCount = 0;

private:
    int32_t _level = 0;
};

// Returns a player with three cards that refer back to the player.
Ref<Player> MakePlayer();

} // namespace Game
