#include "serialization/versions/TypeRegistry.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/types/Array.h"
#include "runtime/types/Types.h"
#include "serialization/GameGraph.h"
#include "serialization/SerializationException.h"
#include "serialization/versions/TypeNames.h"

using namespace Game;

namespace {

class Level0 : public Object {
public:
    static void Describe(DescriptionOf<Level0>& type) {
        type.Mark(SerializedType());
        type.Field("text", &Level0::text).Mark(SerializedField());
        type.Field("hidden", &Level0::hidden);
        type.Property("Name", &Level0::Name).Mark(SerializedProperty());
    }
    virtual std::string Name() const { return text; }
    std::string text;
    int32_t hidden = 0;
};

class Level1 : public Level0 {
public:
    static void Describe(DescriptionOf<Level1>& type) {
        type.Base<Level0>().Mark(SerializedType());
        type.Field("decimal", &Level1::decimal).Mark(SerializedField());
        type.Field("text", &Level1::text).Mark(SerializedField());
        type.Field("suit", &Level1::suit).Mark(SerializedField());
        type.Field("beta", &Level1::beta).Mark(SerializedField());
        type.Field("Alpha", &Level1::alpha).Mark(SerializedField());
        type.Field("flag", &Level1::flag).Mark(SerializedField());
        type.Field("number", &Level1::number).Mark(SerializedField());
        type.Field("maybe", &Level1::maybe).Mark(SerializedField());
        type.Property("Name", &Level1::Name).Mark(SerializedProperty());
    }
    Decimal decimal;
    std::string text;
    Suit suit = Suit::None;
    int32_t beta = 0, alpha = 0;
    bool flag = false;
    int64_t number = 0;
    std::optional<bool> maybe;
};

std::string NamesOf(const Type& type) {
    std::string names;
    for (const MemberVersionInfo& member : TypeRegistry::CurrentVersion(type).members)
        names += (names.empty() ? "" : " ") + member.name + std::to_string(member.depth);
    return names;
}

struct Hidden {
    int32_t number;
};

} // namespace

// Members are sorted by class, with base classes first, then by size, then by name. An overridden property counts as
// one member.
TEST(TypeRegistry, OrdersMembers) {
    EXPECT_EQ(NamesOf(TypeOf<Level1>()), "text1 flag0 suit0 Alpha0 beta0 number0 decimal0 maybe0 Name0 text0");
    const TypeVersionInfo& version = TypeRegistry::CurrentVersion(TypeOf<Level1>());
    EXPECT_EQ(version.FindMember("text"), 9);
    EXPECT_EQ(version.FindMember("text", 1), 0);
    EXPECT_EQ(version.FindMember("hidden"), -1);
}

// A type parameter counts as large, regardless of the actual size of the argument.
TEST(TypeRegistry, GenericInstancesHaveTheMemberOrderOfTheirDefinition) {
    EXPECT_EQ(NamesOf(TypeOf<Range<bool>>()), "length0 first0");
    EXPECT_EQ(NamesOf(TypeOf<Range<Param<0>>>()), "length0 first0");
}

TEST(TypeRegistry, ReportsAssignabilityAndNamesOfTypes) {
    const TypeVersionInfo& card = TypeRegistry::CurrentVersion(TypeOf<Card>());
    const TypeVersionInfo& named = TypeRegistry::CurrentVersion(TypeOf<INamed>());
    const TypeVersionInfo& level0 = TypeRegistry::CurrentVersion(TypeOf<Level0>());
    EXPECT_TRUE(named.IsAssignableFrom(&card));
    EXPECT_FALSE(card.IsAssignableFrom(&named));
    EXPECT_TRUE(level0.IsAssignableFrom(&TypeRegistry::CurrentVersion(TypeOf<Level1>())));
    EXPECT_TRUE(TypeRegistry::ObjectVersion().IsAssignableFrom(&card));
    EXPECT_FALSE(card.IsAssignableFrom(nullptr));

    const TypeVersionInfo& cards = TypeRegistry::DeclaredVersion(StorageOf<std::vector<WeakRef<Card>>>::cStorage);
    EXPECT_EQ(cards.VersionName(),
              "System.Collections.Generic.List`1<Qz.Serialization.WeakSerializedRef`1<Game.Card>:0>");
    EXPECT_EQ(cards.TypeName(), "List<WeakSerializedRef<Card>>");
    EXPECT_EQ(SimpleName("Game.Pair`2"), "Pair");
    EXPECT_EQ(cards.FormatError("bad"), "bad (type_name = " + cards.fullName + ", type_version = 1)");
}

TEST(TypeRegistry, FindsTypesByTheirStoredIds) {
    Types::Register({&TypeOf<Array<Level0>>()});
    const int32_t id = TypeNames::IdOf("(anonymous namespace).Level0[]");
    ASSERT_NE(TypeRegistry::Find(id), nullptr);
    EXPECT_EQ(TypeRegistry::Find(id)->type, &TypeOf<Array<Level0>>());
    EXPECT_EQ(TypeRegistry::Find(12345), nullptr);

    TypeRegistry::Clear(); // built-in types must be found even after Clear()
    EXPECT_NE(TypeRegistry::Find(TypeNames::IdOf("System.TimeSpan")), nullptr);
}

TEST(TypeRegistry, RejectsTypesThatCannotBeStored) {
    EXPECT_EQ(TypeRegistry::Find(TypeOf<Hidden>()), nullptr);
    EXPECT_EQ(TypeRegistry::Find(TypeOf<std::vector<Hidden>>()), nullptr);
    EXPECT_THROW(TypeRegistry::CurrentVersion(TypeOf<Hidden>()), SerializationException);
    EXPECT_THROW(TypeRegistry::CurrentVersion(TypeOf<Card>()).record->GetVersion(7),
                 SerializedVersionNotFoundException);
}
