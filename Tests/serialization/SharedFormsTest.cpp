// Tests strings, arrays and lists that are written once and shared by several members. The members may have different
// types.
#include "runtime/types/Array.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"
#include "serialization/versions/SerializedTypeRef.h"

using namespace Qz;
using namespace Qz::Serialization;

namespace Shared {

struct Places {
    Array<uint8_t> a;
    Value b, c;
    Array<uint8_t> d;
    std::vector<int32_t> e;
    Value f;
    static void Describe(DescriptionOf<Places>&);
};
QZ_SERIALIZED_RECORD(Places, a, b, c, d, e, f)

struct Texts {
    Value a;
    std::string b;
    Value c;
    SerializedTypeRef d;
    std::string e;
    SerializedTypeRef f;
    Value g;
    static void Describe(DescriptionOf<Texts>&);
};
QZ_SERIALIZED_RECORD(Texts, a, b, c, d, e, f, g)

template<class T> int32_t IdOf() { return TypeRegistry::CurrentVersion(TypeOf<T>()).typeID; }

class SharedForms : public testing::TestWithParam<bool> {
protected:
    SharedForms() { context.directLoad = GetParam(); }

    SerializationContext context;
    Writer writer{context};
};
INSTANTIATE_TEST_SUITE_P(, SharedForms, testing::Bool(),
                         [](const auto& directly) { return directly.param ? "Directly" : "ThroughTheTree"; });

// Simulates a writer that shares arrays and lists as well as strings.
TEST_P(SharedForms, AreReadThroughReferencesFromMembersOfOtherTypes) {
    const auto word = [&](int32_t value) { writer.Write<int32_t>(value); };
    const auto here = [&] { return static_cast<int32_t>(writer.Position()); };
    const auto bytes = [&](std::vector<uint8_t> values) {
        word(static_cast<int32_t>(values.size()));
        writer.WriteBytes(values);
    };
    TypeRegistry::Get(TypeOf<Places>());
    word(59);
    word(IdOf<Places>());
    word(1);
    const int32_t a = here();
    bytes({7, 8});
    word(-a - 2); // `b` refers to `a`
    const int32_t c = here();
    word(9);
    word(IdOf<Array<uint8_t>>());
    bytes({9});
    word(-c - 2); // `d` refers to `c`
    const int32_t e = here();
    word(16);
    word(IdOf<std::vector<int32_t>>());
    word(2);
    word(5);
    word(6);
    word(-e - 2); // `f` refers to `e`
    ASSERT_EQ(here(), 59 + 4);
    word(-a - 2); // two separate values that refer to `a` and `e`
    word(-e - 2);

    Reader reader(context, writer.ToArray());
    const auto places = reader.Deserialize<Places>();
    EXPECT_EQ(places.b, Value(Array<uint8_t>{7, 8}));
    EXPECT_EQ(places.c, Value(Array<uint8_t>{9}));
    EXPECT_EQ(places.d, Array<uint8_t>{9});
    EXPECT_EQ(places.f, Value(std::vector<int32_t>{5, 6}));
    EXPECT_EQ(reader.Deserialize<Array<uint8_t>>(), (Array<uint8_t>{7, 8}));
    EXPECT_EQ(reader.Deserialize<std::vector<int32_t>>(), (std::vector<int32_t>{5, 6}));
}

// In a member of type Value, a string is written as a block, and later equal strings refer to that block. Type names
// aren't shared with equal strings.
TEST_P(SharedForms, KeepStringsApartFromNamesOfTypes) {
    const std::string name = TypeOf<Places>().FullName();
    writer.Serialize(Texts{"hi", "hi", "hi", &TypeOf<Places>(), name, &TypeOf<Places>(), name});
    const std::vector<uint8_t> written = writer.ToArray();
    const auto wordAt = [&](size_t position) {
        int32_t word;
        std::memcpy(&word, written.data() + position, sizeof word);
        return word;
    };
    EXPECT_EQ(wordAt(12), 11); // length of the block of `a`
    EXPECT_EQ(wordAt(27), -14);
    EXPECT_EQ(wordAt(31), -14);
    EXPECT_EQ(wordAt(35), 13); // length of the type name in `d`
    EXPECT_EQ(wordAt(53), 13); // length of the string in `e`
    EXPECT_EQ(wordAt(71), -37);
    EXPECT_EQ(wordAt(75), -55);

    const auto texts = Reader(context, written).Deserialize<Texts>();
    EXPECT_EQ(texts.a, Value("hi"));
    EXPECT_EQ(texts.b, "hi");
    EXPECT_EQ(texts.c, Value("hi"));
    EXPECT_EQ(texts.e, name);
    EXPECT_EQ(texts.g, Value(name));
}

} // namespace Shared
