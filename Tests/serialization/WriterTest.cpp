#include "serialization/GameGraph.h"
#include "serialization/SerializationUtil.h"

using namespace Game;

namespace {

struct TestWriter {
    SerializationContext context;
    Writer writer;
    explicit TestWriter(bool optimize = false) : writer(context, optimize) { context.directLoad = true; }
    Reader Read() { return Reader(context, writer.ToArray()); }
};

Ref<Card> MakeCard(std::string name) {
    Ref<Card> card = New<Card>();
    card->name = std::move(name);
    return card;
}

} // namespace

// Values can refer to objects in earlier values until reference tracking is reset.
TEST(Writer, WritesEarlierObjectsAsReferences) {
    TestWriter stream;
    const Ref<Card> ace = MakeCard("ace");
    auto sizeOf = [&, at = size_t{0}](const auto& value) mutable {
        stream.writer.Serialize(value);
        return stream.writer.Position() - std::exchange(at, stream.writer.Position());
    };
    const size_t size = sizeOf(ace);
    EXPECT_TRUE(stream.writer.IsReferenceTracked(ace));
    EXPECT_EQ(sizeOf(ace), 4);
    Reader reader = stream.Read();
    const auto loaded = reader.Deserialize<Ref<Card>>();
    EXPECT_EQ(reader.Deserialize<Ref<Card>>(), loaded);

    stream.writer.ResetReferenceTracking();
    EXPECT_EQ(sizeOf(ace), size);
}

TEST(Writer, DistinguishesTemporaryObjectsAtOneAddress) {
    TestWriter stream;
    for (const char* name : {"a", "b", "c"}) stream.writer.Serialize(MakeCard(name));
    Reader reader = stream.Read();
    for (const char* name : {"a", "b", "c"}) EXPECT_EQ(reader.Deserialize<Ref<Card>>()->name, name);
}

// A block that repeats an earlier one is replaced with a reference. Later references to objects in the repeated block
// point to the earlier block.
TEST(Writer, ReplacesRepeatedBlocksWithReferences) {
    TestWriter plain, optimized(true);
    const std::vector<Ref<Card>> cards{MakeCard(""), MakeCard(""), MakeCard("x")};
    const std::vector<Value> values{cards[0], cards[1], cards[2], cards[1], cards[0], cards[2]};
    plain.writer.Serialize(values);
    optimized.writer.Serialize(values);
    EXPECT_LT(optimized.writer.Position(), plain.writer.Position());

    const auto loaded = optimized.Read().Deserialize<std::vector<Value>>();
    ASSERT_EQ(loaded.size(), 6);
    EXPECT_EQ(loaded[3], loaded[0]);
    EXPECT_EQ(loaded[4], loaded[0]);
    EXPECT_EQ(loaded[5].As<Ref<Card>>()->name, "x");
    EXPECT_EQ(loaded[5], loaded[2]);
}

TEST(Writer, LeavesOutObjectsWithOnlyWeakReferences) {
    const Ref<Player> player = MakePlayer();
    const Ref<Card> lost = MakeCard("lost");
    player->lost = lost;
    TestWriter all, owned;
    all.writer.Serialize(player);
    owned.writer.TrackReferences(player);
    owned.writer.Serialize(player);
    EXPECT_LT(owned.writer.Position(), all.writer.Position());
    player->lost = nullptr;
    EXPECT_EQ(SerializationUtil::SerializeToBase64(player), EncodeBase64(owned.writer.Bytes()));
}

TEST(Writer, ThrowsForTypesThatCannotBeStored) {
    struct Unknown {
        int32_t number;
    };
    TestWriter stream;
    EXPECT_THROW(stream.writer.Serialize(Unknown{5}), SerializationException);
    stream.context.Dispose();
    EXPECT_THROW(stream.context.TypeHandlerCache(), ObjectDisposedException);
}
