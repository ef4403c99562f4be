#include "slots/scripts/Exchange.h"

#include "core/helpers/ValueConversion.h"
#include "core/logging/QzLogger.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/Text.h"
#include "slots/scripts/JsonOf.h"
#include "slots/scripts/LuaValue.h"
#include "slots/scripts/Userdata.h"

#include <cmath>
#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

// Returns a copy of the string at a stack index. Copying a long string takes time and memory, so its length counts as
// the script's work.
static std::string TextAt(lua_State* lua, int at) {
    size_t length = 0;
    const char* text = lua_tolstring(lua, at, &length);
    Interpreter::CountWork(lua, static_cast<int64_t>(length));
    return {text, length};
}

static bool IsWhole(double number) { return number == std::floor(number) && std::abs(number) < 0x1p63; }

void Push(lua_State* lua, const Value& value) {
    if (value.IsEmpty()) return lua_pushnil(lua);
    const Type& type = value.GetType();
    if (&type == &TypeOf<bool>()) return lua_pushboolean(lua, value.As<bool>());
    if (&type == &TypeOf<float>()) return lua_pushnumber(lua, ConvertTo<double>(value));
    if (&type == &TypeOf<std::string>()) {
        const std::string& text = value.As<std::string>();
        lua_pushlstring(lua, text.data(), text.size());
    } else if (type.UnderlyingType()) {
        lua_pushinteger(lua, ConvertScalar(value, TypeOf<int64_t>()).As<int64_t>());
    } else if (IsNumericType(type)) {
        const double number = ConvertTo<double>(value);
        if (IsWhole(number)) // otherwise, scripts would display a stored 3 as "3.0"
            lua_pushinteger(lua, ConvertTo<int64_t>(value));
        else
            lua_pushnumber(lua, number);
    } else if (type.IsA(TypeOf<LuaValue>())) {
        value.As<Ref<LuaValue>>()->Push(lua);
    } else if (&type == &TypeOf<LuaTable>()) {
        PushJson(lua, value.As<LuaTable>().content);
    } else {
        PushUserdata(lua, value);
    }
}

Value ReadValue(lua_State* lua, int at) {
    switch (lua_type(lua, at)) {
    case LUA_TNIL:
    case LUA_TNONE: return {};
    case LUA_TBOOLEAN: return lua_toboolean(lua, at) != 0;
    case LUA_TNUMBER: return lua_tonumber(lua, at);
    case LUA_TSTRING: return TextAt(lua, at);
    case LUA_TUSERDATA: return ReadUserdata(lua, at);
    default: return New<LuaValue>(lua, at);
    }
}

namespace {

// Temporary storage for one element until it has been added to a collection.
class Element {
public:
    explicit Element(const Storage& storage) : _storage(storage), _memory(storage.size / sizeof(std::max_align_t) + 1) {
        _storage.construct(Address());
    }
    ~Element() { _storage.destroy(Address()); }
    Element(const Element&) = delete;

    void* Address() { return _memory.data(); }
    bool TryFill(lua_State* lua, int at) {
        Value taken;
        if (!TryReadAs(lua, at, _storage, taken)) return false;
        if (!taken.IsEmpty()) _storage.write(Address(), taken);
        return true;
    }

private:
    const Storage& _storage;
    std::vector<std::max_align_t> _memory;
};

bool TryReadList(lua_State* lua, int at, const ElementAccess& elements, void* list) {
    const auto count = static_cast<lua_Integer>(lua_rawlen(lua, at));
    Interpreter::CountWork(lua, count * cWorkOfValue);
    for (lua_Integer i = 1; i <= count; ++i) {
        lua_rawgeti(lua, at, i);
        Element element(*elements.element);
        if (!element.TryFill(lua, -1)) return false;
        elements.add(list, element.Address(), nullptr);
        lua_pop(lua, 1);
    }
    return true;
}

bool TryReadDictionary(lua_State* lua, int at, const ElementAccess& elements, void* dictionary) {
    for (lua_pushnil(lua); lua_next(lua, at); lua_pop(lua, 1)) {
        Element key(*elements.element), value(*elements.value);
        if (!key.TryFill(lua, -2) || !value.TryFill(lua, -1)) return false;
        elements.add(dictionary, key.Address(), value.Address());
    }
    return true;
}

bool TryReadTable(lua_State* lua, int at, const Type& type, Value& taken) {
    const Storage* storage = type.ValueStorage();
    if (!storage || !storage->elements || !storage->construct) return false;
    const int top = lua_gettop(lua);
    taken = type.Zero();
    void* const made = Place(taken).Address();
    const bool fits = storage->elements->value ? TryReadDictionary(lua, lua_absindex(lua, at), *storage->elements, made)
                                               : TryReadList(lua, lua_absindex(lua, at), *storage->elements, made);
    lua_settop(lua, top);
    return fits;
}

} // namespace

