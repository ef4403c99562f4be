// Tests the trees of serialized values: inspecting them, building them, and loading parts of them.
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "serialization/GameGraph.h"
#include "serialization/binary/Writer.h"
#include "serialization/tree/ITypeValue.h"

using namespace Game;

namespace {

struct Stored {
    explicit Stored(const Value& value, Ref<TypeHandler::Cache> cache = TypeHandler::Cache::Global())
        : context(std::move(cache)) {
        Writer writer(context);
        writer.Serialize(value);
        bytes = writer.ToArray();
    }
    std::shared_ptr<ITypeValue> Open() {
        Reader reader(context, bytes);
        return ValueTree::Read(reader);
    }
    SerializationContext context;
    std::vector<uint8_t> bytes;
};

template<class Failure> void ExpectFailure(const std::function<void()>& action, std::string_view message) {
    try {
        action();
        ADD_FAILURE() << "the action must throw: " << message;
    } catch (const Failure& failure) {
        EXPECT_EQ(failure.Message(), message);
    }
}

} // namespace

TEST(ValueTree, GivesAccessToStoredMembers) {
    Stored stored(MakePlayer());
    const auto player = stored.Open();
    EXPECT_EQ(player->SerializedType().fullName, "Game.Player");
    EXPECT_EQ(player->PositionInStream(), 0);
    EXPECT_EQ(player->Size() + 4, static_cast<int32_t>(stored.bytes.size()));
    EXPECT_EQ(player->Member("Level").GetValue().As<int32_t>(), 9);
    EXPECT_EQ(player->Member("scores").Element(1).Member("Key").GetValue().As<std::string>(), "Bob");
    EXPECT_EQ(player->Member("prizes").Element(1).Member("limit").Item(0).StoredValue().As<int64_t>(), 70);
    EXPECT_TRUE(player->Member("lost").IsNull());
    EXPECT_FALSE(player->TryGetMember("gold"));

    // The king is serialized in `best`, which precedes `cards` by name. The list only contains a reference to the king.
    ITypeValue& king = player->Member("cards").Element(1);
    EXPECT_EQ(king.GetKind(), ITypeValue::Kind::Reference);
    EXPECT_EQ(&king.Reference(), &player->Member("best"));
    EXPECT_EQ(&king.Member("owner").Reference(), player.get());
    EXPECT_EQ(king.Member("owner").Member("Level").GetValue().As<int32_t>(), 9);
    EXPECT_EQ(king.Member("suit").GetValue().As<Suit>(), Suit::Spades);
    EXPECT_FALSE(player->HasLoadedValue());

    ExpectFailure<NotSupportedException>([&] { player->Member("Level").Item(0); },
                                         "builtin types do not have sub items");
    ExpectFailure<ArgumentOutOfRangeException>([&] { player->Member("gold"); }, "gold is not a valid member");
    EXPECT_THROW(player->Item(player->Count()), IndexOutOfRangeException);
    ExpectFailure<SerializationException>([&] { player->SetItem(0, *player); },
                                          "unable to set values on a serialized ITypeValue");
    ExpectFailure<NotSupportedException>([&] { king.SetItem(0, *player); }, "unable to overwrite data on a reference");
}

