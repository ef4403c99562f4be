// Versions of arrays and of instances of generic types. If the program has such a type, its version is found by name.
// All others, such as arrays of recorded versions, are created on first use and then kept.
#include "serialization/versions/GenericVersions.h"

#include "serialization/SerializationException.h"
#include "serialization/versions/TypeNames.h"

#include <algorithm>
#include <deque>
#include <map>

namespace Qz::Serialization::TypeRegistry {

namespace {

using Parts = std::vector<const TypeVersionInfo*>;

// Serialized data can name any number of types that the program doesn't have. Each of them stays in memory, so their
// number is limited. Players' data hardly ever names such types. Untrusted data can only use half of the limit.
constexpr size_t cMaxForeign = 1000, cMaxForeignUntrusted = 500, cMaxNameLength = 1000;

struct {
    std::map<Parts, TypeVersionInfo*> byParts; // keyed by an array's element, or by a definition and its arguments
    bool isAdding = false;
    std::vector<Parts> added;              // keys of the versions that were created since `isAdding` was set
    std::deque<TypeVersionInfo*> unfilled; // created instances that aren't filled in yet
    size_t foreign = 0;                    // number of types that data has named but the program doesn't have
} sMade;

const TypeVersionInfo* FindCurrent(const std::string& fullName) {
    const TypeRecord* record = Find(TypeNames::IdOf(fullName));
    return record ? record->current : nullptr;
}

// Counts the type if the program doesn't have it. Throws if data has named too many such types, or if the name is too
// long.
void CountForeignType(const std::string& fullName, bool isUntrusted) {
    // FindCurrent() also registers the program's type with this id, if there is one. Otherwise, data could claim the id
    // for another type.
    if (FindCurrent(fullName) || sMade.isAdding) return;
    if (sMade.foreign >= (isUntrusted ? cMaxForeignUntrusted : cMaxForeign) || fullName.size() > cMaxNameLength)
        throw SerializationException("the data names too many or too complex types that the program doesn't have");
    ++sMade.foreign; // never decremented, because discarded versions stay in memory, too
}

TypeVersionInfo& Make(const Parts& parts, const std::string& fullName, int32_t number) {
    sMade.added.push_back(parts);
    return *(sMade.byParts[parts] = &AddVersion(FindOrAdd(fullName), number));
}

// Returns the same version with the types in `from` replaced with those in `to`.
const TypeVersionInfo* Replace(const TypeVersionInfo* version, const Parts& from, const Parts& to) {
    if (!version) return nullptr;
    for (size_t i = 0; i < std::min(from.size(), to.size()); ++i)
        if (from[i] == version) return to[i];
    if (version->isArray) {
        const TypeVersionInfo* element = Replace(version->element, from, to);
        return element == version->element ? version : &ArrayVersion(*element);
    }
    Parts parameters;
    for (const TypeVersionInfo* parameter : version->parameters) parameters.push_back(Replace(parameter, from, to));
    if (parameters == version->parameters) return version;
    // Strings and lists can be null themselves, so they are never wrapped in an optional.
    const bool isNullable = version->definition == DeclaredVersion(TypeOf<bool>(), Hold::Optional).definition;
    if (isNullable && !parameters[0]->isValueType && !parameters[0]->isGenericParameter) return parameters[0];
    return &InstanceVersion(*version->definition, parameters);
}

// Returns the version whose layout is copied to instances of `definition`. This is usually the definition itself.
// Pairs, optional values and weak references have no definition in the program, so an existing instance is used.
const TypeVersionInfo& ModelOf(const TypeVersionInfo& definition) {
    for (const TypeVersionInfo* instance :
         {&PairVersion(ParameterVersion(0), ParameterVersion(1)), &DeclaredVersion(TypeOf<bool>(), Hold::Optional),
          &DeclaredVersion(TypeOf<Object>(), Hold::Weakly)})
        if (instance->definition == &definition) return *instance;
    return definition;
}

void Fill(TypeVersionInfo& instance) {
    const TypeVersionInfo& model = ModelOf(*instance.definition);
    auto replace = [&](const TypeVersionInfo* version) {
        return Replace(version, model.parameters, instance.parameters);
    };
    instance.isBuiltin = model.isBuiltin;
    instance.isInterface = model.isInterface;
    instance.isCollection = model.isCollection;
    instance.isValueType = model.isValueType;
    instance.isAssignableFromNull = model.isAssignableFromNull;
    for (const MemberVersionInfo& member : model.members)
        instance.members.push_back(
            {.name = member.name, .depth = member.depth, .kind = member.kind, .version = replace(member.version)});
    instance.base = replace(model.base);
    for (const TypeVersionInfo* interface : model.interfaces) instance.interfaces.push_back(replace(interface));
    instance.element = replace(model.element);
    // The next version is the instance of the definition's next version with the same arguments.
    instance.next = replace(instance.definition->next);
}

// Scope in which versions are added together. Unless Complete() succeeds, all of them are discarded.
struct Adding {
    Adding() { sMade.isAdding = true; }
    ~Adding() {
        for (const Parts& parts : sMade.added) sMade.byParts.erase(parts);
        sMade.added.clear();
        sMade.unfilled.clear();
        sMade.isAdding = false;
    }
    void Complete() {
        for (; !sMade.unfilled.empty(); sMade.unfilled.pop_front()) Fill(*sMade.unfilled.front());
        sMade.added.clear();
    }
};

} // namespace

std::string InstanceName(std::string_view definition, const std::vector<const TypeVersionInfo*>& parameters) {
    std::string name = std::string(definition) + '<';
    for (size_t i = 0; i < parameters.size(); ++i) name += (i ? ", " : "") + parameters[i]->fullName;
    return name + '>';
}

void AddTogether(const std::function<void()>& add) {
    std::lock_guard lock(Lock());
    if (sMade.isAdding) return add();
    Adding adding;
    add();
    adding.Complete();
}

const TypeVersionInfo& ArrayVersion(const TypeVersionInfo& element) { return ArrayVersion(element, false); }

const TypeVersionInfo& ArrayVersion(const TypeVersionInfo& element, bool isUntrusted) {
    std::lock_guard lock(Lock());
    const std::string fullName = element.fullName + "[]";
    if (element.IsCurrent())
        if (const TypeVersionInfo* current = FindCurrent(fullName)) return *current;
    if (auto made = sMade.byParts.find({&element}); made != sMade.byParts.end()) return *made->second;
    if (element.IsCurrent() && !sMade.isAdding)
        throw SerializedVersionNotFoundException("no handler found for type " + fullName);
    CountForeignType(fullName, isUntrusted);

    TypeVersionInfo* array = nullptr;
    AddTogether([&] {
        array = &Make({&element}, fullName, 1);
        array->isArray = array->isCollection = array->isAssignableFromNull = true;
        array->element = &element;
    });
    return *array;
}

const TypeVersionInfo& InstanceVersion(const TypeVersionInfo& definition,
                                       const std::vector<const TypeVersionInfo*>& parameters) {
    return InstanceVersion(definition, parameters, false);
}

const TypeVersionInfo& InstanceVersion(const TypeVersionInfo& definition,
                                       const std::vector<const TypeVersionInfo*>& parameters, bool isUntrusted) {
    std::lock_guard lock(Lock());
    if (parameters.size() != definition.parameters.size())
        throw SerializationException("incorrect number of generic parameters");
    if (parameters == definition.parameters) return definition;
    const std::string fullName = InstanceName(definition.fullName, parameters);
    const bool isCurrent = definition.isCurrent && std::all_of(parameters.begin(), parameters.end(),
                                                               [](const auto* each) { return each->IsCurrent(); });
    if (isCurrent)
        if (const TypeVersionInfo* current = FindCurrent(fullName)) return *current;
    Parts parts = parameters;
    parts.insert(parts.begin(), &definition);
    if (auto made = sMade.byParts.find(parts); made != sMade.byParts.end()) return *made->second;
    // If the program has all parts but no such instance, only recorded versions can add it. Serialized data can't.
    if (isCurrent && !sMade.isAdding) throw SerializedVersionNotFoundException("no handler found for type " + fullName);
    CountForeignType(fullName, isUntrusted);

    TypeVersionInfo* instance = nullptr;
    AddTogether([&] {
        instance = &Make(parts, fullName, definition.version);
        instance->record->definition = definition.record;
        instance->isGeneric = true;
        instance->definition = &definition;
        instance->parameters = parameters;
        sMade.unfilled.push_back(instance);
    });
    return *instance;
}

} // namespace Qz::Serialization::TypeRegistry
