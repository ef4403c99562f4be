#pragma once
// A string shown to players: either an entry of the text table, identified by its id, or raw text that isn't in the
// table.
//
//     Ref<LocalizedString> label = LocalizedString::CreateFromRaw("Play {0}");   // players see its translation
//     title = LocalizedString::CreateFromId(_titleId);                           // looked up when needed
//     TextOf(label->Format(3));                                                  // "Play 3"; "" for a null Ref
//     Ref<LocalizedString> line = label + ": " + title;
//
// The id is a hash of the source text, so it is the same everywhere. An entry that is missing from the table is shown
// as an empty string.
#include "core/localization/TextTable.h"
#include "runtime/objects/Ref.h"
#include "runtime/text/Format.h"

#include <atomic>

namespace Qz::Core {

class LocalizedString : public Object {
public:
    static constexpr std::string_view INVALID = "!!!{0}!!!";
    static constexpr std::string_view MISSING_ID = "???{0} missing. Perhaps build protodata???";

    LocalizedString(std::string str, bool valid) : _string(std::move(str)), _valid(valid) {}
    explicit LocalizedString(std::string invalidString) : LocalizedString(std::move(invalidString), false) {}

    static void Describe(DescriptionOf<LocalizedString>& type);

    static const Ref<LocalizedString>& Empty();
    static Ref<LocalizedString> CreateFromId(int32_t id);
    // Adds the text to the table if it is new. Throws InvalidOperationException if another text has the same id.
    static Ref<LocalizedString> CreateFromRaw(std::string_view str);
    static Ref<LocalizedString> CreateInvalid(std::string str) { return New<LocalizedString>(std::move(str)); }
    static Ref<LocalizedString> CreateUninitialized() { return CreateFromId(0); } // the id is set later
    static int32_t ComputeHash(std::string_view str);

    int32_t ID() const noexcept { return _id; }
    bool IsValid() const noexcept { return _valid; } // whether it consists only of table entries and numbers
    std::string ToString() const override;
    std::string ToUpper() const;
    std::string ToLower() const;
    // Replaces this string's text with the table's text for the id. If the table has none, adds this string's text to
    // it.
    void SynchronizeString();

    // Returns raw text in which the placeholders are replaced by the arguments. If the arguments don't match, or the
    // table has no such entry, returns an error text. Throws if this string isn't valid.
    template<HasText... Args> Ref<LocalizedString> Format(const Args&... args) const {
        return FormatWith(std::initializer_list<TextArgument>{args...});
    }
    Ref<LocalizedString> FormatWith(TextArguments parameters) const;
    // Formats the table's text for `id`. The result is valid if all parameters are numbers or localized strings.
    static Ref<LocalizedString> Evaluate(int32_t id, std::span<const Value> parameters);
    // The delimiter must be whitespace, because anything else would need a translation.
    static Ref<LocalizedString> Join(std::span<const Ref<LocalizedString>> locStrings, std::string_view delimiter);

    static TextTable& Table();
    static void LoadLocFromCSV(std::string_view locCSV) { Table().Load(locCSV); }
    // Normalizes a source text to the form stored in the table: trimmed and on a single line.
    static std::string CleanupForProcessing(std::string_view str);

    // The culture in which numbers are formatted for the player. The default is the device's culture.
    static const Culture& LocaleCultureInfo() noexcept;
    static void SetLocaleCultureInfo(const Culture& culture) noexcept;
    // Formats a number with group separators. If `allowSpaces` is false, separators that are spaces are omitted.
    static std::string FormatNumber(int32_t num, bool allowSpaces);

    // Whether to show raw text as "!!!text!!!". Helps to find untranslated strings.
    static inline std::atomic<bool> MarkInvalidStrings = false;

private:
    std::optional<std::string> FindText() const;

    std::string _string; // if empty, the text is in the table
    int32_t _id = 0;
    bool _valid;
};

// Concatenate two strings. The result is raw text. A null Ref counts as an empty string.
Ref<LocalizedString> operator+(const Ref<LocalizedString>& left, const Ref<LocalizedString>& right);
Ref<LocalizedString> operator+(const Ref<LocalizedString>& left, std::string_view right);
Ref<LocalizedString> operator+(std::string_view left, const Ref<LocalizedString>& right);

// Returns the translation of an English text, such as a name in a record. If there is none, returns the text itself.
std::string Translated(std::string_view source);

namespace LocalizationHelpers {

inline bool IsNullOrEmpty(const Ref<LocalizedString>& loc) { return TextOf(loc).empty(); }

} // namespace LocalizationHelpers

} // namespace Qz::Core
