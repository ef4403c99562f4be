// Tests that reading untrusted data always either returns a value or throws.
#include "serialization/GameGraph.h"
#include "serialization/SerializationUtil.h"
#include "serialization/binary/Nesting.h"

#include <pthread.h>

using namespace Game;

static std::vector<uint8_t> Write(const Value& value) {
    SerializationContext context;
    Writer writer(context);
    writer.Serialize(value);
    return writer.ToArray();
}

static void Read(std::vector<uint8_t> bytes) {
    SerializationContext context;
    context.directLoad = true;
    Reader reader(context, std::move(bytes));
    reader.Deserialize<Value>();
    reader.Close();
}

static void ExpectFailure(std::vector<uint8_t> bytes, std::string_view message) {
    try {
        Read(std::move(bytes));
        ADD_FAILURE() << "Read() must throw: " << message;
    } catch (const Exception& failure) {
        EXPECT_EQ(failure.Message(), message);
    }
}

TEST(HostileBytes, CauseNothingWorseThanExceptions) {
    const std::vector<uint8_t> bytes = Write(MakePlayer());
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_THROW(Read({bytes.begin(), bytes.begin() + static_cast<ptrdiff_t>(length)}), Exception) << length;

    size_t thrown = 0;
    for (size_t at = 0; at < bytes.size(); ++at)
        for (uint8_t change : {0x01, 0x7F, 0x80}) {
            std::vector<uint8_t> changed = bytes;
            changed[at] ^= change;
            try {
                Read(std::move(changed));
            } catch (const Exception&) {
                ++thrown;
            }
        }
    EXPECT_GT(thrown, bytes.size());
}

namespace {

// Writes a block of invalid data that no Writer would produce.
struct Forged {
    SerializationContext context;
    Writer writer{context};

    Forged() { writer.Write<int32_t>(0); }
    Forged& operator<<(int32_t word) {
        writer.Write<int32_t>(word);
        return *this;
    }
    std::vector<uint8_t> Block() {
        std::vector<uint8_t> bytes = writer.ToArray();
        const auto length = static_cast<int32_t>(bytes.size() - sizeof(int32_t));
        std::memcpy(bytes.data(), &length, sizeof length);
        return bytes;
    }
};

int32_t IdOf(const Type& type) { return TypeRegistry::CurrentVersion(type).typeID; }

} // namespace

TEST(HostileBytes, AreRejectedWithTheReason) {
    const int32_t list = IdOf(TypeOf<std::vector<Param<0>>>()), byte = IdOf(TypeOf<uint8_t>());
    TypeRegistry::Get(TypeOf<std::vector<uint8_t>>());
    ExpectFailure((Forged() << list << 1 << byte << INT32_MAX).Block(),
                  "a collection has more elements than there is data for");
    ExpectFailure((Forged() << IdOf(TypeOf<std::string>()) << -100).Block(), "invalid reference id -100 (pos: 98");
    ExpectFailure((Forged() << 12345).Block(), "no handler found for type 12345");
    ExpectFailure((Forged() << IdOf(TypeOf<INamed>()) << 1).Block(), "no valid constructor for type Game.INamed");
    ExpectFailure((Forged() << IdOf(TypeOf<Card>()) << 2).Block(),
                  "type Game.Card version 2 does not match the current version of 1");
    ExpectFailure((Forged() << byte << 0).Block(), "unused serialization data in direct load at position 9");

    SerializationContext throughTheTree;
    Reader reader(throughTheTree, (Forged() << list << 1 << byte << -1).Block());
    EXPECT_THROW(reader.Deserialize<Value>(), SerializationException)
        << "a list with a negative length must be rejected instead of being read as an empty list";
}

namespace {

class Chain : public Object {
public:
    static void Describe(DescriptionOf<Chain>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("next", &Chain::next).Mark(SerializedField());
    }
    Ref<Chain> next;
};

Ref<Chain> MakeChain(int32_t length) {
    Ref<Chain> chain;
    for (int32_t i = 0; i < length; ++i) {
        Ref<Chain> link = New<Chain>();
        link->next = std::move(chain);
        chain = std::move(link);
    }
    return chain;
}

} // namespace

