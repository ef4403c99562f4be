#include "content/compiler/ProtoTypeRegistry.h"

#include "content/ProtoObject.h"
#include "content/compiler/ICustomProtoCollection.h"
#include "content/compiler/IProtoGenerated.h"
#include "core/algorithms/Sorting.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Collation.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Members.h"

namespace Brackwen::Sim::Proto {

namespace {

constexpr std::string_view cLogChannel = "ProtoData";

// Returns the error message for contradictory markers, or an empty string. Messages use the long names of the markers:
// ProtoDataCategoryName, ProtoDataNamedInstance, ProtoDataCustomCollection and ProtoGeneratedInstance.
std::string_view FindContradiction(const Type& type, const ProtoMarkers& markers) {
    const bool isCollection = !markers.customCollections.empty(), isGenerated = !markers.dependencies.empty();
    const bool hasCategory = !markers.categories.empty(), hasInstance = !markers.instances.empty();
    if (!isCollection && !hasCategory && !hasInstance && !isGenerated)
        return "Proto class {0} doesn't have a [ProtoGeneratedInstance], [ProtoDataCustomCollection], "
               "[ProtoDataCategoryName] or [ProtoDataNamedInstance] attribute";
    if (isCollection && (hasCategory || hasInstance))
        return "Proto class {0}: [ProtoDataCustomCollection] cannot be used with [ProtoGeneratedInstance], "
               "[ProtoDataCategoryName] or [ProtoDataNamedInstance] attributes";
    if (isCollection && !type.IsA(TypeOf<ICustomProtoCollection>()))
        return "Proto class {0} specifies [ProtoDataCustomCollection] but does not implement ICustomProtoCollection";
    if (isGenerated && (hasCategory || isCollection))
        return "Proto class {0}: [ProtoGeneratedInstance] cannot be used with the [ProtoDataCategoryName] or "
               "[ProtoDataCustomCollection] attributes";
    if (isGenerated && !hasInstance)
        return "Proto class {0}: [ProtoGeneratedInstance] must be used with at least one [ProtoDataNamedInstance] "
               "attribute";
    if (isGenerated && !type.IsA(TypeOf<IProtoGenerated>()))
        return "Proto class {0} specifies [ProtoGeneratedInstance] but does not implement IProtoGenerated";
    return {};
}

// Returns whether the type is a content class, and not just a base class or a component.
bool IsContentClass(const Type& type) {
    if (type.Kind() != TypeKind::Class || type.IsAbstract() || type.IsGeneric()) return false;
    const auto* markers = type.FindMarkup<ProtoMarkers>();
    return !(markers && markers->isIgnored) && (type.IsA(TypeOf<ProtoObject>()) || type.IsA(TypeOf<IProtoGenerated>()));
}

} // namespace

ProtoTypeRegistry::ProtoTypeRegistry(std::span<const Type* const> types) {
    std::vector<const Type*> classes;
    for (const Type* type : types)
        if (IsContentClass(*type)) classes.push_back(type);
    Algorithms::MergeSort(classes, [](const Type* a, const Type* b) {
        const auto order = CompareNames(a->Name(), b->Name());
        return order < 0 ? -1 : order > 0;
    });

    static const ProtoMarkers sNone;
    for (const Type* type : classes) {
        const auto* markers = type->FindMarkup<ProtoMarkers>();
        const Registered registered{type, markers ? markers : &sNone};
        const std::string_view contradiction = FindContradiction(*type, *registered.markers);
        if (contradiction.empty())
            Register(registered);
        else
            QzLogger::LogError(cLogChannel, contradiction, type->Name());
    }
    FindGeneratedEntries();
    RemoveInvalidInstances();
}

void ProtoTypeRegistry::Register(const Registered& registered) {
    for (const auto* names : {&registered.markers->customCollections, &registered.markers->categories})
        for (const std::string& name : *names) RegisterCategory(registered, name);
    for (const InstanceIdentifier& instance : registered.markers->instances) RegisterInstance(registered, instance);
    for (const std::string& alias : registered.markers->aliases)
        if (!_categories.TryAdd(alias, registered))
            QzLogger::LogError(cLogChannel,
                               "Ignoring Proto class {0}'s alias {1} as it's already associated with class {2}",
                               registered.type->Name(), alias, _categories.At(alias).type->Name());
}

void ProtoTypeRegistry::RegisterCategory(const Registered& registered, const std::string& name) {
    const std::string_view type = registered.type->Name();
    if (name.empty())
        QzLogger::LogError(cLogChannel, "Null or empty category name for type '{0}'", type);
    else if (const Registered* instance = _instances.Find({{}, name}))
        QzLogger::LogError(
            cLogChannel,
            "Ignoring Proto class {0} as category name {1} is already registered as instance name with class {2}", type,
            name, instance->type->Name());
    else if (!_categories.TryAdd(name, registered))
        QzLogger::LogError(cLogChannel, "Ignoring Proto class {0} as category {1} is already registered with class {2}",
                           type, name, _categories.At(name).type->Name());
}

void ProtoTypeRegistry::RegisterInstance(const Registered& registered, const InstanceIdentifier& instance) {
    const Registered* category = instance.category.empty() ? _categories.Find(instance.name) : nullptr;
    if (category)
        QzLogger::LogError(
            cLogChannel,
            "Ignoring Proto class {0} as instance named {1} is already registered with category for class {2}",
            registered.type->Name(), instance, category->type->Name());
    else if (!_instances.TryAdd(instance, registered))
        QzLogger::LogError(cLogChannel,
                           "Ignoring Proto class {0} as instance named {1} is already registered for class {2}",
                           registered.type->Name(), instance, _instances.At(instance).type->Name());
}

void ProtoTypeRegistry::FindGeneratedEntries() {
    ProtoDependencyGraph graph;
    Dictionary<std::string, const Type*> generated;
    for (const auto& [instance, registered] : _instances) {
        if (registered.markers->dependencies.empty()) continue;
        generated.Add(instance.ToString(), registered.type);
        graph.AddDependencies(instance.ToString(), registered.markers->dependencies);
    }
    std::vector<std::string> cycles;
    for (const std::vector<std::string>& cycle : graph.DetectCycles()) cycles.push_back(Join(cycle, " -> "));
    if (!cycles.empty()) throw InvalidOperationException("Cyclical Dependencies Detected:\n" + Join(cycles, "\n"));
    for (ProtoDependency& dependency : graph.GetAllDependencies())
        if (const Type* const* type = generated.Find(dependency.DependentPath))
            _generated.push_back({*type, std::move(dependency.DependentPath), std::move(dependency.DependedUponPaths)});
}

void ProtoTypeRegistry::RemoveInvalidInstances() {
    _instances.RemoveWhere([&](const auto& entry) {
        const auto& [instance, registered] = entry;
        if (instance.category.empty()) return false;
        const Registered* category = _categories.Find(instance.category);
        if (category && registered.type->IsA(*category->type)) return false;
        if (category)
            QzLogger::LogError(cLogChannel,
                               "Ignoring Proto class {0} named {1} as it can't be assigned to category type {2}",
                               registered.type->Name(), instance, category->type->Name());
        else
            QzLogger::LogError(cLogChannel, "Ignoring Proto class {0} named {1} as uses a undefined category",
                               registered.type->Name(), instance);
        return true;
    });
}

std::vector<std::string> ProtoTypeRegistry::RootLevelNames() const {
    std::vector<std::string> names;
    for (const auto& [name, registered] : _categories) names.push_back(name);
    for (const auto& [instance, registered] : _instances)
        if (instance.category.empty()) names.push_back(instance.name);
    return names;
}

bool ProtoTypeRegistry::IsValidCategory(std::string_view category) const {
    const Registered* known = _categories.Find(category);
    return known && known->markers->dependencies.empty();
}
bool ProtoTypeRegistry::IsValidInstanceID(const InstanceIdentifier& instanceID) const {
    const Registered* known = _instances.Find(instanceID);
    return known && known->markers->dependencies.empty();
}

const Type* ProtoTypeRegistry::GetProtoTypeForCategory(std::string_view category) const {
    const Registered* known = _categories.Find(category);
    return known ? known->type : nullptr;
}
const Type* ProtoTypeRegistry::GetProtoTypeForInstanceID(const InstanceIdentifier& instanceID) const {
    const Registered* known = _instances.Find(instanceID);
    return known ? known->type : GetProtoTypeForCategory(instanceID.category);
}
const Type* ProtoTypeRegistry::GetCollectionType(std::string_view category) const {
    const Registered* known = _categories.Find(category);
    if (!known) return nullptr;
    return known->markers->customCollections.empty() ? known->markers->collection : known->type;
}

} // namespace Brackwen::Sim::Proto
