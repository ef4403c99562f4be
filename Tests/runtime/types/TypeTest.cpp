#include "runtime/types/Array.h"
#include "runtime/types/Describe.h"
#include "runtime/types/Types.h"

using namespace Qz;

namespace Game {

enum class Suit : uint8_t { None, Hearts, Spades = 4 };
void Describe(DescriptionOf<Suit>&);
QZ_ENUMERATION(Suit, None, Hearts, Spades)

struct Note {
    std::string text;
    static void Describe(DescriptionOf<Note>&);
};
QZ_RECORD(Note, text)

struct Point {
    int x = 0, y = 0;
    bool operator==(const Point&) const = default;
    static void Describe(DescriptionOf<Point>&);
};
QZ_RECORD(Point, x, y)

template<class A, class B> struct Pair {
    A first{};
    B second{};
    static void Describe(DescriptionOf<Pair>& type) {
        type.Field("first", &Pair::first);
        type.Field("second", &Pair::second);
    }
};

struct INamed {
    virtual ~INamed() = default;
    virtual std::string Name() const = 0;
    static void Describe(DescriptionOf<INamed>& type) { type.Property("Name", &INamed::Name); }
};
struct IPriced {
    virtual ~IPriced() = default;
    virtual int Price() const = 0;
};

class Piece : public Object {
public:
    static void Describe(DescriptionOf<Piece>& type) { type.Field("_place", &Piece::_place); }
    Point _place;
};

class Card : public Piece, public INamed, public IPriced {
public:
    explicit Card(std::string name) : _name(std::move(name)) {}
    std::string Name() const override { return _name; }
    void Rename(const std::string& name) { _name = name; }
    int Price() const override { return 7; }
    int Pay(int& purse, int times) {
        purse -= Price() * times;
        return purse;
    }
    std::string ToString() const override { return "card " + _name; }

    static void Describe(DescriptionOf<Card>& type) {
        type.Base<Piece>().Implements<INamed>().Implements<IPriced>().Mark(Note{"a card"});
        type.Constructor<std::string>({"name"});
        type.Field("_name", &Card::_name);
        type.Field("_suit", &Card::_suit).Mark(Note{"stored"});
        type.Field("_next", &Card::_next);
        type.Field("_maker", &Card::_maker);
        type.Field("_bonus", &Card::_bonus);
        type.Field("_lengths", &Card::_lengths);
        type.Property("Name", &Card::Name, &Card::Rename);
        type.Method("Pay", &Card::Pay, {"purse", "times"}).Defaults({1});
    }

private:
    std::string _name;
    Suit _suit = Suit::None;
    WeakRef<Card> _next;
    const Ref<Piece> _maker = New<Piece>();
    std::optional<int> _bonus;
    Pair<std::string, int> _lengths;
};

} // namespace Game
using namespace Game;

TEST(Types, ObjectsCanBeCreatedReadWrittenAndCalledByName) {
    Types::Register({&TypeOf<Card>(), &TypeOf<Suit>()});
    const Type* type = Types::Find("Game.Card");
    ASSERT_EQ(type, &TypeOf<Card>());

    Value name("ace");
    Value card = type->Constructors()[0].Invoke({&name, 1});
    Place place(card);
    EXPECT_EQ(type->FindProperty("Name")->Read(place), Value("ace"));
    type->FindProperty("Name")->Write(place, "king");
    EXPECT_EQ(card.ToString(), "card king");

    type->FindField("_suit")->Write(place, Suit::Spades);
    EXPECT_EQ(type->FindField("_suit")->Read(card).As<Suit>(), Suit::Spades);
    type->FindField("_place")->Write(place, Point{1, 2}); // inherited from Piece
    EXPECT_EQ(type->FindField("_place")->Read(card), Value(Point{1, 2}));
    type->FindField("_next")->Write(place, card);
    EXPECT_EQ(type->FindField("_next")->Read(card), card);
    EXPECT_TRUE(type->FindField("_maker")->Read(card).Is<Piece>()); // `const Ref` fields can be read like any other Ref
    EXPECT_TRUE(type->FindField("_bonus")->Read(card).IsEmpty());
    type->FindField("_bonus")->Write(place, 3);
    EXPECT_EQ(type->FindField("_bonus")->Read(card), Value(3));

    std::vector<Value> purse{100, 2};
    EXPECT_EQ(type->FindMethod("Pay")->Invoke(place, purse).As<int>(), 86);
    EXPECT_EQ(purse[0], Value(86)); // `purse` is passed by reference
    EXPECT_EQ(type->FindMethod("Pay")->Invoke(place, {purse.data(), 1}).As<int>(), 79);
    EXPECT_THROW(type->FindMethod("Pay")->Invoke(place), ArgumentException);

    const Type* interface = Types::Find("Game.INamed");
    ASSERT_NE(interface, nullptr);
    EXPECT_EQ(interface->FindProperty("Name")->Read(place), Value("king")); // reads the interface property from a Card
    EXPECT_TRUE(card.Is<IPriced>());
    EXPECT_EQ(card.As<Ref<IPriced>>()->Price(), 7);
    EXPECT_EQ(card.As<Ref<INamed>>(), card.As<Ref<Card>>());
    EXPECT_EQ(type->FindMarkup<Note>()->text, "a card");
    EXPECT_EQ(type->FindField("_suit")->FindMarkup<Note>()->text, "stored");
}

