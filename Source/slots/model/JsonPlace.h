#pragma once
// A place in a shared JSON document: what is written through one place can be read through the others. Scripts rewrite
// the host's replies this way before the models read them.
//
//     const auto reply = New<JsonPlace>(std::move(document));
//     reply->At("Wins")->At(0)->Set(5);                       // a member that isn't there is added
//     const JsonValue& now = reply->Get();
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class JsonPlace final : public Object {
public:
    static void Describe(DescriptionOf<JsonPlace>&) {}
    explicit JsonPlace(JsonValue document) : _document(std::move(document)) {}
    JsonPlace(Ref<JsonPlace> above, std::string key) : _above(std::move(above)), _key(std::move(key)) {}
    JsonPlace(Ref<JsonPlace> above, size_t index) // in an object, the number is a name
        : _above(std::move(above)), _key(std::to_string(index)), _index(index) {}
    static Ref<JsonPlace> Of(const Value& value); // a new document with this content; null if it isn't JSON

    const JsonValue& Get() const; // JSON null if there is nothing
    bool IsThere() const;         // also true for a JSON null
    void Set(JsonValue value) { Edit() = std::move(value); }
    Ref<JsonPlace> At(std::string key) { return New<JsonPlace>(RefTo(this), std::move(key)); }
    Ref<JsonPlace> At(size_t index) { return New<JsonPlace>(RefTo(this), index); }
    // Finds "Wins[0].Amount" or "$.Wins[0]['Amount']". Returns null if there is nothing.
    Ref<JsonPlace> Select(std::string_view path);

private:
    JsonValue& Edit();

    JsonValue _document; // only used by the topmost place
    Ref<JsonPlace> _above;
    std::string _key;
    size_t _index = SIZE_MAX; // of an element; a member has none
    int32_t _depth = _above ? _above->_depth + 1 : 0;
};

} // namespace ZodaDerira2
