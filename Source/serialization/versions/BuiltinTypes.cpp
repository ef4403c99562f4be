#include "serialization/versions/BuiltinTypes.h"

#include "core/utilities/QzColor.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "runtime/text/Utf.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Array.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"
#include "serialization/versions/SerializedTypeRef.h"

#include <unordered_map>

namespace Qz::Serialization {

using Core::Math::FixedPointNumber;
using Core::Math::Vector2;
using Core::Math::Vector3;

namespace {

// A character is stored as one to three bytes of UTF-8. Half of a surrogate pair can't be stored.
void WriteCoded(Writer& writer, char16_t unit) {
    if (unit >= 0xD800 && unit < 0xE000) throw ArgumentException("half of a surrogate pair can't be written", "ch");
    std::string bytes;
    AppendUtf8(bytes, unit);
    writer.WriteBytes({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}
void ReadCoded(Reader& reader, char16_t& unit) {
    const auto first = reader.Peek<uint8_t>();
    const size_t size = first < 0x80 ? 1 : first < 0xE0 ? 2 : 3;
    const std::string_view bytes(reinterpret_cast<const char*>(reader.TakeBytes(size)), size);
    size_t at = 0;
    unit = static_cast<char16_t>(DecodeUtf8(bytes, at));
}

void WriteCoded(Writer& writer, const Decimal& number) {
    for (int32_t word : number.ToBits()) writer.Write<int32_t>(word);
}
void ReadCoded(Reader& reader, Decimal& number) {
    std::array<int32_t, 4> words;
    for (int32_t& word : words) word = reader.Read<int32_t>();
    number = Decimal::FromBits(words);
}

// Numbers between -1 and 1 are stored in one 32-bit word, all others in two. Bit 30 of the first word tells them apart.
void WriteCoded(Writer& writer, FixedPointNumber number) {
    constexpr int32_t cFlag = FixedPointNumber::Serialize64BitFlagInt32;
    const int64_t raw = number.Raw();
    if (raw > -cFlag && raw < cFlag) return writer.Write<int32_t>(static_cast<int32_t>(raw < 0 ? raw - cFlag : raw));
    if (number < FixedPointNumber::MinValue || number > FixedPointNumber::MaxValue)
        throw Exception("Attempting to serialize number out of serialization range for dynamic compression.");
    writer.Write<int32_t>(static_cast<int32_t>(raw >> 32) | cFlag);
    writer.Write<uint32_t>(static_cast<uint32_t>(raw));
}
void ReadCoded(Reader& reader, FixedPointNumber& number) {
    constexpr int32_t cFlag = FixedPointNumber::Serialize64BitFlagInt32;
    const auto word = reader.Read<int32_t>();
    if (!(word & cFlag)) {
        number = FixedPointNumber::CreateRaw(word < 0 ? int64_t{word} + cFlag : word);
        return;
    }
    const int64_t high = word < 0 ? word : word & ~cFlag;
    number = FixedPointNumber::CreateRaw(high << 32 | reader.Read<uint32_t>());
}

void WriteCoded(Writer& writer, const Core::QzColor& color) {
    for (FixedPointNumber component : {color.r, color.g, color.b, color.a}) WriteCoded(writer, component);
}
void ReadCoded(Reader& reader, Core::QzColor& color) {
    for (FixedPointNumber* component : {&color.r, &color.g, &color.b, &color.a}) ReadCoded(reader, *component);
}

void WriteCoded(Writer& writer, DateTime time) {
    writer.Write<int64_t>(time.Ticks());
    writer.Write<uint8_t>(static_cast<uint8_t>(time.Kind()));
}
void ReadCoded(Reader& reader, DateTime& time) {
    const auto ticks = reader.Read<int64_t>();
    const auto kind = reader.Read<uint8_t>();
    if (kind > static_cast<uint8_t>(DateTimeKind::Local)) throw SerializationException("invalid kind of date-time");
    time = DateTime(ticks, static_cast<DateTimeKind>(kind));
}

void WriteCoded(Writer& writer, const SerializedTypeRef& type) {
    if (type.GetType())
        writer.WriteTypeName(*type.GetType());
    else if (!type.TypeName().empty())
        writer.WriteNewText(type.TypeName()); // this build doesn't have the type
    else
        writer.Write<int32_t>(-1);
}
void ReadCoded(Reader& reader, SerializedTypeRef& type) {
    std::string name;
    reader.ReadText(name);
    type = SerializedTypeRef::FromName(std::move(name));
}

template<class T> void WriteCoded(Writer& writer, const Vector2<T>& vector) {
    WriteCoded(writer, vector.x);
    WriteCoded(writer, vector.y);
}
template<class T> void ReadCoded(Reader& reader, Vector2<T>& vector) {
    ReadCoded(reader, vector.x);
    ReadCoded(reader, vector.y);
}
template<class T> void WriteCoded(Writer& writer, const Vector3<T>& vector) {
    WriteCoded(writer, vector.x);
    WriteCoded(writer, vector.y);
    WriteCoded(writer, vector.z);
}
template<class T> void ReadCoded(Reader& reader, Vector3<T>& vector) {
    ReadCoded(reader, vector.x);
    ReadCoded(reader, vector.y);
    ReadCoded(reader, vector.z);
}

// These write and read the elements of an array. The number of elements is stored in front of them.
void WriteElements(Writer& writer, const Array<uint8_t>& bytes) { writer.WriteBytes(bytes); }
void ReadElements(Reader& reader, Array<uint8_t>& bytes) { reader.ReadBytes(bytes.data(), bytes.size()); }

// A surrogate pair is stored as one character of four bytes.
void WriteElements(Writer& writer, const Array<char16_t>& units) {
    for (size_t i = 0; i < units.size(); ++i) {
        const bool isPair = units[i] >= 0xD800 && units[i] < 0xDC00 && i + 1 < units.size() && units[i + 1] >= 0xDC00 &&
                            units[i + 1] < 0xE000;
        if (!isPair) {
            WriteCoded(writer, units[i]);
            continue;
        }
        const std::string bytes = ToUtf8({units.data() + i++, 2});
        writer.WriteBytes({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    }
}
void ReadElements(Reader& reader, Array<char16_t>& units) {
    for (size_t i = 0; i < units.size(); ++i) {
        if (reader.Peek<uint8_t>() < 0xF0) {
            ReadCoded(reader, units[i]);
            continue;
        }
        const std::u16string pair = ToUtf16({reinterpret_cast<const char*>(reader.TakeBytes(4)), 4});
        if (pair.size() != 2 || i + 1 == units.size())
            throw SerializationException("half of a surrogate pair can't be read");
        units[i] = pair[0];
        units[++i] = pair[1];
    }
}

template<class T> void WriteCoded(Writer& writer, const Array<T>& array) {
    writer.Write<int32_t>(static_cast<int32_t>(array.size()));
    WriteElements(writer, array);
}
template<class T> void ReadCoded(Reader& reader, Array<T>& array) {
    auto count = reader.Read<int32_t>();
    std::optional<Reader::Detour> detour;
    if (const int32_t reference = count; reference < -1) {
        detour.emplace(reader, reference, true);
        count = reader.ReadSharedLength(TypeOf<Array<T>>(), reference);
    }
    array.clear();
    if (count <= 0) return;
    if (static_cast<size_t>(count) > reader.Remaining())
        throw SerializationException("a collection has more elements than there is data for");
    array.resize(static_cast<size_t>(count));
    ReadElements(reader, array);
}

template<class T>
constexpr Coding cCoding{[](Writer& writer, const void* from) { WriteCoded(writer, *static_cast<const T*>(from)); },
                         [](Reader& reader, void* to) { ReadCoded(reader, *static_cast<T*>(to)); }};

template<class T> constexpr BuiltinType Coded(std::string_view name) {
    return {&TypeOf<T>(), name, Wire::Coded, 0, &cCoding<T>};
}
template<class T> constexpr BuiltinType Raw(std::string_view name) {
    return {&TypeOf<T>(), name, sizeof(T) == 4 ? Wire::Raw4 : sizeof(T) == 8 ? Wire::Raw8 : Wire::Raw, sizeof(T)};
}

#define QZ_NUMBER(FORM, TYPE, NAME)                                                                                    \
    FORM<TYPE>(NAME), FORM<Vector2<TYPE>>("Vector2<" NAME ">"), FORM<Vector3<TYPE>>("Vector3<" NAME ">")

constexpr BuiltinType cTypes[] = {
    {&TypeOf<bool>(), "bool", Wire::Bool},
    QZ_NUMBER(Raw, uint8_t, "byte"),
    QZ_NUMBER(Raw, int8_t, "sbyte"),
    QZ_NUMBER(Coded, char16_t, "char"),
    QZ_NUMBER(Raw, int16_t, "short"),
    QZ_NUMBER(Raw, uint16_t, "ushort"),
    QZ_NUMBER(Raw, int32_t, "int"),
    QZ_NUMBER(Raw, uint32_t, "uint"),
    QZ_NUMBER(Raw, float, "float"),
    QZ_NUMBER(Raw, int64_t, "long"),
    QZ_NUMBER(Raw, uint64_t, "ulong"),
    QZ_NUMBER(Raw, double, "double"),
    QZ_NUMBER(Coded, Decimal, "decimal"),
    {&TypeOf<std::string>(), "string", Wire::Text},
    Coded<Array<uint8_t>>("byte[]"),
    Coded<Array<char16_t>>("char[]"),
    Raw<TimeSpan>(""),
    Coded<DateTime>(""),
    QZ_NUMBER(Coded, FixedPointNumber, "FixedPointNumber"),
    Coded<Core::QzColor>(""),
    Coded<SerializedTypeRef>(""),
    {&TypeOf<Object>(), "object", Wire::Unknown},
};
static_assert(std::endian::native == std::endian::little, "numbers are stored as they are in memory");

} // namespace

std::span<const BuiltinType> BuiltinTypes() { return cTypes; }

const BuiltinType* FindBuiltinType(const Type& type) {
    static const auto sByType = [] {
        std::unordered_map<const Type*, const BuiltinType*> types;
        for (const BuiltinType& builtin : cTypes) types.emplace(builtin.type, &builtin);
        return types;
    }();
    auto found = sByType.find(&type);
    return found == sByType.end() ? nullptr : found->second;
}

} // namespace Qz::Serialization
