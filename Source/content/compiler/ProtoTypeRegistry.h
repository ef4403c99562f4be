#pragma once
// Finds content classes by the category and instance names that the source files use. The names come from the
// descriptions of the content classes (ProtoDescription.h).
//
//     const ProtoTypeRegistry registry(Types::In("BrackwenSim"));
//     registry.GetProtoTypeForCategory("zidor_rooms")            // ProtoZidorRoom; null if there is no such category
//     registry.IsValidInstanceID({"", "player"})                 // true
//
// If the descriptions of classes contradict themselves or each other, the contradiction is logged on "ProtoData", and
// the contradictory part is ignored. The first class by name takes precedence. The constructor throws
// InvalidOperationException if classes are generated from each other.
#include "content/Names.h"
#include "content/ProtoMarkers.h"
#include "content/compiler/ProtoDependencyGraph.h"

#include <span>

namespace Brackwen::Sim::Proto {

// Content that is generated from other content, not defined in a source file.
struct ProtoGeneratedEntry {
    const Type* ProtoType;
    std::string ProtoPath;
    std::vector<std::string> DependedUponPaths;
};

class ProtoTypeRegistry {
public:
    explicit ProtoTypeRegistry(std::span<const Type* const> types);

    int32_t CategoryCount() const { return _categories.Count(); }
    std::vector<std::string> RootLevelNames() const;

    // Return false for generated content, because source files can't define it.
    bool IsValidCategory(std::string_view category) const;
    bool IsValidInstanceID(const InstanceIdentifier& instanceID) const;

    // Return null if no class is registered for the name.
    const Type* GetProtoTypeForCategory(std::string_view category) const;
    const Type* GetProtoTypeForInstanceID(const InstanceIdentifier& instanceID) const;
    // Returns the class of the category's collection: a ProtoCollection or an ICustomProtoCollection.
    const Type* GetCollectionType(std::string_view category) const;

    const std::vector<ProtoGeneratedEntry>& GetGeneratedEntries() const noexcept { return _generated; }

private:
    struct Registered {
        const Type* type;
        const ProtoMarkers* markers;
    };

    void Register(const Registered& registered);
    void RegisterCategory(const Registered& registered, const std::string& name);
    void RegisterInstance(const Registered& registered, const InstanceIdentifier& instance);
    void RemoveInvalidInstances();
    void FindGeneratedEntries();

    Dictionary<std::string, Registered> _categories;
    Dictionary<InstanceIdentifier, Registered> _instances;
    std::vector<ProtoGeneratedEntry> _generated;
};

} // namespace Brackwen::Sim::Proto
