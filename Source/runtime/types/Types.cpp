#include "runtime/types/Types.h"

#include "runtime/Exception.h"
#include "runtime/types/Describe.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

namespace Qz::Types {

namespace {

struct Library {
    std::string name;
    std::vector<const Type*> types;
};

// Lists of Values and lists of Ref<Object> have the same name, because both can hold any object. Find returns the list
// of Ref<Object>, because stored data refers to that type.
bool HoldsValues(const Type& type) {
    const Storage* storage = type.Seed().storage;
    return storage && storage->elements && storage->elements->element->hold == Hold::Anything;
}

struct Table {
    std::vector<const Type*> types;
    std::deque<Library> libraries;

    std::unordered_map<std::string_view, const Type*> byName; // the keys point to the names stored in the types

    Library& LibraryOf(std::string_view name) {
        for (Library& library : libraries)
            if (library.name == name) return library;
        return libraries.emplace_back(Library{std::string(name)});
    }

    void Add(const Type* type) {
        if (!type || type->Kind() == TypeKind::GenericParameter) return;
        auto [entry, isNew] = byName.emplace(type->FullName(), type);
        if (!isNew) {
            if (entry->second == type || HoldsValues(*type)) return;
            if (!HoldsValues(*entry->second))
                throw InvalidOperationException("Two types are called " + type->FullName() + ".");
            entry->second = type;
        }
        types.push_back(type);
        AddMentionedTypes(*type);
    }

    void AddMentionedTypes(const Type& type) {
        Add(type.DeclaringType());
        Add(type.Base());
        Add(type.ElementType());
        Add(type.GenericDefinition());
        for (const Type* argument : type.GenericArguments()) Add(argument);
        for (const Type* interface : type.Interfaces()) Add(interface);
        for (const Field& field : type.Fields()) Add(&field.GetType());
        for (const Property& property : type.Properties()) AddTypesOfSignature(property.getter);
        for (const Method& method : type.Methods()) AddTypesOfSignature(method);
        for (const Constructor& constructor : type.Constructors()) AddTypesOfSignature(constructor);
        for (const Conversion& conversion : type.Conversions()) AddTypesOfSignature(conversion);
    }

    void AddTypesOfSignature(const Method& method) {
        if (method.result) Add(method.result->type);
        for (const Parameter& parameter : method.parameters) Add(parameter.storage->type);
    }
};

Table& TheTable() {
    static Table table;
    return table;
}

} // namespace

void Register(std::span<const Type* const> types) {
    for (const Type* type : types) TheTable().Add(type);
}

void Register(std::initializer_list<const Type*> types) { Register(std::span(types.begin(), types.size())); }

void Register(std::string_view library, std::initializer_list<const Type*> types) {
    Table& table = TheTable();
    std::vector<const Type*>& own = table.LibraryOf(library).types;
    for (const Type* type : types) {
        const auto known = static_cast<ptrdiff_t>(table.types.size());
        table.Add(type);
        const auto added = table.types.begin() + known; // the type, and the types that it mentions
        own.insert(own.end(), added, table.types.end());
        if (added == table.types.end() && std::find(own.begin(), own.end(), type) == own.end()) own.push_back(type);
    }
}

std::span<const Type* const> In(std::string_view library) { return TheTable().LibraryOf(library).types; }

std::span<const Type* const> All() { return TheTable().types; }

const Type* Find(std::string_view fullName) {
    const Table& table = TheTable();
    auto found = table.byName.find(fullName);
    return found == table.byName.end() ? nullptr : found->second;
}

const Type* FindGeneric(const Type& definition, std::initializer_list<const Type*> arguments) {
    std::string name = definition.FullName() + '<';
    const char* separator = "";
    for (const Type* argument : arguments) {
        name += separator + argument->FullName();
        separator = ", ";
    }
    return Find(name + '>');
}

const Type* FindArray(const Type& element) { return Find(element.FullName() + "[]"); }

namespace {

struct Narrowed {
    Narrowed(const Type& wide, std::string_view fieldName, const Type& held)
        : seed{.signature = {}, .kind = wide.Kind(), .fromObject = wide.Seed().fromObject},
          storage(*wide.FindField(fieldName)->storage) {
        storage.type = &held;
        info.self = &type;
        info.base = &wide;
        info.name = std::string(wide.Name()) + '<' + held.FullName() + '>';
        info.nameSpace = wide.Namespace();
        info.fullName = wide.FullName() + '<' + held.FullName() + '>';
        Field& field = info.fields.emplace_back(*wide.FindField(fieldName));
        field.storage = &storage;
    }

    TypeSeed seed;
    Storage storage;
    TypeInfo info;
    Type type{seed, info};
};

} // namespace

const Type& Narrow(const Type& type, std::string_view field, const Type& held) {
    static std::deque<Narrowed> sAll;
    for (const Narrowed& known : sAll)
        if (known.info.base == &type && known.storage.type == &held && known.info.fields[0].name == field)
            return known.type;
    return sAll.emplace_back(type, field, held).type;
}

} // namespace Qz::Types
