#include "runtime/text/Collation.h"

#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"

namespace Qz {

namespace {

constexpr std::string_view cOrder = " _-,;:!?.'\"()[]{}@*/\\&#%`^+<=>|~$0123456789abcdefghijklmnopqrstuvwxyz";

// The letters U+00C0 to U+017F without their accents. '*' stands for × and ÷, which aren't letters.
constexpr char32_t cFirstAccented = 0xC0;
constexpr std::string_view cPlainLetters = "aaaaaaaceeeeiiiidnooooo*ouuuuytsaaaaaaaceeeeiiiidnooooo*ouuuuyty"
                                           "aaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiiiiijjkkklllllll"
                                           "lllnnnnnnnnnoooooooorrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs";

struct Weights {
    char32_t character; // the weight of the character without case and accent
    char32_t accent;    // the lower-case letter with its accent; 0 if it has none
    bool isCapital;
};

Weights WeightsOf(char32_t character) noexcept {
    const char32_t lower = ToLower(character);
    char32_t plain = lower;
    if (const size_t i = lower - cFirstAccented;
        lower >= cFirstAccented && i < cPlainLetters.size() && cPlainLetters[i] != '*')
        plain = static_cast<unsigned char>(cPlainLetters[i]);
    // Control characters come first, then the characters in cOrder, then all others in code point order.
    const size_t place = plain < 0x80 ? cOrder.find(static_cast<char>(plain)) : cOrder.npos;
    const char32_t weight = place != cOrder.npos ? 0x20 + static_cast<char32_t>(place)
                            : plain < 0x20       ? plain
                                                 : plain + 0x80;
    return {weight, plain == lower ? 0 : lower, lower != character};
}

struct Differences {
    std::strong_ordering character = std::strong_ordering::equal;
    std::strong_ordering accent = std::strong_ordering::equal;
    std::strong_ordering capital = std::strong_ordering::equal;
};

Differences FirstDifferences(std::string_view a, std::string_view b) noexcept {
    Differences found;
    size_t atA = 0, atB = 0;
    while (atA < a.size() && atB < b.size()) {
        if (a[atA] == b[atB] && static_cast<int8_t>(a[atA]) >= 0) { // skips equal ASCII characters quickly
            ++atA;
            ++atB;
            continue;
        }
        const Weights left = WeightsOf(DecodeUtf8(a, atA)), right = WeightsOf(DecodeUtf8(b, atB));
        if (left.character != right.character) {
            found.character = left.character <=> right.character;
            return found;
        }
        if (found.accent == 0) found.accent = left.accent <=> right.accent;
        if (found.capital == 0) found.capital = left.isCapital <=> right.isCapital;
    }
    found.character = (a.size() - atA) <=> (b.size() - atB);
    return found;
}

} // namespace

std::strong_ordering CompareNames(std::string_view a, std::string_view b) noexcept {
    const Differences found = FirstDifferences(a, b);
    if (found.character != 0) return found.character;
    if (found.accent != 0) return found.accent;
    return found.capital != 0 ? found.capital : a <=> b;
}

std::weak_ordering CompareNamesIgnoringCase(std::string_view a, std::string_view b) noexcept {
    const Differences found = FirstDifferences(a, b);
    return found.character != 0 ? found.character : found.accent;
}

} // namespace Qz
