#include "engine/text/Unicode.h"

#include "runtime/Exception.h"
#include "runtime/text/Utf.h"

#include <algorithm>
#include <memory>
#define U_SHOW_CPLUSPLUS_API 0 // phones have only ICU's functions in C
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>

namespace Qz::Engine {

static UBreakIterator* OpenBreaks(UBreakIteratorType type) {
    UErrorCode error = U_ZERO_ERROR;
    UBreakIterator* const breaks = ubrk_open(type, "en", nullptr, 0, &error);
    if (U_FAILURE(error)) throw InvalidOperationException(u_errorName(error));
    return breaks;
}

// Returns the breaks of a text. They are valid until the thread's next call.
template<UBreakIteratorType Type> static UBreakIterator* BreaksOf(std::string_view text) {
    thread_local const std::unique_ptr<UBreakIterator, void (*)(UBreakIterator*)> sBreaks(OpenBreaks(Type), ubrk_close);
    UErrorCode error = U_ZERO_ERROR;
    UText source = UTEXT_INITIALIZER;
    utext_openUTF8(&source, text.data(), static_cast<int64_t>(text.size()), &error);
    ubrk_setUText(sBreaks.get(), &source, &error);
    utext_close(&source);
    return sBreaks.get();
}

size_t EndOfLetter(std::string_view text, size_t start) {
    return start < text.size() ? start + ubrk_next(BreaksOf<UBRK_CHARACTER>(text.substr(start))) : start;
}

size_t StartOfLetter(std::string_view text, size_t end) {
    return std::max(0, ubrk_preceding(BreaksOf<UBRK_CHARACTER>(text), static_cast<int32_t>(end))); // -1 at the start
}

bool IsEmoji(char32_t character, char32_t next) {
    const auto is = [](char32_t c, UProperty property) {
        return u_hasBinaryProperty(static_cast<UChar32>(c), property);
    };
    return character >= 0x1F000 || next == 0xFE0F || is(character, UCHAR_EMOJI_PRESENTATION) ||
           (is(next, UCHAR_EMOJI_MODIFIER) && is(character, UCHAR_EMOJI_MODIFIER_BASE));
}

// Returns whether at least half of the words are read from the right.
static bool IsMostlyFromRight(std::string_view text) {
    int32_t words[U_CHAR_DIRECTION_COUNT] = {}; // by the direction of their first letter
    char32_t previous = ' ';
    for (size_t at = 0; at < text.size();) {
        const char32_t c = DecodeUtf8(text, at);
        if (previous <= ' ') ++words[u_charDirection(static_cast<UChar32>(c))];
        previous = c;
    }
    return words[U_RIGHT_TO_LEFT] + words[U_RIGHT_TO_LEFT_ARABIC] >= words[U_LEFT_TO_RIGHT];
}

Reading::Reading(std::string_view text) : levels(text.size()), mayBreak(text.size()) {
    UBreakIterator* const breaks = BreaksOf<UBRK_LINE>(text);
    for (size_t at = 0; (at = ubrk_next(breaks)) < text.size();) mayBreak[at] = text[at - 1] != '-'; // as in "E-Mail"

    std::u16string units = ToUtf16(text);
    if (units.size() == text.size()) return; // only ASCII
    for (char16_t& unit : units)
        if (unit == 0x202D || unit == 0x202E) unit = 0x200B; // a name mustn't reverse the letters of a whole sentence
    const auto length = static_cast<int32_t>(units.size());
    startsOnRight = ubidi_getBaseDirection(units.data(), length) == UBIDI_RTL && IsMostlyFromRight(text);
    thread_local const std::unique_ptr<UBiDi, void (*)(UBiDi*)> sOrder(ubidi_open(), ubidi_close);
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(sOrder.get(), units.data(), length, startsOnRight, nullptr, &error);
    if (U_FAILURE(error)) throw InvalidOperationException(u_errorName(error));
    if (ubidi_getDirection(sOrder.get()) == UBIDI_LTR) return;
    int32_t unit = 0;
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        const UBiDiLevel level = ubidi_getLevelAt(sOrder.get(), unit);
        unit += DecodeUtf8(text, at) > 0xFFFF ? 2 : 1;
        std::fill(levels.begin() + start, levels.begin() + at, level);
    }
}

std::vector<int32_t> OrderFromLeft(const std::vector<uint8_t>& levels) {
    std::vector<int32_t> order(levels.size());
    ubidi_reorderVisual(levels.data(), static_cast<int32_t>(levels.size()), order.data());
    return order;
}

} // namespace Qz::Engine
