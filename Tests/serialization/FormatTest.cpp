// Tests the exact bytes of the binary format, because stored data and other machines rely on them.
#include "core/utilities/QzColor.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Array.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"
#include "serialization/versions/SerializedTypeRef.h"
#include "serialization/versions/TypeNames.h"

using namespace Qz;
using namespace Qz::Serialization;
using Core::Math::FixedPointNumber;

namespace Format {

enum class Suit : int16_t { None, Hearts };
void Describe(DescriptionOf<Suit>&);
QZ_ENUMERATION(Suit, None, Hearts)

class A : public Object {
public:
    static void Describe(DescriptionOf<A>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("s", &A::s).Mark(SerializedField());
        type.Field("x", &A::x).Mark(SerializedField());
        type.Field("b", &A::b).Mark(SerializedField());
        type.Field("self", &A::self).Mark(SerializedField());
        type.Field("t", &A::t).Mark(SerializedField());
    }
    std::string s;
    int32_t x = 0;
    bool b = false;
    WeakRef<A> self;
    std::string t;
};

struct Nine {
    bool a, b, c, d, e, f, g, h, i;
    int32_t number;
    static void Describe(DescriptionOf<Nine>&);
};
QZ_SERIALIZED_RECORD(Nine, a, b, c, d, e, f, g, h, i, number)

std::string Hex(std::span<const uint8_t> bytes) {
    std::string text;
    for (uint8_t byte : bytes) {
        if (!text.empty()) text += ' ';
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}
std::string HexId(std::string_view name) {
    const int32_t id = TypeNames::IdOf(name);
    return Hex({reinterpret_cast<const uint8_t*>(&id), sizeof id});
}

// Returns the value's bytes as hexadecimal text, without its type. Also checks that the value can be read back.
template<class T> std::string BytesOf(const T& value) {
    SerializationContext context;
    context.directLoad = true;
    Writer writer(context);
    writer.SerializeValue(value);
    std::string bytes = Hex(writer.Bytes());
    writer.Reset();
    writer.Serialize(value);
    Reader reader(context, writer.ToArray());
    EXPECT_EQ(reader.Deserialize<T>(), value) << bytes;
    EXPECT_EQ(reader.Remaining(), 0);
    return bytes;
}

} // namespace Format

using namespace Format;

TEST(SerializedFormat, BuiltinTypesKeepTheirBytes) {
    EXPECT_EQ(BytesOf(true), "01");
    EXPECT_EQ(BytesOf(int8_t{-2}), "fe");
    EXPECT_EQ(BytesOf(u'A'), "41");
    EXPECT_EQ(BytesOf(u'\u20AC'), "e2 82 ac");
    EXPECT_EQ(BytesOf(Suit::Hearts), "01 00");
    EXPECT_EQ(BytesOf(int64_t{-2}), "fe ff ff ff ff ff ff ff");
    EXPECT_EQ(BytesOf(1.5f), "00 00 c0 3f");
    EXPECT_EQ(BytesOf(Decimal::Parse("-1.5")), "0f 00 00 00 00 00 00 00 00 00 00 00 00 00 01 80");
    EXPECT_EQ(BytesOf(TimeSpan{1}), "01 00 00 00 00 00 00 00");
    EXPECT_EQ(BytesOf(DateTime(2, DateTimeKind::Utc)), "02 00 00 00 00 00 00 00 01");
    EXPECT_EQ(BytesOf(Core::Math::Vector3<int16_t>{1, 2, 3}), "01 00 02 00 03 00");
    EXPECT_EQ(BytesOf(Core::Math::Vector2<FixedPointNumber>{FixedPointNumber(1), FixedPointNumber::OneHalf}),
              "00 00 00 40 00 00 00 40 00 00 00 20");
    EXPECT_EQ(BytesOf(Core::QzColor::blue), "00 00 00 00 00 00 00 00 00 00 00 40 00 00 00 40 00 00 00 40 00 00 00 40");
    EXPECT_EQ(BytesOf(std::string()), "00 00 00 00");
    EXPECT_EQ(BytesOf(std::string("h\U0001F600")), "03 00 00 00 05 68 f0 9f 98 80");
    EXPECT_EQ(BytesOf(Array<uint8_t>{7, 8}), "02 00 00 00 07 08");
    EXPECT_EQ(BytesOf(Array<uint8_t>()), "00 00 00 00");
    EXPECT_EQ(BytesOf(Array<char16_t>{u'h', u'\u00E9'}), "02 00 00 00 68 c3 a9");
    EXPECT_EQ(BytesOf(Array<char16_t>{0xD83D, 0xDE00, u'!'}), "03 00 00 00 f0 9f 98 80 21");
    EXPECT_THROW(BytesOf(Array<char16_t>{0xD83D, u'!'}), ArgumentException);
    EXPECT_EQ(BytesOf(SerializedTypeRef()), "ff ff ff ff");
    EXPECT_EQ(BytesOf(SerializedTypeRef::FromName("Gone")), "04 00 00 00 04 47 6f 6e 65");
}

// Members are sorted by size, then by name. The second "hi" is written as a reference to the first, and `self` as a
// reference to the object's own block.
TEST(SerializedFormat, ObjectsStoreTheirMembersBySize) {
    Ref<A> a = New<A>();
    a->b = true;
    a->x = 5;
    a->s = a->t = "hi";
    a->self = a;
    SerializationContext context;
    Writer writer(context);
    writer.Serialize(a);
    EXPECT_EQ(Hex(writer.Bytes()), "1c 00 00 00 " + HexId("Format.A") +
                                       " 01 00 00 00 01 05 00 00 00 02 00 00 00 02 68 69 fe ff ff ff ed ff ff ff");
    writer.Reset();
    writer.Serialize(Value());
    EXPECT_EQ(Hex(writer.Bytes()), "ff ff ff ff");
}

// The bytes of all booleans precede the number.
TEST(SerializedFormat, EightBooleansShareAByte) {
    SerializationContext context;
    Writer writer(context);
    writer.SerializeValue(Nine{true, false, true, false, false, false, false, true, true, 5});
    EXPECT_EQ(Hex(writer.Bytes()), "0a 00 00 00 " + HexId("Format.Nine") + " 85 01 05 00 00 00");
}

TEST(SerializedFormat, NumbersCanBeWrittenInGroupsOfSevenBits) {
    SerializationContext context;
    Writer writer(context);
    for (uint64_t number : {0, 127, 128}) writer.Write7BitEncoded(number);
    for (int64_t number : {-1, 64, -128}) writer.Write7BitEncoded(number);
    EXPECT_EQ(Hex(writer.Bytes()), "00 7f 80 01 7f c0 00 80 7f");
    Reader reader(context, writer.ToArray());
    for (uint64_t number : {0, 127, 128}) EXPECT_EQ(reader.Read7BitEncodedUInt64(), number);
    for (int32_t number : {-1, 64, -128}) EXPECT_EQ(reader.Read7BitEncodedInt32(), number);
    Reader endless(context, std::vector<uint8_t>(11, 0x80));
    EXPECT_THROW(endless.Read7BitEncodedUInt32(), FormatException);
}

TEST(SerializedFormat, ConvertsToAndFromBase64) {
    EXPECT_EQ(SerializationUtil::SerializeToBase64(Ref<A>()), "/////w==");
    EXPECT_FALSE(SerializationUtil::DeserializeFromBase64<Ref<A>>(" /////w == ", true));
    EXPECT_THROW(SerializationUtil::DeserializeFromBase64<int32_t>("/////w==", true), SerializationException);
    EXPECT_THROW(SerializationUtil::DeserializeFromBase64<Ref<A>>("/////", true), FormatException);
}

TEST(SerializedFormat, ErrorsNameBothTypesIfTheRootHasTheWrongType) {
    try {
        SerializationUtil::DeserializeFromBase64<Ref<A>>(SerializationUtil::SerializeToBase64(5), false);
        FAIL();
    } catch (const SerializationException& failure) {
        EXPECT_EQ(failure.Message(), "invalid cast: unable to assign type Format.A from type System.Int32");
    }
}

TEST(SerializedFormat, UsesStoredNamesOfTypes) {
    EXPECT_EQ(TypeNames::IdOf("[]"), TypeNames::cArray);
    EXPECT_EQ(TypeNames::IdOf(""), TypeNames::cNone);
    EXPECT_EQ(TypeNames::Find(TypeNames::IdOf("Format.NeverSeen")), nullptr);
    const int32_t id = TypeNames::Register("Format.Seen");
    EXPECT_EQ(*TypeNames::Find(id), "Format.Seen");

    using Nested = std::vector<std::optional<int32_t>>;
    EXPECT_EQ(TypeOf<Array<Nested>>().FullName(),
              "System.Collections.Generic.List`1<System.Nullable`1<System.Int32>>[]");
    EXPECT_EQ(TypeOf<std::vector<WeakRef<A>>>().FullName(),
              "System.Collections.Generic.List`1<Qz.Serialization.WeakSerializedRef`1<Format.A>>");
}
