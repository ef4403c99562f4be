#include "runtime/types/PlatformNames.h"

namespace Qz {

static constexpr PlatformName cNames[] = {
    {"void", "System", "Void"},
    {"bool", "System", "Boolean"},
    {"unsigned char", "System", "Byte"},
    {"signed char", "System", "SByte"},
    {"char16_t", "System", "Char"},
    {"short", "System", "Int16"},
    {"unsigned short", "System", "UInt16"},
    {"int", "System", "Int32"},
    {"unsigned int", "System", "UInt32"},
    {"long", "System", "Int64"},
    {"unsigned long", "System", "UInt64"},
    {"long long", "System", "Int64"}, // int64_t on iPhones and on 32-bit targets
    {"unsigned long long", "System", "UInt64"},
    {"float", "System", "Single"},
    {"double", "System", "Double"},
    {"Qz::Decimal", "System", "Decimal"},
    {"std::basic_string", "System", "String"},
    {"std::string", "System", "String"}, // the compiler's spelling with other standard libraries
    {"Qz::Object", "System", "Object"},
    {"Qz::Type", "System", "Type"},
    {"Qz::DateTime", "System", "DateTime"},
    {"Qz::TimeSpan", "System", "TimeSpan"},
    {"std::tuple", "System", "ValueTuple"},
    {"std::vector", "System.Collections.Generic", "List"},
    {"Qz::HashSet", "System.Collections.Generic", "HashSet"},
    {"Qz::Dictionary", "System.Collections.Generic", "Dictionary"},
};

const PlatformName* FindPlatformName(std::string_view signature) {
    for (const PlatformName& entry : cNames)
        if (entry.signature == signature) return &entry;
    return nullptr;
}

} // namespace Qz
