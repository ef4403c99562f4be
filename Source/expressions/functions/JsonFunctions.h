#pragma once
// The functions that expressions know as Json. They read typed values out of JSON data:
//
//     Json.AsLong(data, 'count')                      null if there is none, or it isn't a number
//     Json.RequireLong(data, ['stats', 'wins'])       throws, and says where the data is wrong
//     Json.AsArrayOfStrings(value), Json.AsMapOfNumbers(data, 'prices')
//
// Such functions exist for Array, ArrayOfStrings, ArrayOfLongs, ArrayOfNumbers, ArrayOfBools, the same with Map, and
// String, Long, Number and Bool. Each takes a value, a map and a key, or a map and a path of keys. Strings are accepted
// as numbers and booleans, and 1 and 0 as booleans. As an array, a string becomes its characters, and any other single
// value an array of one. Lists and dictionaries of other types count as JSON data, too.
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Value.h"

namespace Qz::Express::GlobalContext {

struct JsonFunctions {
    JsonFunctions() = delete;
    static void Describe(DescriptionOf<JsonFunctions>& type);

    static std::string Stringify(const Value& val);
    static Value FromString(const std::string& json);     // throws if it isn't JSON
    static Value SafeFromString(const std::string& json); // returns an empty Value instead
    static DateTime DateTimeFromUnixTs(int64_t unixTs);   // in milliseconds
    static int64_t DateTimeToUnixTs(DateTime dateTime);
};

} // namespace Qz::Express::GlobalContext
