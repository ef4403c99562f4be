#pragma once
// ProtoMarkers specify where the source files define the content of a class. They are part of the class's description
// and aren't inherited by derived classes.
//
//     {"zidor_rooms": {"london": {…}},      an entry of the category "zidor_rooms"
//      "player": {…}}                       the instance "player"
#include "core/hashing/FNVHasher.h"
#include "runtime/types/Type.h"

namespace Qz::DeferredSim {

// Identifies one content object: an entry of a category, or an instance that doesn't belong to any category.
struct InstanceIdentifier {
    std::string category;
    std::string name;

    bool operator==(const InstanceIdentifier&) const = default;
    int32_t GetHashCode() const { return Core::Hashing::HashingUtils::Combine(category, name); }
    std::string ToString() const { return category.empty() ? name : category + '.' + name; }
};

struct ProtoMarkers {
    std::vector<std::string> categories;        // the categories whose entries are objects of the class
    const Type* collection = nullptr;           // the collection class of these categories
    std::vector<std::string> aliases;           // alternative names for the categories
    std::vector<std::string> customCollections; // categories whose collection is an object of the class
    std::vector<InstanceIdentifier> instances;  // individual objects of the class
    std::vector<std::string> dependencies;      // paths of the content from which the instances are generated
    bool isIgnored = false;                     // true for base classes and components without content of their own
};

} // namespace Qz::DeferredSim
