#include "slots/scripts/JsonOf.h"

#include "core/helpers/ValueConversion.h"
#include "runtime/numbers/Decimal.h"
#include "slots/scripts/Exchange.h"
#include "slots/scripts/JsonFace.h"
#include "slots/scripts/LuaList.h"
#include "slots/scripts/LuaValue.h"
#include "slots/scripts/Members.h"

namespace ZodaDerira2 {

namespace {

class Writer {
public:
    explicit Writer(lua_State* lua) : _lua(lua) {}

    JsonValue Write(const Value& value) {
        Interpreter::CountHostWork(_lua, cWorkOfValue + static_cast<int64_t>(SizeOf(value)));
        if (value.IsEmpty()) return nullptr;
        if (const Ref<JsonPlace> document = JsonPlace::Of(value)) return CheckLimits(document->Get());
        if (value.Is<JsonPlace>()) return CheckLimits(value.As<Ref<JsonPlace>>()->Get());
        if (value.Is<JsonPlain>()) return value.As<JsonPlain>().content;
        if (value.Is<LuaValue>()) return value.As<Ref<LuaValue>>()->ToJson();
        if (value.Is<bool>()) return value.As<bool>();
        if (value.Is<std::string>()) return value.As<std::string>();
        const Type& type = value.GetType();
        if (type.UnderlyingType()) return ConvertScalar(value, TypeOf<int64_t>()).As<int64_t>();
        if (IsNumericType(type)) {
            const bool isWhole = !value.Is<double>() && !value.Is<float>() && !value.Is<Decimal>();
            return isWhole ? JsonValue(ConvertTo<int64_t>(value)) : JsonValue(ConvertTo<double>(value));
        }
        return WriteParts(value);
    }

private:
    static constexpr size_t cMaxDepth = 100;

    // Throws if the JSON is nested too deeply or would take too long to write. A script may put a document into itself
    // many times: the result takes little memory, but may be huge when written.
    const JsonValue& CheckLimits(const JsonValue& json, size_t depth = 0) const {
        if (depth == cMaxDepth) throw ArgumentException("The lists are nested too deeply.");
        const auto* text = json.TryAs<std::string>();
        Interpreter::CountHostWork(_lua, cWorkOfValue + (text ? static_cast<int64_t>(text->size()) : 0));
        if (const auto* list = json.TryAs<JsonArray>())
            for (const JsonValue& item : *list) CheckLimits(item, depth + 1);
        if (const auto* object = json.TryAs<JsonObject>())
            for (const auto& [key, member] : *object) CheckLimits(member, depth + 1);
        return json;
    }

    // Throws if the value contains itself, because writing it would never end.
    JsonValue WriteParts(const Value& value) {
        const Type& type = value.GetType();
        if (!IsForScripts(type)) throw ArgumentException(std::string(type.Name()) + " can't be written as JSON.");
        const Object* object = type.IsHeldByRef() ? value.As<Ref<Object>>().Get() : nullptr;
        if (object && std::ranges::find(_containers, object) != _containers.end())
            throw ArgumentException(std::string(type.Name()) + " that is part of itself can't be written as JSON.");
        if (_containers.size() == cMaxDepth) throw ArgumentException("The lists are nested too deeply.");
        _containers.push_back(object);
        JsonValue written = value.Is<LuaList>()  ? WriteList(value.As<Ref<LuaList>>()->Items())
                            : IsCollection(type) ? WriteCollection(value)
                                                 : WriteFields(value);
        _containers.pop_back();
        return written;
    }

    JsonValue WriteList(const std::vector<Value>& items) {
        JsonArray list;
        for (const Value& item : items) list.Add(Write(item));
        return list;
    }

    static bool IsCollection(const Type& type) { return type.ValueStorage() && type.ValueStorage()->elements; }

    JsonValue WriteCollection(const Value& value) {
        struct Parts {
            const ElementAccess& access;
            std::vector<Value> keys, values;
        } parts{*value.GetType().ValueStorage()->elements, {}, {}};
        parts.access.walk(
            ValueView(value).Address(), &parts, [](void* context, const void* element, const void* mapped) {
                auto& [access, keys, values] = *static_cast<Parts*>(context);
                if (access.value) keys.push_back(access.element->read(element));
                values.push_back(access.value ? access.value->read(mapped) : access.element->read(element));
            });
        if (!parts.access.value) return WriteList(parts.values);
        JsonObject entries;
        for (size_t i = 0; i < parts.keys.size(); ++i) entries.Set(TextOf(parts.keys[i]), Write(parts.values[i]));
        return entries;
    }

    JsonValue WriteFields(const Value& value) {
        JsonObject members;
        for (const Type* type = &value.GetType(); type; type = type->Base())
            for (const Field& field : type->Fields())
                if (!members.Contains(field.name)) members.Set(field.name, Write(field.Read(value)));
        return members;
    }

    lua_State* const _lua;
    std::vector<const Object*> _containers; // objects that contain the current value; null for records and collections
};

} // namespace

// A script's table may contain a list that contains the table again. A Writer can't detect such a cycle, because each
// value in a table is written by a new Writer. The number of nested calls is limited instead.
JsonValue JsonOf(lua_State* lua, const Value& value) {
    static constexpr int32_t cMaxNestedCalls = 8;
    static thread_local int32_t tNestedCalls = 0;
    if (tNestedCalls == cMaxNestedCalls) throw ArgumentException("The lists are nested too deeply.");
    const struct NestedCall {
        NestedCall() { ++tNestedCalls; }
        ~NestedCall() { --tNestedCalls; }
    } nestedCall;
    return Writer(lua).Write(value);
}

} // namespace ZodaDerira2
