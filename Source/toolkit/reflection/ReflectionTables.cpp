#include "toolkit/reflection/ReflectionTables.h"

#include "core/reflection/Methods.h"
#include "toolkit/reflection/TypeNames.h"

#include <algorithm>

namespace Qz::Core::TypeCache {

namespace {

constexpr int32_t cFlags_IsStatic = 1;
constexpr int32_t cFlags_Ambiguous = 2; // another overload differs only in its return type

template<class T> int32_t IndexIn(const std::vector<const T*>& table, const T* item) {
    const auto at = std::find(table.begin(), table.end(), item);
    return at == table.end() ? -1 : static_cast<int32_t>(at - table.begin());
}

template<class T> int32_t StoreIn(ReflectionTables& tables, std::vector<const T*>& table, const T* item) {
    if (!item) throw ArgumentNullException("item", "A cache entry lacks a type or member.");
    if (const int32_t index = IndexIn(table, item); index >= 0) return index;
    if constexpr (std::derived_from<T, Member>) tables.Store(item->declaringType);
    if constexpr (std::same_as<T, Method>) tables.Store(&ResultOf(*item));
    if constexpr (std::same_as<T, Method>)
        for (const Parameter& parameter : item->parameters) tables.Store(parameter.storage->type);
    if constexpr (std::same_as<T, Property>)
        for (const Parameter& index : item->getter.parameters) tables.Store(index.storage->type);
    table.push_back(item);
    return static_cast<int32_t>(table.size()) - 1;
}

using TypeList = std::vector<const Type*>;

bool HasParameterTypes(const Method& method, const TypeList& types) {
    return std::equal(method.parameters.begin(), method.parameters.end(), types.begin(), types.end(),
                      [](const Parameter& parameter, const Type* type) { return parameter.storage->type == type; });
}

TypeList TypesOf(const std::vector<Parameter>& parameters) {
    TypeList types;
    for (const Parameter& parameter : parameters) types.push_back(parameter.storage->type);
    return types;
}

// Returns the type's own methods with this name and these parameter types. If there are several, they differ only in
// their return types.
std::vector<const Method*> FindOverloads(const Type& type, std::string_view name, bool isStatic,
                                         const TypeList& parameters) {
    std::vector<const Method*> methods = GetMethods(type, name);
    std::erase_if(methods, [&](const Method* method) {
        return method->isStatic != isStatic || !HasParameterTypes(*method, parameters);
    });
    return methods;
}

struct TableWriter {
    const ReflectionTables& tables;
    ByteWriter& writer;

    void WriteNumber(size_t value) { writer.Write<int32_t>(static_cast<int32_t>(value)); }
    void WriteTypeReference(const Type* type) { writer.Write<int32_t>(IndexIn(tables.types, type)); }
    void WriteTypeReferences(const std::vector<Parameter>& parameters) {
        WriteNumber(parameters.size());
        for (const Parameter& parameter : parameters) WriteTypeReference(parameter.storage->type);
    }

    void Write(const Type& type) { writer.WriteText(type.FullName()); }
    void Write(const Method& method) {
        const bool isAmbiguous =
            FindOverloads(*method.declaringType, method.name, method.isStatic, TypesOf(method.parameters)).size() > 1;
        WriteNumber((method.isStatic ? cFlags_IsStatic : 0) | (isAmbiguous ? cFlags_Ambiguous : 0));
        WriteTypeReference(&ResultOf(method));
        WriteTypeReference(method.declaringType);
        writer.WriteText(method.name);
        WriteTypeReferences(method.parameters);
    }
    void Write(const Property& property) {
        WriteNumber(property.getter.isStatic ? cFlags_IsStatic : 0);
        WriteTypeReference(property.declaringType);
        writer.WriteText(property.name);
        WriteTypeReferences(property.getter.parameters);
    }
    void Write(const Field& field) {
        WriteNumber(0);
        WriteTypeReference(field.declaringType);
        writer.WriteText(field.name);
    }

    template<class T> void WriteAll(const std::vector<const T*>& table) {
        WriteNumber(table.size());
        for (const T* item : table) {
            if (!item) throw InvalidOperationException("A store with types or members that are gone can't be written.");
            Write(*item);
        }
    }
};

struct TableReader {
    ReflectionTables& tables;
    ByteReader& reader;

    int32_t ReadNumber() { return reader.Read<int32_t>(); }
    const Type* ReadTypeReference() {
        const auto index = static_cast<uint32_t>(ReadNumber());
        if (index >= tables.types.size()) throw ArgumentOutOfRangeException("index");
        return tables.types[index];
    }
    int32_t ReadCount() {
        const int32_t count = ReadNumber();
        if (count < 0)
            throw FormatException("A reflection cache store can't hold " + std::to_string(count) + " items.");
        return count;
    }
    TypeList ReadTypeReferences() {
        TypeList types;
        for (int32_t count = ReadCount(); count > 0; --count) types.push_back(ReadTypeReference());
        return types;
    }

    void Read(const Type*& type) { type = FindTypeByName(reader.ReadText()); }
    void Read(const Method*& method) {
        const int32_t flags = ReadNumber();
        const Type* result = ReadTypeReference();
        const Type* declaringType = ReadTypeReference();
        const std::string name = reader.ReadText();
        const TypeList parameters = ReadTypeReferences();
        if (!declaringType) return;
        for (const Method* found : FindOverloads(*declaringType, name, flags & cFlags_IsStatic, parameters))
            if (!(flags & cFlags_Ambiguous) || &ResultOf(*found) == result) {
                method = found;
                return;
            }
        if (flags & cFlags_Ambiguous)
            throw InvalidOperationException("Could not resolve ambiguous method " + declaringType->FullName() + "." +
                                            name);
    }
    void Read(const Property*& property) {
        const bool isStatic = ReadNumber() & cFlags_IsStatic;
        const Type* declaringType = ReadTypeReference();
        const std::string name = reader.ReadText();
        const TypeList indexes = ReadTypeReferences();
        if (!declaringType) return;
        for (const Property& each : declaringType->Properties())
            if (each.name == name && each.getter.isStatic == isStatic && HasParameterTypes(each.getter, indexes))
                property = &each;
    }
    void Read(const Field*& field) {
        ReadNumber();
        const Type* declaringType = ReadTypeReference();
        const std::string name = reader.ReadText();
        if (!declaringType) return;
        for (const Field& each : declaringType->Fields())
            if (each.name == name) field = &each;
    }

    template<class T> void ReadAll(std::vector<const T*>& table) {
        for (int32_t count = ReadCount(); count > 0; --count) Read(table.emplace_back());
    }
};

} // namespace

int32_t ReflectionTables::Store(const Type* type) { return StoreIn(*this, types, type); }
int32_t ReflectionTables::Store(const Method* method) { return StoreIn(*this, methods, method); }
int32_t ReflectionTables::Store(const Property* property) { return StoreIn(*this, properties, property); }
int32_t ReflectionTables::Store(const Field* field) { return StoreIn(*this, fields, field); }

void ReflectionTables::Write(ByteWriter& writer) const {
    TableWriter table{*this, writer};
    table.WriteAll(types);
    table.WriteAll(methods);
    table.WriteAll(properties);
    table.WriteAll(fields);
}

ReflectionTables ReflectionTables::Read(ByteReader& reader) {
    ReflectionTables tables;
    TableReader table{tables, reader};
    table.ReadAll(tables.types);
    table.ReadAll(tables.methods);
    table.ReadAll(tables.properties);
    table.ReadAll(tables.fields);
    return tables;
}

} // namespace Qz::Core::TypeCache
