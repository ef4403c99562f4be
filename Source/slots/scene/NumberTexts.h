#pragma once
// Formats amounts and names for slot machines, where space is limited. Digits are grouped according to the device's
// language.
//
//     FormatNumber(1234567)                        // "1,234,567"
//     FormatNumberToCharacters(12999, 4)           // "12K", with 5 "12.9K" (truncated); up to 999 isn't shortened
//     FormatNumberToCharacters(12999, -1)          // "12,999"
//     FormatNumberShort(1234567, 1000, 1000000, 1000000000, true)       // "1.2M": K, M and B start at these numbers
//     FormatShort(123456789, 2)                    // "123.46M", rounded; up to 8 digits aren't shortened
//     SimpleFormatNumber(1500000)                  // "1.5M"; up to 99,999 isn't shortened, and 0 is empty
//     AddOrdinal(1001)                             // "1,001st"
//     FirstNameLastInitial("Anna Maria Smith")     // "Anna Maria S."
//     FirstNameLastInitial("Christopher Robin", 8) // "Chris R."
#include "runtime/numbers/Decimal.h"
#include "runtime/text/Culture.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

template<class T> std::string FormatNumber(T number) { return TextOf(number, "N0", DeviceCulture()); }
std::string FormatNumberToCharacters(Decimal number, int32_t numChars); // empty if `number` is 10^18 or more
std::string FormatNumberShort(int64_t number, int64_t minK, int64_t minM, int64_t minB, bool punctuation = false);
// `decimals` is the maximum number of decimal places. `fromThousands` also shortens numbers such as 12345, and
// `isSpaced` puts a space before the unit.
std::string FormatShort(Decimal number, int32_t decimals, bool fromThousands = false, bool isSpaced = false);
std::string SimpleFormatNumber(int64_t number);
std::string AddOrdinal(int64_t number, bool addCommas = true);

std::string FirstNameLastInitial(const std::string& name);
std::string FirstNameLastInitial(const std::string& name, int32_t maxChars);
std::string Capitalize(const std::string& text);

} // namespace ZodaDerira2
