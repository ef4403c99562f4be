#pragma once
// A text that players read: an entry of the text table, identified by its id, or raw text that isn't in the table.
//
//     Ref<LocalizedString> label = LocalizedString::CreateFromRaw("Play {0}");   // players see its translation
//     title = LocalizedString::CreateFromId(_titleId);                           // looked up when needed
//     TextOf(label->Format(3));                                                  // "Play 3"; "" for a null Ref
//     Ref<LocalizedString> line = label + ": " + title;
//
// The id of a text is computed from the text itself, so it is the same everywhere. An entry that the table lacks is
// shown as an empty string.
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
    // Adds the text to the table if it is new. Throws InvalidOperationException if another text has its id.
    static Ref<LocalizedString> CreateFromRaw(std::string_view str);
    static Ref<LocalizedString> CreateInvalid(std::string str) { return New<LocalizedString>(std::move(str)); }
    static Ref<LocalizedString> CreateUninitialized() { return CreateFromId(0); } // its id comes later
    static int32_t ComputeHash(std::string_view str);

    int32_t ID() const noexcept { return _id; }
    bool IsValid() const noexcept { return _valid; } // true for an entry, or if it's made only of entries and numbers
    std::string ToString() const override;
    std::string ToUpper() const;
    std::string ToLower() const;
    // Takes over the text that the table has for this id. If it has none, adds this string's own text to the table.
    void SynchronizeString();

    // Returns raw text with the placeholders filled. If they can't be, or if the table lacks the entry, the text says
    // so. Throws if this string isn't valid.
    template<HasText... Args> Ref<LocalizedString> Format(const Args&... args) const {
        return FormatWith(std::initializer_list<TextArgument>{args...});
    }
    Ref<LocalizedString> FormatWith(TextArguments parameters) const;
    // The table's text with its placeholders filled, valid if nothing but numbers and localized strings went in.
    static Ref<LocalizedString> Evaluate(int32_t id, std::span<const Value> parameters);
    // The delimiter must be white space, because anything else would need a translation.
    static Ref<LocalizedString> Join(std::span<const Ref<LocalizedString>> locStrings, std::string_view delimiter);

    static TextTable& Table();
    static void LoadLocFromCSV(std::string_view locCSV) { Table().Load(locCSV); }
    // Returns a source text in the form in which the table stores it: trimmed, and on one line.
    static std::string CleanupForProcessing(std::string_view str);

    // How numbers are written for the player: the device's culture until one is set.
    static const Culture& LocaleCultureInfo() noexcept;
    static void SetLocaleCultureInfo(const Culture& culture) noexcept;
    // Writes a number in groups of digits; without spaces between them if spaces aren't allowed.
    static std::string FormatNumber(int32_t num, bool allowSpaces);

    // Shows raw text as "!!!text!!!", to find what was never translated.
    static inline std::atomic<bool> MarkInvalidStrings = false;

private:
    std::optional<std::string> FindText() const;

    std::string _string; // if empty, the text is in the table
    int32_t _id = 0;
    bool _valid;
};

// Joins two strings to raw text; a null Ref adds nothing.
Ref<LocalizedString> operator+(const Ref<LocalizedString>& left, const Ref<LocalizedString>& right);
Ref<LocalizedString> operator+(const Ref<LocalizedString>& left, std::string_view right);
Ref<LocalizedString> operator+(std::string_view left, const Ref<LocalizedString>& right);

// Returns the translation of an English text, such as a name in a record, or the text itself if there is none.
std::string Translated(std::string_view source);

namespace LocalizationHelpers {

inline bool IsNullOrEmpty(const Ref<LocalizedString>& loc) { return TextOf(loc).empty(); }

} // namespace LocalizationHelpers

} // namespace Qz::Core
