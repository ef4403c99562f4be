#include "slots/scripts/Userdata.h"

#include "core/helpers/ValueConversion.h"
#include "runtime/text/Strings.h"
#include "slots/config/JsonReader.h"
#include "slots/model/JsonPlace.h"
#include "slots/scripts/Exchange.h"
#include "slots/scripts/LuaScript.h"
#include "slots/scripts/SceneObjectFace.h"
#include "slots/scripts/ScriptAsset.h"
#include "slots/scripts/ScriptMemory.h"
#include "slots/strategies/AViewStrategy.h"

#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

namespace {

constexpr const char* cUserdata = "Userdata";
const char cKnownObjects = 0; // its address is the registry key of the table of all objects that scripts hold

struct Held {
    Value value;                // a record, or an object that the script keeps alive
    WeakRef<Object> weakObject; // any other object
    KeptMemory memory;

    Value Find() const { // empty if the object has been destroyed
        const bool isObject = !weakObject.IsEmpty() || value.Is<EngineObject>();
        if (!isObject) return value;
        const Ref<Object> object = weakObject.IsEmpty() ? value.As<Ref<Object>>() : weakObject.Lock();
        const auto part = object.As<EngineObject>();
        return !object || (part && part->IsDestroyed()) ? Value() : Value(object);
    }
    Value Get() const {
        Value found = Find();
        if (found.IsEmpty()) throw InvalidOperationException("The object is gone.");
        return found;
    }
};

Held& HeldAt(lua_State* lua, int at) { return *static_cast<Held*>(luaL_checkudata(lua, at, cUserdata)); }

const Type* TypeInHandle(const Value& value) { return value.Is<TypeHandle>() ? value.As<TypeHandle>().type : nullptr; }

// Counts a long string that a script passes to an object as memory, because the object may keep the string.
void CountLongText(const Value& self, std::string_view member, const Value& given) {
    static constexpr size_t cShort = 1000;
    if (!given.Is<std::string>() || given.As<std::string>().size() <= cShort || !self.Is<Object>()) return;
    if (const auto part = self.As<Ref<Object>>().As<EngineObject>())
        ScriptMemory::Of(ObjectOf(*part)).Texts.Set(std::string(member), SizeOf(given));
}

int PushResultOrWait(lua_State* lua, const Value& result) {
    if (result.Is<LuaWait>()) {
        if (!lua_isyieldable(lua)) throw InvalidOperationException("Functions that wait can't be called here.");
        const Interpreter::HostWork work(lua); // because Wait() starts the action immediately
        LuaScript::CallingScript(lua).Wait(lua, result.As<Ref<LuaWait>>());
        return lua_yield(lua, 0);
    }
    Push(lua, result);
    return 1;
}

int CallMethod(lua_State* lua, const Type& type, Value self, std::string_view name, int at) {
    FoundCall call = FindCall(lua, type, self, name, at);
    const Value result = [&] {
        const Interpreter::HostWork work(lua);
        for (const Value& argument : call.arguments) CountLongText(self, name, argument);
        return call.Run(self);
    }();
    return PushResultOrWait(lua, result);
}

// The Lua function that `thing.Method` returns. Its upvalues are the object and the name of the method.
int CallBoundMethod(lua_State* lua) {
    return Guarded(lua, [&] {
        const bool isWithColon = lua_rawequal(lua, 1, lua_upvalueindex(1));
        const Value self = HeldAt(lua, lua_upvalueindex(1)).Get();
        const char* name = lua_tostring(lua, lua_upvalueindex(2));
        const int first = isWithColon ? 2 : 1;
        if (const Type* type = TypeInHandle(self)) return CallMethod(lua, *type, {}, name, first);
        return CallMethod(lua, self.GetType(), self, name, first);
    });
}

// Creates a value when a script calls a type, as in `Vector3(0, 1, 0)`. For a record with described fields, the
// arguments are the values of its fields, in order.
int CreateValue(lua_State* lua) {
    return Guarded(lua, [&] {
        const Value self = HeldAt(lua, 1).Get();
        const Type* type = TypeInHandle(self);
        if (!type) return CallMethod(lua, self.GetType(), self, "__new", 2);
        if (type->Kind() != TypeKind::Record || type->Fields().empty()) return CallMethod(lua, *type, {}, "__new", 2);
        Value made = type->Zero();
        int at = 2;
        for (const Field& field : type->Fields()) {
            Value taken;
            if (at > lua_gettop(lua)) break;
            if (!TryReadAs(lua, at++, *field.storage, taken))
                throw ArgumentException(Format("{0} doesn't take this as {1}.", type->Name(), field.name));
            field.Write(Place(made), taken);
        }
        Push(lua, made);
        return 1;
    });
}

// Members.

struct Elements {
    const ElementAccess* access = nullptr;
    const void* all = nullptr;
    explicit Elements(const ValueView& value) {
        const Storage* storage = value.GetType().ValueStorage();
        if (storage) {
            access = storage->elements;
            all = value.Address();
        }
    }
    Value At(lua_State* lua, int key) const {
        Value wanted;
        if (!TryReadAs(lua, key, access->value ? *access->element : StorageOf<int64_t>::cStorage, wanted)) return {};
        if (access->value) {
            const void* found = access->find ? access->find(all, ValueView(wanted).Address()) : nullptr;
            return found ? access->value->read(found) : Value();
        }
        struct Search {
            const Storage& element;
            int64_t left;
            Value found;
        } search{*access->element, wanted.As<int64_t>(), {}};
        access->walk(all, &search, [](void* context, const void* element, const void*) {
            auto& s = *static_cast<Search*>(context);
            if (s.left-- == 0) s.found = s.element.read(element); // the address of a bool is only valid here
        });
        return search.found;
    }
};

int PushElement(lua_State* lua, const Value& self) {
    if (const Elements elements(self); elements.access) {
        Push(lua, elements.At(lua, 2));
        return 1;
    }
    Value key;
    const Property* item = FindProperty(self.GetType(), "Item", 1);
    if (!item || !TryReadAs(lua, 2, *item->getter.parameters.back().storage, key)) return 0;
    Push(lua, ReadProperty(*item, self, {key}));
    return 1;
}

// For strategies, scripts may use the same spellings as the configuration: "WaitTime" or "waitTime".
const Field* FindField(const Type& type, std::string_view name) {
    return type.IsA(TypeOf<AViewStrategy>()) ? FindMember(type, name).field : type.FindField(name);
}

int PushBoundMethod(lua_State* lua, int self, int name) {
    lua_pushvalue(lua, self);
    lua_pushvalue(lua, name);
    lua_pushcclosure(lua, &CallBoundMethod, 2);
    return 1;
}

// Returns the name of the member that a script accesses, or an empty string for an element. Elements of a JSON object
// take precedence over members, because a reply may contain a "Value" or a "Count".
std::string MemberName(lua_State* lua, const Value& self, bool isWritten) {
    if (lua_type(lua, 2) != LUA_TSTRING) return {};
    std::string name = lua_tostring(lua, 2);
    const auto* object = self.Is<JsonPlace>() ? self.As<Ref<JsonPlace>>()->Get().TryAs<JsonObject>() : nullptr;
    if (object && (isWritten || object->Contains(name) || name == "Value")) return {}; // Value is a method of lists
    return name;
}

int PushStaticMember(lua_State* lua, const Type& type, const std::string& name) {
    for (const Enumerator& enumerator : type.Enumerators())
        if (enumerator.name == name) {
            lua_pushinteger(lua, enumerator.value);
            return 1;
        }
    if (const Property* property = FindProperty(type, name, 0); property && property->getter.parameters.empty()) {
        Push(lua, property->Read(Place()));
        return 1;
    }
    if (name == "__new") {
        lua_pushvalue(lua, 1);
        lua_pushcclosure(
            lua,
            [](lua_State* caller) {
                lua_pushvalue(caller, lua_upvalueindex(1));
                lua_insert(caller, 1);
                return CreateValue(caller);
            },
            1);
        return 1;
    }
    if (HasMethod(type, name)) return PushBoundMethod(lua, 1, 2);
    throw KeyNotFoundException(Format("{0} has no {1}.", type.Name(), name));
}

// The method AnimationSetTrigger of a destroyed object. It logs an error instead of raising one, because scripts often
// set triggers after a wait.
int LogMissingObject(lua_State*) {
    QzLogger::LogError("LUA", "AnimationSetTrigger failed: NULL _baseTarget");
    return 0;
}

int Index(lua_State* lua) {
    return Guarded(lua, [&] {
        if (lua_type(lua, 2) == LUA_TSTRING && lua_tostring(lua, 2) == std::string_view("AnimationSetTrigger") &&
            HeldAt(lua, 1).Find().IsEmpty()) {
            lua_pushcfunction(lua, &LogMissingObject);
            return 1;
        }
        const Value self = HeldAt(lua, 1).Get();
        const std::string name = MemberName(lua, self, false);
        if (const Type* type = TypeInHandle(self)) return PushStaticMember(lua, *type, name);
        const Type& type = self.GetType();
        if (!IsForScripts(type)) throw NotSupportedException(Format("Scripts can't use {0}.", type.Name()));
        if (!name.empty()) {
            if (const Property* property = FindProperty(type, name, 0)) {
                Push(lua, [&] {
                    const Interpreter::HostWork work(lua);
                    return ReadProperty(*property, self);
                }());
                return 1;
            }
            if (HasMethod(type, name)) return PushBoundMethod(lua, 1, 2);
            if (const Field* field = FindField(type, name)) {
                Push(lua, field->Read(self));
                return 1;
            }
            if (const Elements elements(self); elements.access && (name == "Count" || name == "Length")) {
                lua_pushinteger(lua, static_cast<lua_Integer>(elements.access->count(elements.all)));
                return 1;
            }
        }
        if (const int found = PushElement(lua, self)) return found;
        if (IsIgnored(type, name)) return 0; // nil
        throw KeyNotFoundException(Format("{0} has no {1}.", type.Name(), luaL_tolstring(lua, 2, nullptr)));
    });
}

int NewIndex(lua_State* lua) {
    return Guarded(lua, [&] {
        Held& held = HeldAt(lua, 1);
        Value self = held.Get();
        const Type& type = self.GetType();
        const std::string name = MemberName(lua, self, true);
        const auto take = [&](const Storage& wanted) {
            Value taken;
            if (!TryReadAs(lua, 3, wanted, taken))
                throw ArgumentException(
                    Format("{0}.{1} doesn't take a {2}.", type.Name(), name, luaL_typename(lua, 3)));
            return taken;
        };
        const auto write = [&](const Property& property, std::vector<Value> indexes) {
            if (!property.setter) throw NotSupportedException(Format("{0}.{1} can only be read.", type.Name(), name));
            const Value taken = take(*property.setter->parameters.back().storage);
            const Interpreter::HostWork work(lua);
            CountLongText(self, name, taken);
            // The setter changes the copy of the record in `arguments`.
            if (property.setter->isStatic && property.setter->parameters[0].isByReference) {
                std::vector<Value> arguments{self, taken};
                property.setter->Invoke(Place(), arguments);
                held.value = arguments[0];
                return;
            }
            if (property.setter->isStatic) indexes.insert(indexes.begin(), self);
            property.Write(property.setter->isStatic ? Place() : Place(self), taken, indexes);
        };
        if (!IsForScripts(type)) throw NotSupportedException(Format("Scripts can't use {0}.", type.Name()));
        if (const Property* property = name.empty() ? nullptr : FindProperty(type, name, 0)) {
            write(*property, {});
        } else if (const Field* field = name.empty() ? nullptr : FindField(type, name)) {
            const Value taken = take(*field->storage);
            const Interpreter::HostWork work(lua);
            CountLongText(self, name, taken);
            field->Write(type.IsHeldByRef() ? Place(self) : Place(held.value), taken);
            if (const auto part = self.GetType().IsHeldByRef() ? self.As<Ref<Object>>().As<EngineObject>() : nullptr)
                part->FieldsChanged();
        } else if (!IsIgnored(type, name)) {
            Value key;
            const Property* item = FindProperty(type, "Item", 1);
            if (!item || !TryReadAs(lua, 2, *item->getter.parameters.back().storage, key))
                throw KeyNotFoundException(Format("{0} has no {1}.", type.Name(), luaL_tolstring(lua, 2, nullptr)));
            write(*item, {key});
        }
        return 0;
    });
}

// Other metamethods.

// Returns the number of elements. For JSON, the property is read directly, because `json.Count` may be an entry with
// that name.
int Length(lua_State* lua) {
    const bool isJson = HeldAt(lua, 1).value.Is<JsonPlace>();
    if (!isJson) {
        lua_getfield(lua, 1, "Count");
        return 1;
    }
    return Guarded(lua, [&] {
        const Value self = HeldAt(lua, 1).Get();
        Push(lua, ReadProperty(*FindProperty(self.GetType(), "Count", 0), self));
        return 1;
    });
}

int Equals(lua_State* lua) {
    return Guarded(lua, [&] {
        const Held &a = HeldAt(lua, 1), &b = HeldAt(lua, 2);
        const bool areAssets = a.value.Is<ScriptAsset>() && b.value.Is<ScriptAsset>();
        const auto idOf = [](const Held& held) { return held.value.As<Ref<ScriptAsset>>()->InstanceId(); };
        lua_pushboolean(lua, areAssets ? idOf(a) == idOf(b) : a.weakObject == b.weakObject && a.value == b.value);
        return 1;
    });
}

int ToText(lua_State* lua) {
    return Guarded(lua, [&] {
        Push(lua, TextForScripts(HeldAt(lua, 1).Get()));
        return 1;
    });
}

// Calls an operator. Operators are functions of a face that take two operands and are named after Lua's metamethods.
int Operate(lua_State* lua) {
    return Guarded(lua, [&] {
        const int known = lua_isuserdata(lua, 1) ? 1 : 2;
        const Value self = HeldAt(lua, known).Get();
        return CallMethod(lua, self.GetType(), {}, lua_tostring(lua, lua_upvalueindex(1)), 1);
    });
}

int DestroyHeld(lua_State* lua) {
    static_cast<Held*>(lua_touserdata(lua, 1))->~Held();
    return 0;
}

void PushMetatable(lua_State* lua) {
    if (!luaL_newmetatable(lua, cUserdata)) return;
    static constexpr luaL_Reg cFunctions[] = {{"__index", Index},    {"__newindex", NewIndex}, {"__len", Length},
                                              {"__eq", Equals},      {"__tostring", ToText},   {"__call", CreateValue},
                                              {"__gc", DestroyHeld}, {nullptr, nullptr}};
    luaL_setfuncs(lua, cFunctions, 0);
    for (const char* name : {"__add", "__sub", "__mul", "__div", "__unm"}) {
        lua_pushstring(lua, name);
        lua_pushcclosure(lua, &Operate, 1);
        lua_setfield(lua, -2, name);
    }
    lua_pushboolean(lua, false); // hides the metatable from scripts
    lua_setfield(lua, -2, "__metatable");
}

void PushHeld(lua_State* lua, Held held) {
    const KeptMemory::Scope scope(Interpreter::Of(lua).Kept());
    held.memory.Set(SizeOf(held.value)); // the value may be a long list
    new (lua_newuserdatauv(lua, sizeof(Held), 0)) Held(std::move(held));
    PushMetatable(lua);
    lua_setmetatable(lua, -2);
}

// Pushes the userdata of an object. Each object has only one userdata, so scripts can use objects as table keys.
void PushObject(lua_State* lua, const Ref<Object>& object, bool isWeak) {
    if (lua_rawgetp(lua, LUA_REGISTRYINDEX, &cKnownObjects) != LUA_TTABLE) {
        lua_pop(lua, 1);
        lua_newtable(lua);
        lua_createtable(lua, 0, 1);
        lua_pushliteral(lua, "v");
        lua_setfield(lua, -2, "__mode");
        lua_setmetatable(lua, -2);
        lua_pushvalue(lua, -1);
        lua_rawsetp(lua, LUA_REGISTRYINDEX, &cKnownObjects);
    }
    if (lua_rawgetp(lua, -1, object.Get()) == LUA_TUSERDATA) {
        const auto& known = *static_cast<Held*>(lua_touserdata(lua, -1));
        // The userdata may belong to a destroyed object that had the same address. In this case, it isn't used.
        if (known.weakObject.IsEmpty() || known.weakObject.IsAlive()) return lua_remove(lua, -2);
    }
    lua_pop(lua, 1);
    PushHeld(lua, isWeak ? Held{.weakObject = object} : Held{.value = object});
    lua_pushvalue(lua, -1);
    lua_rawsetp(lua, -3, object.Get());
    lua_remove(lua, -2);
}

} // namespace

