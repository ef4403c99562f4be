#pragma once
// The functions that expressions know as Json. They read typed values out of JSON data:
//
//     Json.AsLong(data, 'count')                      nothing if there is none, or it is no number
//     Json.RequireLong(data, ['stats', 'wins'])       raises, and says where the data is wrong
//     Json.AsArrayOfStrings(value), Json.AsMapOfNumbers(data, 'prices')
//
// for Array, ArrayOfStrings, ArrayOfLongs, ArrayOfNumbers, ArrayOfBools, the same with Map, and String, Long, Number
// and Bool; each of a value, of a map and a key, and of a map and a path of keys. Texts do for numbers and booleans, 1
// and 0 for booleans, and a single value for an array of one. Lists, dictionaries and objects of other kinds count as
// JSON data too.
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Value.h"

namespace Qz::Express::GlobalContext {

struct JsonFunctions {
    JsonFunctions() = delete;
    static void Describe(DescriptionOf<JsonFunctions>& type);

    static std::string Stringify(const Value& val);
    static Value FromString(const std::string& json);     // raises for a text that is no JSON
    static Value SafeFromString(const std::string& json); // nothing instead
    static DateTime DateTimeFromUnixTs(int64_t unixTs);   // in milliseconds
    static int64_t DateTimeToUnixTs(DateTime dateTime);
};

} // namespace Qz::Express::GlobalContext
