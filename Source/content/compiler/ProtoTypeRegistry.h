#pragma once
// The registry finds the class of content by the name under which it is written. It gathers this from the descriptions
// of the content classes (ProtoDescription.h).
//
//     const ProtoTypeRegistry registry(Types::In("BrackwenSim"));
//     registry.GetProtoTypeForCategory("zidor_rooms")            // ProtoZidorRoom; null if there is no such category
//     registry.IsValidInstanceID({"", "player"})                 // true
//
// If classes contradict themselves or each other, that is logged on "ProtoData", and the contradicting part is left
// out; the first class by name wins. Throws InvalidOperationException if classes are generated from each other.
#include "content/Names.h"
#include "content/ProtoMarkers.h"
#include "content/compiler/ProtoDependencyGraph.h"

#include <span>

namespace Brackwen::Sim::Proto {

// Content that isn't written in a source file, but generated from other content.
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

    // These know the content that is written in source files, but not generated content.
    bool IsValidCategory(std::string_view category) const;
    bool IsValidInstanceID(const InstanceIdentifier& instanceID) const;

    // The result is null if no class has content of that name.
    const Type* GetProtoTypeForCategory(std::string_view category) const;
    const Type* GetProtoTypeForInstanceID(const InstanceIdentifier& instanceID) const;
    // The class of the category's collection: a ProtoCollection, or one that makes the entries itself.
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
    void CheckInstancesInCategories();
    void OrderGenerated();

    Dictionary<std::string, Registered> _categories;
    Dictionary<InstanceIdentifier, Registered> _instances;
    std::vector<ProtoGeneratedEntry> _generated;
};

} // namespace Brackwen::Sim::Proto