TEST(Types, NamesFollowNamespacesNestingAndGenericArguments) {
    struct Case {
        const Type& type;
        const char* name;
    } cases[] = {
        {TypeOf<int>(), "System.Int32"},
        {TypeOf<Ref<const Card>>(), "Game.Card"},
        {TypeOf<std::optional<uint8_t>>(), "System.Byte"},
        {TypeOf<Value>(), "System.Object"},
        {TypeOf<Array<std::string>>(), "System.String[]"},
        {TypeOf<std::vector<Ref<Card>>>(), "System.Collections.Generic.List`1<Game.Card>"},
        {TypeOf<Pair<Param<0>, Param<1>>>(), "Game.Pair`2"},
        {TypeOf<Pair<int, Array<Pair<bool, char16_t>>>>(),
         "Game.Pair`2<System.Int32, Game.Pair`2<System.Boolean, System.Char>[]>"},
    };
    for (const Case& c : cases) EXPECT_EQ(c.type.FullName(), c.name);

    Types::Register({&TypeOf<Card>()});
    const Type* pair = Types::FindGeneric(TypeOf<Pair<Param<0>, Param<1>>>(), {&TypeOf<std::string>(), &TypeOf<int>()});
    ASSERT_EQ(pair, (&TypeOf<Pair<std::string, int>>()));
    Value made = pair->New();
    pair->FindField("first")->Write(made, "a");
    EXPECT_EQ((made.As<Pair<std::string, int>>().first), "a");
    EXPECT_EQ(TypeOf<std::vector<int>>().NewSized(3), Value(std::vector<int>(3)));
}

TEST(Values, RequireTheExactTypeAndCopyLargeRecordsOnWrite) {
    Value number = 5;
    EXPECT_THROW(number.As<int64_t>(), InvalidCastException);
    EXPECT_THROW(Value().As<int>(), NullReferenceException);
    EXPECT_EQ(Value().As<std::optional<int>>(), std::nullopt);
    EXPECT_FALSE(Value(Suit::Hearts).Is<uint8_t>());
    EXPECT_EQ(Value(Suit::Hearts).As<uint8_t>(), 1);
    EXPECT_EQ(Value(uint8_t(4)).As<Suit>(), Suit::Spades);
    EXPECT_FALSE(Value(5) == Value(int64_t{5}));
    EXPECT_EQ(Value(Suit::Hearts).ToString(), "Hearts");
    EXPECT_EQ(TextOf(Suit::Spades, "D") + TextOf(Suit(9)), "49");

    Value note = Note{std::string(100, 'x')};
    Value copy = note;
    EXPECT_EQ(&note.As<Note>(), &copy.As<Note>());
    TypeOf<Note>().FindField("text")->Write(copy, "changed");
    EXPECT_EQ(note.As<Note>().text.size(), 100u);
    EXPECT_EQ(copy.As<Note>().text, "changed");
}
