// Tests the hooks with which types and handler caches customize reading and writing.
#include "serialization/GameGraph.h"
#include "serialization/SerializationUtil.h"
#include "serialization/SerializedImmutable.h"
#include "serialization/binary/LoadObject.h"

using namespace Game;

namespace {

std::string sCalls;

class Base : public Object {
public:
    static void Describe(DescriptionOf<Base>& type) {
        type.Mark(SerializedType()
                      .PreSerialize(&Base::Prepare)
                      .PostDeserialize(&Base::Complete)
                      .PostDeserializeRoot(&Base::AtRoot, SerializationMethodInclude::DeclaredOnly));
        type.Constructor<>();
    }
    void Prepare() { sCalls += "base prepares, "; }
    void Complete() { sCalls += "base complete, "; }
    void AtRoot() { sCalls += "never, "; }
};

class Node : public Base {
public:
    static void Describe(DescriptionOf<Node>& type) {
        type.Base<Base>().Mark(SerializedType()
                                   .PreSerialize(&Node::Prepare)
                                   .PostDeserialize(&Node::Complete)
                                   .PostDeserializeRoot(&Node::AtRoot)
                                   .PostDeserializeStream(&Node::AtEnd));
        type.Constructor<>();
        type.Field("name", &Node::name).Mark(SerializedField());
        type.Field("child", &Node::child).Mark(SerializedField());
    }
    void Prepare() { sCalls += name + " prepares, "; }
    void Complete() { sCalls += name + " complete, "; }
    void AtRoot() { sCalls += name + " at root, "; }
    void AtEnd() { sCalls += name + " at end, "; }

    std::string name;
    Ref<Node> child;
};

// An immutable class. Its `load` hook passes the loaded members to the constructor.
class Price : public Object {
public:
    explicit Price(int32_t amount) : _amount(amount) {}
    static void Describe(DescriptionOf<Price>& type) {
        type.Mark(SerializedType().Load(+[](const LoadObject& parts) { return New<Price>(parts.Get<int32_t>(0)); }));
        type.Property("Amount", &Price::Amount).Mark(SerializedProperty());
    }
    int32_t Amount() const { return _amount; }

private:
    const int32_t _amount;
};

// A class whose constructor takes a reference to the new object. During a load, this reference is null.
class Loop : public Object {
public:
    explicit Loop(WeakRef<Loop> self) : self(std::move(self)) {}
    static void Describe(DescriptionOf<Loop>& type) {
        type.Mark(
            SerializedType().Load(+[](const LoadObject& parts) { return New<Loop>(parts.Get<WeakRef<Loop>>(0)); }));
        type.Field("self", &Loop::self).Mark(SerializedField());
    }
    WeakRef<Loop> self;
};

struct Secret {
    int32_t number = 0;
    static void Describe(DescriptionOf<Secret>& type) {
        type.Mark(SerializedType().Write(
            +[](Writer& writer, const Secret& secret) { writer.Write<int32_t>(-secret.number); }));
        type.Field("number", &Secret::number).Mark(SerializedField());
    }
};

class Shop : public Object {
public:
    static void Describe(DescriptionOf<Shop>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("_prize", &Shop::_prize).Mark(SerializedField{.keepsObject = true});
    }
    Ref<Node> _prize = New<Node>();
    WeakRef<Node> first = _prize;
};

template<class T> T StoreAndLoad(const T& value) {
    return SerializationUtil::DeserializeFromBase64<T>(SerializationUtil::SerializeToBase64(value), true);
}

} // namespace

TEST(SerializationHooks, AreCalledInOrder) {
    Ref<Node> parent = New<Node>();
    parent->name = "Ann";
    parent->child = New<Node>();
    parent->child->name = "Bob";
    sCalls.clear();
    const std::string text = SerializationUtil::SerializeToBase64(parent);
    EXPECT_EQ(sCalls, "base prepares, Ann prepares, base prepares, Bob prepares, ");
    sCalls.clear();
    SerializationUtil::DeserializeFromBase64<Ref<Node>>(text, true);
    EXPECT_EQ(sCalls, "base complete, Bob complete, base complete, Ann complete, Ann at root, Bob at root, "
                      "Bob at end, Ann at end, ");
}

TEST(SerializationHooks, CreateObjectsFromStoredMembers) {
    EXPECT_EQ(StoreAndLoad(New<Price>(5))->Amount(), 5);
    EXPECT_EQ(StoreAndLoad(Secret{5}).number, -5);
    Ref<Loop> loop = New<Loop>(nullptr);
    loop->self = loop;
    EXPECT_TRUE(StoreAndLoad(loop)->self.IsEmpty());
    EXPECT_EQ(StoreAndLoad(New<SerializedImmutable<std::string>>("x"))->Data, "x");
}

TEST(SerializationHooks, KeepObjectsThatTheConstructorCreated) {
    Ref<Shop> shop = New<Shop>();
    shop->_prize->name = "gold";
    Ref<Shop> loaded = StoreAndLoad(shop);
    EXPECT_EQ(loaded->_prize->name, "gold");
    EXPECT_EQ(loaded->first, loaded->_prize);
}

TEST(SerializationHooks, ApplyToTheirCacheAndItsChildren) {
    auto cache = TypeHandler::Cache::Global()->CreateCache();
    cache->GetHandler(TypeOf<Card>()).hooks.create = [](const Type&) -> Ref<Object> {
        Ref<Card> card = New<Card>();
        card->owner = Ref<Object>(card);
        return card;
    };
    cache->GetHandler(TypeOf<Range<Param<0>>>()).hooks.postDeserialize = [](const Place& range) {
        sCalls += range.GetType().FullName() + ", ";
    };
    auto child = cache->CreateCache();
    child->GetHandler(TypeOf<Card>()).hooks.postDeserialize = [](const Place& card) {
        sCalls += static_cast<Card&>(*static_cast<Object*>(card.Address())).name + ", ";
    };

    const std::string text = SerializationUtil::SerializeToBase64(MakePlayer());
    sCalls.clear();
    SerializationUtil::DeserializeFromBase64<Ref<Player>>(text, child, true);
    EXPECT_EQ(sCalls, "Game.Range`1<System.Int32>, king, ace, ace, Game.Range`1<System.String>, ");
    sCalls.clear();
    SerializationUtil::DeserializeFromBase64<Ref<Player>>(text, true);
    EXPECT_EQ(sCalls, "");
}

TEST(SerializationHooks, GetTheDataOfFailedLoads) {
    SerializationContext context;
    context.directLoad = true;
    const std::string text = SerializationUtil::SerializeToBase64(New<Price>(5));
    Reader reader(context, DecodeBase64(text));
    try {
        reader.Deserialize<Ref<Node>>();
        ADD_FAILURE();
    } catch (const InvalidCastException&) {
    }
    std::vector<uint8_t> bytes = DecodeBase64(text);
    bytes[8] = 77;
    std::map<std::string, std::string> reported;
    context.maxExceptionDataSize = 4;
    context.handleLargeExceptionData = [&](const std::map<std::string, std::string>& data) { reported = data; };
    EXPECT_THROW(Reader(context, bytes).Deserialize<Value>(), SerializedVersionNotCurrentException);
    EXPECT_EQ(reported["encoded_data"], EncodeBase64(bytes));
    context.maxExceptionDataSize = 1024;
    try {
        Reader(context, bytes).Deserialize<Value>();
    } catch (const SerializedVersionNotCurrentException& failure) {
        EXPECT_EQ(failure.Data().at("encoded_data"), EncodeBase64(bytes));
    }
}
