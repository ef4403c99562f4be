#include "serialization/versions/TypeVersionKey.h"

#include "core/hashing/FNVHasher.h"
#include "runtime/Exception.h"
#include "serialization/versions/BuiltinTypes.h"
#include "serialization/versions/TypeNames.h"

#include <charconv>
#include <unordered_set>

namespace Qz::Serialization {

namespace {

// Returns whether the id belongs to a builtin type. Builtin types have no parts, even if their names look like arrays
// or instances.
bool IsBuiltin(int32_t typeID) {
    static const auto sIDs = [] {
        std::unordered_set<int32_t> ids;
        for (const BuiltinType& builtin : BuiltinTypes()) ids.insert(TypeNames::IdOf(builtin.type->FullName()));
        return ids;
    }();
    return sIDs.contains(typeID);
}

[[noreturn]] void RaiseBadlyFormatted() { throw FormatException("badly formatted string"); }

class Parser {
public:
    explicit Parser(std::string_view text) : _text(text) {}

    TypeVersionKey ParseAll() {
        std::string name;
        TypeVersionKey key = ParseKey(name, 0);
        if (_at < _text.size()) throw FormatException(); // an unmatched comma or bracket
        return key;
    }

private:
    // Stops at the end of the text, a comma or a '>'. The caller handles these. `name` becomes the full name without
    // versions.
    TypeVersionKey ParseKey(std::string& name, int32_t depth) {
        if (depth > 64) RaiseBadlyFormatted();
        SkipBlanks();
        const size_t start = _at;
        while (_at < _text.size() && IsInName(_text[_at])) ++_at;
        if (_at == start) RaiseUnexpected(depth, true);
        name = _text.substr(start, _at - start);

        TypeVersionKey key;
        SkipBlanks();
        if (TrySkip('<')) ParseParameters(key, name, depth);
        key.typeID = TypeNames::IdOf(name);
        if (IsBuiltin(key.typeID)) key.parameters.clear();
        SkipBlanks();
        if (TrySkip(':')) key.version = ParseVersion(depth);
        SkipBlanks();
        for (bool isFirst = true; TrySkip('['); isFirst = false) {
            SkipBlanks();
            if (!TrySkip(']')) RaiseUnexpected(depth, true);
            name += "[]";
            const int32_t arrayID = TypeNames::IdOf(name);
            if (isFirst && IsBuiltin(arrayID))
                key.typeID = arrayID;
            else
                key = TypeVersionKey::ArrayOf(std::move(key));
            SkipBlanks();
        }
        if (_at < _text.size() && _text[_at] != ',' && _text[_at] != '>') RaiseUnexpected(depth, false);
        return key;
    }

    void ParseParameters(TypeVersionKey& key, std::string& name, int32_t depth) {
        name += '<';
        do {
            std::string parameter;
            key.parameters.push_back(ParseKey(parameter, depth + 1));
            name += (key.parameters.size() > 1 ? ", " : "") + parameter;
        } while (TrySkip(','));
        if (!TrySkip('>')) throw FormatException("unexpected end of string");
        name += '>';
    }

    int32_t ParseVersion(int32_t depth) {
        SkipBlanks();
        int32_t version = 0;
        const char* start = _text.data() + _at;
        if (_at == _text.size() || !IsDigit(*start)) RaiseUnexpected(depth, true);
        const auto [end, error] = std::from_chars(start, _text.data() + _text.size(), version);
        if (error != std::errc()) throw OverflowException("Value was either too large or too small for an Int32.");
        _at += static_cast<size_t>(end - start);
        return version;
    }

    static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
    static bool IsInName(char c) {
        const auto byte = static_cast<uint8_t>(c);
        return byte >= 0x80 || IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '+' || c == '.' ||
               c == '_' || c == '`';
    }
    void SkipBlanks() {
        while (_at < _text.size() && _text[_at] == ' ') ++_at;
    }
    bool TrySkip(char c) {
        if (_at == _text.size() || _text[_at] != c) return false;
        ++_at;
        return true;
    }
    // `isUnfinished` means that the key isn't complete yet, so a ',' or '>' is an error, too.
    [[noreturn]] void RaiseUnexpected(int32_t depth, bool isUnfinished) const {
        if (_at == _text.size() && depth > 0) throw FormatException("unexpected end of string");
        if (_at == _text.size() || (isUnfinished && (_text[_at] == ',' || _text[_at] == '>'))) RaiseBadlyFormatted();
        throw FormatException(std::string("unexpected character '") + _text[_at] + "' at position " +
                              std::to_string(_at));
    }

    std::string_view _text;
    size_t _at = 0;
};

} // namespace

TypeVersionKey TypeVersionKey::ArrayOf(TypeVersionKey element) {
    TypeVersionKey key{TypeNames::cArray, 1, {}};
    key.parameters.push_back(std::move(element));
    return key;
}

TypeVersionKey TypeVersionKey::Parse(std::string_view text) {
    if (text.empty()) throw ArgumentException("cannot be null or empty", "s");
    return Parser(text).ParseAll();
}

int32_t TypeVersionKey::GetHashCode() const {
    Core::Hashing::FNVHasher hasher;
    hasher.Combine(typeID).Combine(version);
    for (const TypeVersionKey& parameter : parameters) hasher.Combine(parameter.GetHashCode());
    return hasher.Hash();
}

} // namespace Qz::Serialization