// Rejects numbers that match no enumerator, because code that uses them as array indexes could read out of bounds.
bool TryGetEnumerator(const Type& enumeration, double number, Value& taken) {
    const auto value = ConvertTo<int64_t>(Value(number));
    taken = Value(ValueView(enumeration, &value));
    return std::ranges::find(enumeration.Enumerators(), value, &Enumerator::value) != enumeration.Enumerators().end();
}

bool TryReadAs(lua_State* lua, int at, const Storage& wanted, Value& taken) {
    const Type& type = *wanted.type;
    const int kind = lua_type(lua, at);
    if (wanted.hold == Hold::Anything) {
        taken = ReadValue(lua, at);
        return true;
    }
    if (kind == LUA_TNIL || kind == LUA_TNONE) {
        taken = {};
        if (wanted.hold != Hold::InPlace) return true;
        if (kind == LUA_TNIL && &type == &TypeOf<JsonValue>()) taken = JsonValue();
        return !taken.IsEmpty();
    }
    if (&type == &TypeOf<LuaValue>()) {
        taken = New<LuaValue>(lua, at);
        return kind == LUA_TFUNCTION || kind == LUA_TTABLE || kind == LUA_TTHREAD;
    }
    if (&type == &TypeOf<JsonValue>() && kind != LUA_TFUNCTION) {
        taken = ReadAsJson(lua, at);
        return true;
    }
    switch (kind) {
    case LUA_TBOOLEAN: taken = lua_toboolean(lua, at) != 0; return &type == &TypeOf<bool>();
    case LUA_TNUMBER:
        if (&type == &TypeOf<std::string>()) {
            if (const double number = lua_tonumber(lua, at); !lua_isinteger(lua, at) && IsWhole(number))
                lua_pushinteger(lua, static_cast<lua_Integer>(number)); // converts to "5" instead of "5.0"
            else
                lua_pushvalue(lua, at); // a copy, because lua_tolstring converts the value in place
            taken = TextAt(lua, -1);
            lua_pop(lua, 1);
            return true;
        }
        if (&type == &TypeOf<bool>()) return false;
        if (type.UnderlyingType()) return TryGetEnumerator(type, lua_tonumber(lua, at), taken);
        if (!IsNumericType(type)) return false;
        if (lua_isinteger(lua, at))
            taken = ConvertScalar(Value(static_cast<int64_t>(lua_tointeger(lua, at))), type);
        else if (&type == &TypeOf<float>() || &type == &TypeOf<double>() || &type == &TypeOf<Decimal>())
            taken = ConvertScalar(Value(lua_tonumber(lua, at)), type);
        else
            taken = ConvertScalar(Value(std::trunc(lua_tonumber(lua, at))), type);
        return true;
    case LUA_TSTRING: taken = TextAt(lua, at); return &type == &TypeOf<std::string>();
    case LUA_TUSERDATA:
        taken = ReadUserdata(lua, at);
        if (&type == &TypeOf<Vec3>() && taken.Is<Vec2>()) taken = Vec3{taken.As<Vec2>().x, taken.As<Vec2>().y, 0};
        return Fits(taken, type);
    case LUA_TTABLE: return TryReadTable(lua, at, type, taken);
    default: return false;
    }
}

static constexpr int cMaxDepth = 100;