// A node that is kept can be loaded at any time. It shares the objects of earlier loads, but doesn't keep them alive.
TEST(ValueTree, LoadsPartsLater) {
    std::vector<std::shared_ptr<ITypeValue>> later;
    auto cache = TypeHandler::Cache::Global()->CreateCache();
    cache->GetHandler(TypeOf<Player>()).hooks.loadNode = [&](ITypeValue& node) {
        Ref<Player> player = New<Player>();
        player->SetLevel(node.Member("Level").GetValue().As<int32_t>());
        for (int32_t i = 0; i < node.Member("cards").ElementCount(); ++i)
            later.push_back(node.Member("cards").Element(i).GetShared());
        later.push_back(node.Member("best").GetShared());
        return Value(player);
    };
    Stored stored(MakePlayer(), cache);
    Ref<Player> player;
    {
        Reader reader(stored.context, stored.bytes);
        player = reader.Deserialize<Ref<Player>>();
        reader.Close();
    }
    EXPECT_EQ(player->Level(), 9);
    EXPECT_EQ(player->cardCount, 0); // the player had no cards when CountCards() was called

    Ref<Card> king = later[1]->GetValue().As<Ref<Card>>();
    EXPECT_EQ(king->name, "king");
    EXPECT_EQ(king->owner.Lock().AsObject(), player.AsObject());
    EXPECT_EQ(later[3]->GetValue().As<Ref<Card>>(), king);
    const WeakRef<Card> known = king;
    king = nullptr;
    EXPECT_FALSE(known.IsAlive());
    EXPECT_EQ(later[3]->GetValue().As<Ref<Card>>()->name, "king");

    stored.context.directLoad = true; // a direct load creates no nodes
    ExpectFailure<SerializationException>([&] { Reader(stored.context, stored.bytes).Deserialize<Value>(); },
                                          "Game.Player cannot use a custom load method during a direct load");
}

TEST(ValueTree, FindsObjectsOfEarlierValues) {
    SerializationContext context;
    Writer writer(context);
    const Ref<Player> player = MakePlayer();
    for (const Value& value : {Value(player), Value(player->cards[2]), Value(player->prizes)}) writer.Serialize(value);
    Reader reader(context, writer.ToArray());
    auto loaded = reader.Deserialize<Ref<Player>>();
    EXPECT_EQ(reader.Deserialize<Ref<Card>>(), loaded->cards[2]);
    EXPECT_EQ(reader.Deserialize<std::vector<Prize>>(), player->prizes);
}

TEST(ValueTree, LoadsObjectsFromNewNodes) {
    Stored stored(MakePlayer());
    const auto player = stored.Open();
    ValueTree& tree = player->Tree();
    const TypeVersionInfo &cards = TypeRegistry::CurrentVersion(TypeOf<Card>()), &players = player->SerializedType(),
                          &lists = *players.members[static_cast<size_t>(players.FindMember("cards"))].version;

    ITypeValue& card = tree.Make(cards);
    ASSERT_TRUE(card.TrySetMember("name", player->Member("cards").Element(0).Member("name")));
    ASSERT_TRUE(card.TrySetMember("suit", tree.MakeLeaf(TypeRegistry::CurrentVersion(TypeOf<Suit>()), Value(1))));
    EXPECT_FALSE(card.TrySetMember("gold", card));
    EXPECT_FALSE(card.TrySetMember("name", card));
    ExpectFailure<SerializationException>(
        [&] { card.SetItem(0, card); },
        "version 1 of type Game.Card cannot be assigned to version 1 of type Game.Suit");

    ITypeValue& made = tree.Make(players);
    ITypeValue* elements[] = {&card, &player->Member("best"), &card};
    ASSERT_TRUE(made.TrySetMember("cards", tree.Make(lists, elements)));
    ASSERT_TRUE(made.TrySetMember("names", player->Member("names")));
    const auto loaded = made.GetValue().As<Ref<Player>>();
    ASSERT_EQ(loaded->cards.size(), 3);
    EXPECT_EQ(loaded->cards[0]->name, "ace");
    EXPECT_EQ(loaded->cards[0]->suit, Suit::Hearts);
    EXPECT_EQ(loaded->cards[2], loaded->cards[0]);
    EXPECT_EQ(loaded->cards[1]->name, "king");
    EXPECT_EQ(loaded->names, (Array<std::string>{"x", "", "y"}));
    EXPECT_EQ(loaded->cardCount, 3);
    EXPECT_EQ(loaded->Level(), 0);
}

