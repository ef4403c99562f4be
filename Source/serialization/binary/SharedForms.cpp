#include "serialization/binary/SharedForms.h"

#include "runtime/types/Array.h"
#include "serialization/versions/TypeNames.h"

#include <cstring>

namespace Qz::Serialization {

size_t SizeOfHeader(std::span<const uint8_t> stored, const Type& type) {
    static const int32_t cText = TypeNames::IdOf(TypeOf<std::string>().FullName());
    static const int32_t cBytes = TypeNames::IdOf(TypeOf<Array<uint8_t>>().FullName());
    static const int32_t cCharacters = TypeNames::IdOf(TypeOf<Array<char16_t>>().FullName());
    const int32_t wanted = &type == &TypeOf<std::string>()      ? cText
                           : &type == &TypeOf<Array<uint8_t>>() ? cBytes
                                                                : cCharacters;
    int32_t header[2]; // the length of the block and its type id
    if (stored.size() < sizeof header) return 0;
    std::memcpy(header, stored.data(), sizeof header);
    return header[1] == wanted ? sizeof header : 0;
}

} // namespace Qz::Serialization