// Counts each value as work, because tables that contain the same table many times become much larger as JSON.
static JsonValue ReadAsJson(lua_State* lua, int at, Lists lists, int depth) {
    Interpreter::CountHostWork(lua, cWorkOfValue);
    switch (lua_type(lua, at)) {
    case LUA_TNIL: return nullptr;
    case LUA_TBOOLEAN: return lua_toboolean(lua, at) != 0;
    case LUA_TNUMBER:
        if (lua_isinteger(lua, at)) return static_cast<int64_t>(lua_tointeger(lua, at));
        return static_cast<double>(lua_tonumber(lua, at));
    case LUA_TSTRING: return TextAt(lua, at);
    case LUA_TUSERDATA: return JsonOf(lua, ReadUserdata(lua, at));
    case LUA_TTABLE: break;
    default:
        if (lists != Lists::AsObjects)
            throw ArgumentException(std::string("A ") + luaL_typename(lua, at) + " can't be written as JSON.");
        QzLogger::LogError("LUA", "SerializeModel: incorrect type {0}", luaL_typename(lua, at));
        return "";
    }
    if (depth > cMaxDepth) throw ArgumentException("A table that is part of itself can't be written as JSON.");
    lua_checkstack(lua, 4);
    const int table = lua_absindex(lua, at);
    if (const auto count = static_cast<lua_Integer>(lua_rawlen(lua, table)); lists == Lists::AsArrays && count > 0) {
        JsonArray array;
        for (lua_Integer i = 1; i <= count; ++i) {
            lua_rawgeti(lua, table, i);
            array.Add(ReadAsJson(lua, -1, lists, depth + 1));
            lua_pop(lua, 1);
        }
        return array;
    }
    JsonObject object;
    for (lua_pushnil(lua); lua_next(lua, table); lua_pop(lua, 1)) {
        lua_pushvalue(lua, -2); // a copy, because TextAt() may convert the key in place, which would break lua_next
        const std::string key =
            lua_isnumber(lua, -1) || lua_isstring(lua, -1) ? TextAt(lua, -1) : luaL_typename(lua, -1);
        lua_pop(lua, 1);
        if (object.Contains(key)) throw ArgumentException("Two keys of the table are written as " + key + ".");
        object.Set(key, ReadAsJson(lua, -1, lists, depth + 1));
    }
    return object;
}

JsonValue ReadAsJson(lua_State* lua, int at, Lists lists) { return ReadAsJson(lua, at, lists, 0); }

void PushJson(lua_State* lua, const JsonValue& value) {
    lua_checkstack(lua, 3);
    if (const auto* object = value.TryAs<JsonObject>()) {
        lua_createtable(lua, 0, static_cast<int>(object->Count()));
        for (const auto& [key, member] : *object) {
            lua_pushlstring(lua, key.data(), key.size());
            PushJson(lua, member);
            lua_rawset(lua, -3);
        }
    } else if (const auto* array = value.TryAs<JsonArray>()) {
        lua_createtable(lua, static_cast<int>(array->Count()), 0);
        for (size_t i = 0; i < array->Count(); ++i) {
            PushJson(lua, (*array)[i]);
            lua_rawseti(lua, -2, static_cast<lua_Integer>(i + 1));
        }
    } else {
        Push(lua, PlainOf(value));
    }
}

Value PlainOf(const JsonValue& value) {
    switch (value.Kind()) {
    case JsonKind::Bool: return value.As<bool>();
    case JsonKind::Integer: return value.As<int64_t>();
    case JsonKind::Unsigned: return static_cast<double>(value.As<uint64_t>());
    case JsonKind::Double: return value.As<double>();
    case JsonKind::Text: return value.As<std::string>();
    default: return {};
    }
}

int Guarded(lua_State* lua, const std::function<int()>& work) {
    try {
        return work();
    } catch (const std::exception& e) { // Lua's own errors aren't std::exceptions, so they pass through
        luaL_where(lua, 1);
        lua_pushstring(lua, e.what());
    }
    lua_concat(lua, 2);
    return lua_error(lua);
}

int ParseJson(lua_State* lua) {
    return Guarded(lua, [&] {
        size_t length = 0;
        const char* text = luaL_checklstring(lua, 1, &length);
        // A value in a list takes at least two characters, such as "1,".
        Interpreter::CountWork(lua, static_cast<int64_t>(length) * cWorkOfValue / 2);
        PushJson(lua, JsonValue::Parse({text, length}));
        return 1;
    });
}

int SerializeJson(lua_State* lua) {
    return Guarded(lua, [&] {
        Push(lua, ReadAsJson(lua, 1).ToJson());
        return 1;
    });
}

} // namespace ZodaDerira2