void PushUserdata(lua_State* lua, const Value& value) {
    if (const Ref<JsonPlace> document = JsonPlace::Of(value)) return PushObject(lua, document, false);
    if (!value.GetType().IsHeldByRef()) return PushHeld(lua, {.value = value});
    const auto object = value.As<Ref<Object>>();
    const auto part = object.As<EngineObject>();
    if (part && !Interpreter::Of(lua).IsOfMachine(*part)) return lua_pushnil(lua);
    const auto* sceneObject = dynamic_cast<const SceneObject*>(part.Get());
    const bool isInNoWorld = sceneObject && !sceneObject->GetWorld();
    const bool isScript = value.Is<LuaScript>(); // a script that refers to itself would never be destroyed
    PushObject(lua, object, isScript || (part && !isInNoWorld));
}

void PushWeakObject(lua_State* lua, const Ref<Object>& object) { PushObject(lua, object, true); }

void PushMethod(lua_State* lua, const std::string& name) {
    lua_pushlstring(lua, name.data(), name.size());
    lua_pushcclosure(lua, &CallBoundMethod, 2);
}

Value ReadUserdata(lua_State* lua, int at) { return HeldAt(lua, at).Get(); }

std::string TextForScripts(const Value& value) {
    if (value.IsEmpty()) return "nil";
    if (value.Is<JsonPlace>()) return value.As<Ref<JsonPlace>>()->Get().ToJson();
    if (const Type* type = TypeInHandle(value)) return std::string(type->Name());
    const Type& type = value.GetType();
    if (type.IsHeldByRef()) {
        const auto part = value.As<Ref<Object>>().As<EngineObject>();
        return part && !part->IsDestroyed() ? ObjectOf(*part).Name : std::string(type.Name());
    }
    if (type.ValueStorage()->text || type.Fields().empty()) return value.ToString();
    std::vector<std::string> fields;
    for (const Field& field : type.Fields()) fields.push_back(TextForScripts(field.Read(value)));
    return "(" + Join(fields, ", ") + ")";
}

} // namespace ZodaDerira2
