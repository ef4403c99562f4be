#include "slots/scripts/Members.h"

#include "slots/scripts/Exchange.h"

#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

bool Fits(const Value& value, const Type& wanted) {
    const Type& type = value.GetType();
    if (!type.IsHeldByRef() || !wanted.IsHeldByRef()) return type.IsA(wanted);
    return wanted.Seed().fromObject(value.As<Ref<Object>>().Get()) != nullptr;
}

bool IsForScripts(const Type& type) {
    if (FaceOf(type) || type.Kind() == TypeKind::Collection || type.Kind() == TypeKind::Array) return true;
    const std::string_view space = type.Namespace();
    return space.starts_with("ZodaDerira2") || space.starts_with("Qz.Engine") || space.starts_with("System");
}

// Returns the first result that `find` returns for the type or one of its base classes. Each type's face is searched
// before the type itself.
template<class F> static auto FindInTypes(const Type& type, const F& find) {
    for (const Type* t = &type; t; t = t->Base()) {
        if (const Type* face = FaceOf(*t))
            if (auto found = find(*face)) return found;
        if (auto found = find(*t)) return found;
    }
    return decltype(find(type))();
}

const Property* FindProperty(const Type& type, std::string_view name, size_t indexes) {
    return FindInTypes(type, [&](const Type& t) -> const Property* {
        for (const Property& property : t.Properties()) {
            const size_t own = property.getter.isStatic && !property.getter.parameters.empty() ? 1 : 0;
            if (property.name == name && property.getter.parameters.size() == indexes + own) return &property;
        }
        return nullptr;
    });
}

Value ReadProperty(const Property& property, Value self, std::vector<Value> indexes) {
    if (!property.getter.isStatic) return property.Read(self, indexes);
    if (!property.getter.parameters.empty()) indexes.insert(indexes.begin(), self);
    return property.Read(Place(), indexes);
}

bool HasMethod(const Type& type, std::string_view name) {
    return FindInTypes(type, [&](const Type& t) {
        return std::ranges::any_of(t.Methods(), [&](const Method& method) { return method.name == name; });
    });
}

// Converts the values on the stack, from index `at` on, to arguments for a method. Returns empty if they don't match
// the method's parameters.
static std::optional<std::vector<Value>> ReadArguments(lua_State* lua, int at, const Method& method,
                                                       const Value& self) {
    std::vector<Value> arguments;
    const auto& parameters = method.parameters;
    if (method.isStatic && !self.IsEmpty() && !parameters.empty() && parameters[0].storage->hold != Hold::Anything &&
        Fits(self, *parameters[0].storage->type))
        arguments.push_back(self);
    for (size_t i = arguments.size(); i < parameters.size(); ++i, ++at) {
        const Parameter& parameter = parameters[i];
        if (parameter.storage->type == &TypeOf<VariadicArguments>()) {
            VariadicArguments rest;
            for (; at <= lua_gettop(lua); ++at) rest.values.push_back(ReadValue(lua, at));
            arguments.emplace_back(std::move(rest));
            return arguments;
        }
        Value taken;
        if (lua_isnoneornil(lua, at) && parameter.defaultValue)
            taken = *parameter.defaultValue;
        else if (lua_isnoneornil(lua, at) && parameter.storage->elements)
            taken = parameter.storage->type->Zero();
        else if (!TryReadAs(lua, at, *parameter.storage, taken))
            return std::nullopt;
        arguments.push_back(std::move(taken));
    }
    if (at <= lua_gettop(lua)) return std::nullopt;
    return arguments;
}

FoundCall FindCall(lua_State* lua, const Type& type, const Value& self, std::string_view name, int at) {
    std::vector<Value> arguments;
    const auto fits = [&](const Method& method) {
        if (self.IsEmpty() && !method.isStatic) return false;
        auto taken = ReadArguments(lua, at, method, self);
        if (taken) arguments = std::move(*taken);
        return taken.has_value();
    };
    const Method* method = FindInTypes(type, [&](const Type& t) -> const Method* {
        for (const Method& m : t.Methods())
            if (m.name == name && fits(m)) return &m;
        return nullptr;
    });
    if (!method && name == "__new")
        for (const Constructor& constructor : type.Constructors())
            if (!method && fits(constructor)) method = &constructor;
    if (!method) throw ArgumentException(Format("{0}.{1} doesn't take these arguments.", type.Name(), name));
    return {method, std::move(arguments)};
}

Value CallMember(lua_State* lua, const Value& thing, const std::string& member, const std::vector<Value>& arguments) {
    const int top = lua_gettop(lua);
    lua_checkstack(lua, static_cast<int>(arguments.size()));
    for (const Value& argument : arguments) Push(lua, argument);
    FoundCall call = FindCall(lua, thing.GetType(), thing, member, top + 1);
    lua_settop(lua, top);
    return call.Run(thing);
}

} // namespace ZodaDerira2
