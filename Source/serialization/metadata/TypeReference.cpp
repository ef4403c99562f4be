#include "serialization/metadata/TypeReference.h"

#include "serialization/SerializationException.h"
#include "serialization/metadata/DataNode.h"
#include "serialization/versions/TypeNames.h"

#include <charconv>

namespace Qz::Serialization {

std::string TypeReference::ToString() const {
    std::string text = parameter ? std::to_string(*parameter) : name;
    if (text.empty()) return text;
    for (size_t i = 0; i < arguments.size(); ++i) text += (i ? ", " : "<") + arguments[i].ToString();
    if (!arguments.empty()) text += '>';
    if (version) text += ':' + std::to_string(*version);
    for (int32_t i = 0; i < arrayDimensions; ++i) text += "[]";
    return text;
}

namespace {

class Parser {
public:
    explicit Parser(std::string_view text) : _text(text) {}

    TypeReference ParseAll() {
        TypeReference reference = ParseReference(0);
        if (_at < _text.size()) Raise("unable to parse ");
        return reference;
    }

private:
    TypeReference ParseReference(int32_t depth) {
        if (_at == _text.size() || depth > 64) Raise("unable to parse ");
        TypeReference reference;
        if (IsDigit(Next())) {
            reference.parameter = ParseNumber();
        } else {
            reference.name = ParseName();
            reference.typeID = TypeNames::IdOf(reference.name);
            if (TrySkip('<')) {
                do reference.arguments.push_back(ParseReference(depth + 1));
                while (TrySkipSeparator());
                Expect('>');
            }
            if (TrySkip(':')) reference.version = ParseNumber();
        }
        for (; TrySkip('['); ++reference.arrayDimensions) Expect(']');
        return reference;
    }

    std::string ParseName() {
        const size_t start = _at;
        _at = std::min(_text.find_first_of(",:<>[", _at), _text.size());
        const std::string_view name = _text.substr(start, _at - start);
        if ((name == "System.Byte" || name == "System.Char") && TrySkip('[')) {
            Expect(']');
        } else if ((name == "Qz.Core.Math.Vector2`1" || name == "Qz.Core.Math.Vector3`1") && Next() == '<') {
            const size_t end = _text.find('>', _at);
            if (end == _text.npos) Raise("missing matching angle bracket in ");
            _at = end + 1;
        }
        return std::string(_text.substr(start, _at - start));
    }

    int32_t ParseNumber() {
        int32_t number = 0;
        if (!IsDigit(Next())) RaiseUnexpected();
        const auto [end, error] = std::from_chars(_text.data() + _at, _text.data() + _text.size(), number);
        if (error != std::errc()) throw OverflowException("Value was either too large or too small for an Int32.");
        _at = static_cast<size_t>(end - _text.data());
        return number;
    }

    static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
    char Next() const { return _at < _text.size() ? _text[_at] : '\0'; }
    bool TrySkip(char c) {
        if (Next() != c) return false;
        ++_at;
        return true;
    }
    bool TrySkipSeparator() {
        if (!TrySkip(',')) return false;
        Expect(' ');
        return true;
    }
    void Expect(char c) {
        if (!TrySkip(c)) RaiseUnexpected();
    }
    [[noreturn]] void Raise(const char* message) const {
        throw SerializationDataException(message + ('"' + std::string(_text)) + '"');
    }
    [[noreturn]] void RaiseUnexpected() const {
        if (_at == _text.size()) Raise("unable to parse ");
        Raise(("unexpected character '" + std::string(1, _text[_at]) + "' when parsing string ").c_str());
    }

    std::string_view _text;
    size_t _at = 0;
};

} // namespace

TypeReference TypeReference::Parse(std::string_view text) { return Parser(text).ParseAll(); }

TypeReference TypeReference::FromData(const JsonValue& data, const MetadataPlace& place) {
    if (const std::string* text = data.TryAs<std::string>()) {
        try {
            return Parse(*text);
        } catch (const Exception&) {
            throw Exception(place.FormatError("parse error"), std::current_exception());
        }
    }
    const JsonObject* object = data.TryAs<JsonObject>();
    if (!object) throw SerializationDataException(place.FormatError("bad data"));

    TypeReference reference;
    reference.parameter = DataNode::ReadNumber(data["generic_param"]);
    reference.name = DataNode::ReadText(data["name"]);
    reference.version = DataNode::ReadNumber(data["version"]);
    reference.typeID = DataNode::ReadNumber(data["type_id"]);
    if (const JsonArray* arguments = data["params"].TryAs<JsonArray>())
        for (size_t i = 0; i < arguments->Count(); ++i)
            reference.arguments.push_back(FromData((*arguments)[i], place.Key("params").Index(i)));
    reference.arrayDimensions = DataNode::ReadNumber(data["array_dimensions"]).value_or(0);
    return reference;
}

void TypeReference::RemoveVersion() {
    version.reset();
    for (TypeReference& argument : arguments) argument.RemoveVersion();
}

void TypeReference::SetVersion(const VersionsByName& versions, const MetadataPlace& place) {
    if (parameter) return;
    if (name.empty()) throw SerializationDataException(place.FormatError("unknown type"));
    auto known = versions.find(name);
    if (known == versions.end())
        throw SerializationDataException(
            place.FormatError("type \"" + name + "\" does not have a version defined in the versions map"));
    version = known->second;
    for (size_t i = 0; i < arguments.size(); ++i) // arguments without a record of their own have no version
        if (arguments[i].name.empty() || versions.contains(arguments[i].name))
            arguments[i].SetVersion(versions, place.Key("params").Index(i));
}

} // namespace Qz::Serialization
