#pragma once
// A location in a shared JSON document. Changes made through one JsonPlace are visible through all others. Scripts use
// this class to modify the host's replies before the models are read.
//
//     const auto reply = New<JsonPlace>(std::move(document));
//     reply->At("Wins")->At(0)->Set(5);                       // adds missing members, but not missing array elements
//     const JsonValue& now = reply->Get();
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class JsonPlace final : public Object {
public:
    static void Describe(DescriptionOf<JsonPlace>&) {}
    explicit JsonPlace(JsonValue document) : _document(std::move(document)) {}
    JsonPlace(Ref<JsonPlace> parent, std::string key) : _parent(std::move(parent)), _key(std::move(key)) {}
    JsonPlace(Ref<JsonPlace> parent, size_t index) // if the parent is an object, the index is the member's name
        : _parent(std::move(parent)), _key(std::to_string(index)), _index(index) {}
    static Ref<JsonPlace> Of(const Value& value); // creates a document with this content; null if `value` isn't JSON

    const JsonValue& Get() const; // JSON null if the location doesn't exist
    bool IsThere() const;         // true even if the value is a JSON null
    void Set(JsonValue value) { Edit() = std::move(value); }
    Ref<JsonPlace> At(std::string key) { return New<JsonPlace>(RefTo(this), std::move(key)); }
    Ref<JsonPlace> At(size_t index) { return New<JsonPlace>(RefTo(this), index); }
    // Returns the location at a path such as "Wins[0].Amount" or "$.Wins[0]['Amount']", or null if it doesn't exist.
    Ref<JsonPlace> Select(std::string_view path);

private:
    JsonValue& Edit();

    JsonValue _document; // used only by the root
    Ref<JsonPlace> _parent;
    std::string _key;
    size_t _index = SIZE_MAX; // of an element; a member has none
    int32_t _depth = _parent ? _parent->_depth + 1 : 0;
};

} // namespace ZodaDerira2
