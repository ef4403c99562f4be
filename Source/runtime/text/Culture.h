#pragma once
// The formats of numbers, dates and times in a language. There is one culture for each of the game's five languages.
// The invariant culture is for files, network messages and logs, and is the same on every device.
//
//     Format(FindCulture("de-DE"), "{0:N2}", 1234.5);        // "1.234,50"
//     TextOf(now, "D", DeviceCulture());                     // "samedi 5 juillet 2025"
//
// Cultures are compared by address.
#include "runtime/text/Text.h"

#include <array>

namespace Qz {

struct Culture {
    std::string_view name; // "en-US"; empty for the invariant culture

    // Digits are always grouped in threes.
    std::string_view decimalSeparator;
    std::string_view groupSeparator;
    std::string_view percentPattern; // "n" stands for the number
    std::string_view currencyPattern;

    std::array<std::string_view, 12> months;
    std::array<std::string_view, 12> shortMonths;
    std::array<std::string_view, 7> days; // starting with Sunday
    std::array<std::string_view, 7> shortDays;

    std::string_view dateSeparator; // replaces "/" in patterns
    std::string_view shortDate;
    std::string_view longDate;
    std::string_view shortTime;
    std::string_view longTime;
    std::string_view monthDay;
    std::string_view yearMonth;
};

// Finds a culture by its name, such as "en-US". Returns the invariant culture for an unknown name.
const Culture& FindCulture(std::string_view name) noexcept;

// Returns the culture for the language of a locale such as "fr_CA.UTF-8", or the invariant culture if there is none.
const Culture& CultureOfLocale(std::string_view locale) noexcept;

// Returns the culture of the device's language setting, unless a CultureScope overrides it on this thread.
const Culture& DeviceCulture() noexcept;

// Overrides this thread's DeviceCulture() until the end of the scope, for code that would otherwise use the player's
// formats:
//
//     CultureScope scope(InvariantCulture());
class CultureScope {
public:
    explicit CultureScope(const Culture& culture) noexcept;
    ~CultureScope();
    CultureScope(const CultureScope&) = delete;

private:
    const Culture* _previous;
};

} // namespace Qz