TEST(HostileBytes, CannotBeNestedDeeperThanWrittenBytes) {
    Read(Write(MakeChain(cMaxNestingDepth)));
    EXPECT_THROW(Write(MakeChain(cMaxNestingDepth + 1)), SerializationException);

    std::vector<uint8_t> bytes(4, 0xFF);
    const int32_t id = IdOf(TypeOf<Chain>());
    for (int32_t i = 0; i <= cMaxNestingDepth; ++i) {
        int32_t words[] = {static_cast<int32_t>(bytes.size()) + 4, id, 1};
        const bool isRoot = i == cMaxNestingDepth;
        if (isRoot) words[0] += 4;
        const auto* from = reinterpret_cast<const uint8_t*>(words);
        bytes.insert(bytes.begin(), from, from + (isRoot ? 12 : 8));
    }
    ExpectFailure(std::move(bytes), "values are nested more than 1000 levels deep");
}

// A thread's stack may be too small for the maximum nesting depth.
TEST(HostileBytes, CannotOverflowTheStackOfASmallThread) {
    std::vector<uint8_t> bytes = Write(MakeChain(cMaxNestingDepth));
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setstacksize(&attributes, 512 << 10);
    pthread_t thread;
    const auto read = [](void* given) -> void* {
        const auto& bytes = *static_cast<std::vector<uint8_t>*>(given);
        ExpectFailure(bytes, "values are nested too deeply for the stack of this thread");
        SerializationContext context;
        EXPECT_THROW(Reader(context, bytes).Deserialize<Value>(), SerializationException);
        return nullptr;
    };
    ASSERT_EQ(pthread_create(&thread, &attributes, read, &bytes), 0);
    pthread_join(thread, nullptr);
    pthread_attr_destroy(&attributes);
}

namespace {

class Box : public Object {
public:
    static void Describe(DescriptionOf<Box>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("content", &Box::content).Mark(SerializedField());
    }
    Value content;
};

} // namespace

// Each reference to a list loads a new copy, so a list that contains itself is loaded again during its own load.
TEST(HostileBytes, MayPutAListIntoItself) {
    TypeRegistry::Get(TypeOf<std::vector<Value>>());
    Forged list;
    list << IdOf(TypeOf<std::vector<Param<0>>>()) << 1 << IdOf(TypeOf<Object>()) << 1;
    list << 12 << IdOf(TypeOf<Box>()) << 1 << -2; // refers to the list itself
    SerializationContext throughTheTree;
    const Value read = Reader(throughTheTree, list.Block()).Deserialize<Value>();
    const Ref<Box> box = read.As<std::vector<Value>>()[0].As<Ref<Box>>();
    EXPECT_EQ(box->content.As<std::vector<Value>>()[0].As<Ref<Box>>(), box);
    box->content = {}; // breaks the reference cycle
}

TEST(HostileBytes, CannotExpandWithoutLimit) {
    TypeRegistry::Get(TypeOf<std::vector<std::string>>());
    Forged list;
    list << IdOf(TypeOf<std::vector<Param<0>>>()) << 1 << IdOf(TypeOf<std::string>()) << 5000;
    for (int32_t i = 0; i < 5000; ++i) list.writer.WriteText(std::string(20'000, 'x'));
    ExpectFailure(list.Block(), "too many values refer to the same data");
}

// Forges a string whose bytes look like a reference, and a list of T with a reference to these bytes. The reader must
// reject the reference in the list.
template<class T> static void ExpectNoReferenceIntoAString() {
    const std::string& header = TypeRegistry::CurrentVersion(TypeOf<std::vector<T>>()).header;
    Forged list;
    list << IdOf(TypeOf<std::vector<Param<0>>>()) << 1 << IdOf(TypeOf<Object>()) << 2;
    list << 13 << IdOf(TypeOf<std::string>()) << 1;
    list.writer.Write<uint8_t>(4);
    list << -18; // the string's bytes, at position 33
    list << static_cast<int32_t>(header.size()) + 8;
    list.writer.WriteBytes({reinterpret_cast<const uint8_t*>(header.data()), header.size()});
    ExpectFailure((list << 1 << -35).Block(), "invalid reference id -35 (pos: 33");
}

TEST(HostileBytes, CannotReferToBytesInsideAString) {
    ExpectNoReferenceIntoAString<Value>();
    ExpectNoReferenceIntoAString<Prize>();
    ExpectNoReferenceIntoAString<std::optional<int32_t>>();
    ExpectNoReferenceIntoAString<std::string>();
    ExpectNoReferenceIntoAString<Array<uint8_t>>();
    ExpectNoReferenceIntoAString<Ref<Card>>();
}
