#include "core/numbers/FixedPointNumber.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"
#include "serialization/versions/BuiltinTypes.h"

#include <gtest/gtest.h>

namespace Qz::Serialization {
namespace {

using Core::Math::FixedPointNumber;
using Bytes = std::vector<uint8_t>;

const Coding& FixedPointCoding() { return *FindBuiltinType(TypeOf<FixedPointNumber>())->coding; }

FixedPointNumber ReadFrom(const Bytes& bytes) {
    SerializationContext context;
    Reader reader(context, bytes);
    FixedPointNumber number;
    FixedPointCoding().read(reader, &number);
    EXPECT_EQ(reader.Remaining(), 0);
    return number;
}

TEST(FixedPointForm, UsesOneWordForNumbersBelowOneAndTwoForOthers) {
    const std::pair<int64_t, Bytes> cases[] = {
        {0, {0x00, 0x00, 0x00, 0x00}},
        {1, {0x01, 0x00, 0x00, 0x00}},
        {-1, {0xFF, 0xFF, 0xFF, 0xBF}},
        {0x20000000, {0x00, 0x00, 0x00, 0x20}},
        {-0x20000000, {0x00, 0x00, 0x00, 0xA0}},
        {0x3FFFFFFF, {0xFF, 0xFF, 0xFF, 0x3F}},
        {-0x3FFFFFFF, {0x01, 0x00, 0x00, 0x80}},
        {0x40000000, {0x00, 0x00, 0x00, 0x40, 0x00, 0x00, 0x00, 0x40}},
        {-0x40000000, {0xFF, 0xFF, 0xFF, 0xFF, 0x00, 0x00, 0x00, 0xC0}},
        {5 * FixedPointNumber::OneL, {0x01, 0x00, 0x00, 0x40, 0x00, 0x00, 0x00, 0x40}},
        {-5 * FixedPointNumber::OneL, {0xFE, 0xFF, 0xFF, 0xFF, 0x00, 0x00, 0x00, 0xC0}},
        {FixedPointNumber::PiL, {0x00, 0x00, 0x00, 0x40, 0xA2, 0xDA, 0x0F, 0xC9}},
        {FixedPointNumber::MaxValue.Raw(), {0xFF, 0xFF, 0xFF, 0x7F, 0xFF, 0xFF, 0xFF, 0xFF}},
        {FixedPointNumber::MinValue.Raw(), {0x00, 0x00, 0x00, 0xC0, 0x00, 0x00, 0x00, 0x00}},
    };
    for (const auto& [raw, bytes] : cases) {
        SCOPED_TRACE(raw);
        const auto number = FixedPointNumber::CreateRaw(raw);
        SerializationContext context;
        Writer writer(context);
        FixedPointCoding().write(writer, &number);
        EXPECT_EQ(Bytes(writer.Bytes().begin(), writer.Bytes().end()), bytes);
        EXPECT_EQ(ReadFrom(bytes), number);
    }
}

TEST(FixedPointForm, RejectsNumbersOutOfRange) {
    SerializationContext context;
    Writer writer(context);
    for (int64_t raw : {FixedPointNumber::MaxValue.Raw() + 1, FixedPointNumber::MinValue.Raw() - 1}) {
        const auto number = FixedPointNumber::CreateRaw(raw);
        EXPECT_THROW(FixedPointCoding().write(writer, &number), Exception);
    }
    EXPECT_EQ(writer.Position(), 0);
}

TEST(FixedPointForm, ReadsNumbersBelowOneInTwoWordsToo) {
    EXPECT_EQ(ReadFrom({0x00, 0x00, 0x00, 0x40, 0x01, 0x00, 0x00, 0x00}).Raw(), 1);
    EXPECT_EQ(ReadFrom({0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF}).Raw(), -1);
    EXPECT_ANY_THROW(ReadFrom({0x00, 0x00, 0x00, 0x40, 0x01, 0x00, 0x00}));
}

} // namespace
} // namespace Qz::Serialization
