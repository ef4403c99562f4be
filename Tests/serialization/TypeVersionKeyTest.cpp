#include "serialization/versions/TypeVersionKey.h"

#include "runtime/Exception.h"
#include "runtime/types/Array.h"
#include "serialization/versions/TypeNames.h"
#include "serialization/versions/TypeRegistry.h"

using namespace Qz;
using namespace Qz::Serialization;

static TypeVersionKey Key(std::string_view name, int32_t version = 1, std::vector<TypeVersionKey> parameters = {}) {
    return {TypeNames::IdOf(name), version, std::move(parameters)};
}

TEST(TypeVersionKey, IsReadFromText) {
    const std::pair<const char*, TypeVersionKey> cases[] = {
        {" Name ", Key("Name")},
        {"Name:0", Key("Name", 0)},
        {"A< B , C >", Key("A<B, C>", 1, {Key("B"), Key("C")})},
        {"A<B:3>:2", Key("A<B>", 2, {Key("B", 3)})},
        {"A<B[]>", Key("A<B[]>", 1, {TypeVersionKey::ArrayOf(Key("B"))})},
        {"A:2[][]", TypeVersionKey::ArrayOf(TypeVersionKey::ArrayOf(Key("A", 2)))},
        {"System.Byte[]", Key("System.Byte[]")},
        {"System.Byte[][]", TypeVersionKey::ArrayOf(Key("System.Byte[]"))},
        {"Qz.Core.Math.Vector2`1<System.Int32>", Key("Qz.Core.Math.Vector2`1<System.Int32>")},
    };
    for (const auto& [text, key] : cases) {
        EXPECT_EQ(TypeVersionKey::Parse(text), key) << text;
        EXPECT_EQ(TypeVersionKey::Parse(text).GetHashCode(), key.GetHashCode()) << text;
    }
    EXPECT_NE(Key("A", 1, {Key("B", 2)}), Key("A", 1, {Key("B", 3)}));
}

TEST(TypeVersionKey, RejectsInvalidText) {
    const std::pair<const char*, const char*> cases[] = {
        {"A:2<B>", "unexpected character '<' at position 3"},
        {"A[]:2", "unexpected character ':' at position 3"},
        {"A B", "unexpected character 'B' at position 2"},
        {"\tA", "unexpected character '\t' at position 0"},
        {"A[,]", "badly formatted string"},
        {"A<,B>", "badly formatted string"},
        {"A:", "badly formatted string"},
        {"A[", "badly formatted string"},
        {"A<B", "unexpected end of string"},
        {"A<B>>", "Input string was not in a correct format."},
    };
    for (const auto& [text, message] : cases) {
        try {
            TypeVersionKey::Parse(text);
            ADD_FAILURE() << text;
        } catch (const FormatException& failure) {
            EXPECT_EQ(failure.Message(), message) << text;
        }
    }
    EXPECT_THROW(TypeVersionKey::Parse(""), ArgumentException);
    EXPECT_THROW(TypeVersionKey::Parse("A:99999999999"), OverflowException);
}

TEST(TypeVersionKey, IsTheSameForParsedAndCurrentVersions) {
    const TypeVersionInfo& version = TypeRegistry::CurrentVersion(TypeOf<Array<std::vector<int32_t>>>());
    EXPECT_EQ(version.Key(), TypeVersionKey::Parse("System.Collections.Generic.List`1<System.Int32>[]"));
    EXPECT_EQ(version.TypeName(), "List<int>[]");
    EXPECT_EQ(version.VersionName(), "System.Collections.Generic.List`1<System.Int32>[]");
    EXPECT_EQ(TypeRegistry::DeclaredVersion(TypeOf<Object>(), Hold::Weakly).Key(),
              TypeVersionKey::Parse("Qz.Serialization.WeakSerializedRef`1<System.Object>:0"));
}