TEST(ValueTree, KeepsNothingOfAFailedLoad) {
    int32_t made = 0;
    auto cache = TypeHandler::Cache::Global()->CreateCache();
    cache->GetHandler(TypeOf<Card>()).hooks.postDeserialize = [&](const Place&) {
        if (++made % 2 == 0) throw InvalidOperationException("enough cards");
    };
    Stored stored(MakePlayer(), cache);
    const auto player = stored.Open();
    for (int32_t i = 0; i < 2; ++i)
        ExpectFailure<SerializationException>([&] { player->GetValue(); }, "error loading member cards");
    EXPECT_EQ(made, 4); // the second attempt loaded the first card again
    EXPECT_FALSE(player->HasLoadedValue());

    const auto log = New<Utils::BufferedChannelLogger>();
    const auto before = std::exchange(Core::QzLogger::DefaultLogger, log);
    try {
        Reader(stored.context, stored.bytes).Deserialize<Value>();
        ADD_FAILURE();
    } catch (const SerializationException& failure) {
        EXPECT_EQ(failure.Message(), "failed to deserialize type Game.Player, header , _position: 0");
        EXPECT_EQ(failure.Data().at("deserialization_stack"),
                  "[0] <Game.Card>\n in cards <System.Collections.Generic.List`1<Game.Card>>\n in <Game.Player>\n");
        EXPECT_EQ(MessageOf(failure.Cause()), "enough cards");
    }
    Core::QzLogger::DefaultLogger = before;
    EXPECT_THAT(log->GetFullLogText(1000), testing::HasSubstr("error loading member \nenough cards"));
}

// Callers detect data from other builds by the exception type.
TEST(ValueTree, RethrowsExceptionsAboutUnknownVersions) {
    Stored stored(MakePlayer());
    const int32_t id = TypeRegistry::CurrentVersion(TypeOf<Range<Param<0>>>()).typeID;
    auto at = std::search(stored.bytes.begin(), stored.bytes.end(), reinterpret_cast<const uint8_t*>(&id),
                          reinterpret_cast<const uint8_t*>(&id + 1));
    ASSERT_NE(at, stored.bytes.end());
    const uint8_t version = std::exchange(at[4], 77); // an unknown version number
    EXPECT_THROW(stored.Open()->GetValue(), SerializedVersionNotFoundException);
    at[4] = version;
    at[0] ^= 1;
    EXPECT_THROW(stored.Open()->GetValue(), SerializedVersionNotFoundException);
}

// Every operation on a tree of damaged bytes must either succeed or throw.
TEST(ValueTree, OnlyThrowsForDamagedBytes) {
    const std::vector<uint8_t> bytes = Stored(MakePlayer()).bytes;
    auto read = [&](std::vector<uint8_t> changed) {
        int32_t thrown = 0;
        auto run = [&](const std::function<void(ITypeValue&, ITypeValue&)>& action) {
            try {
                Stored stored{Value()};
                stored.bytes = changed;
                const auto first = stored.Open(), second = stored.Open();
                action(*first, *second);
            } catch (const Exception&) {
                ++thrown;
            }
        };
        run([](ITypeValue& player, ITypeValue&) { player.GetValue(); });
        run([](ITypeValue& player, ITypeValue& other) { EXPECT_TRUE(player.IsEquivalentTo(other)); });
        run([](ITypeValue& player, ITypeValue& other) { EXPECT_FALSE(player.FindDifferences(other)); });
        run([](ITypeValue& player, ITypeValue&) {
            for (int32_t i = player.MemberCount(); i-- > 0;) player.Item(i).GetValue();
        });
        return thrown;
    };
    EXPECT_EQ(read(bytes), 0);
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_EQ(read({bytes.begin(), bytes.begin() + static_cast<ptrdiff_t>(length)}), 4) << length;
    int32_t thrown = 0;
    for (size_t at = 0; at < bytes.size(); ++at)
        for (uint8_t change : {0x01, 0x80}) {
            std::vector<uint8_t> changed = bytes;
            changed[at] ^= change;
            thrown += read(std::move(changed));
        }
    EXPECT_GT(thrown, static_cast<int32_t>(bytes.size()));
}
