#pragma once
// The functions that are available to expressions as `Json`. They read typed values from JSON data:
//
//     Json.AsLong(data, 'count')                      null if 'count' is missing or isn't a number
//     Json.RequireLong(data, ['stats', 'wins'])       throws an error that names the invalid entry
//     Json.AsArrayOfStrings(value), Json.AsMapOfNumbers(data, 'prices')
//
// The As and Require functions exist for Array, ArrayOfStrings, ArrayOfLongs, ArrayOfNumbers and ArrayOfBools, for the
// same names with Map, and for String, Long, Number and Bool. Each takes a value, a map and a key, or a map and a path
// of keys. Strings can be read as numbers and booleans, and 1 and 0 as booleans. The array functions split a string
// into its characters, and return any other single value as an array with one element. Lists and dictionaries of other
// types are accepted as JSON data, too.
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Value.h"

namespace Qz::Express::GlobalContext {

struct JsonFunctions {
    JsonFunctions() = delete;
    static void Describe(DescriptionOf<JsonFunctions>& type);

    static std::string Stringify(const Value& val);
    static Value FromString(const std::string& json);     // throws if `json` is invalid
    static Value SafeFromString(const std::string& json); // returns an empty Value if `json` is invalid
    static DateTime DateTimeFromUnixTs(int64_t unixTs);   // `unixTs` is in milliseconds
    static int64_t DateTimeToUnixTs(DateTime dateTime);
};

} // namespace Qz::Express::GlobalContext
