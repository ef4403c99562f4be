#pragma once
// How a language writes numbers, dates and times: the five languages of the game, and the invariant culture, which is
// used for files, peers and logs on every device.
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

    // Digits go in groups of three.
    std::string_view decimalSeparator;
    std::string_view groupSeparator;
    std::string_view percentPattern; // "n" stands for the number
    std::string_view currencyPattern;

    std::array<std::string_view, 12> months;
    std::array<std::string_view, 12> shortMonths;
    std::array<std::string_view, 7> days; // from Sunday
    std::array<std::string_view, 7> shortDays;

    std::string_view dateSeparator; // what "/" in a pattern stands for
    std::string_view shortDate;
    std::string_view longDate;
    std::string_view shortTime;
    std::string_view longTime;
    std::string_view monthDay;
    std::string_view yearMonth;
};

// Finds a culture by its name, such as "en-US". Returns the invariant culture for an unknown name.
const Culture& FindCulture(std::string_view name) noexcept;

// The culture of the language that a setting such as "fr_CA.UTF-8" names.
const Culture& CultureOfLocale(std::string_view locale) noexcept;

// The culture that the device is set to, unless a CultureScope on this thread says otherwise.
const Culture& DeviceCulture() noexcept;

// Sets this thread's DeviceCulture() until the scope ends, for code that would otherwise format for the player:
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
