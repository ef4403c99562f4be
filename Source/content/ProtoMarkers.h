#pragma once
// Where the content of a class is written in the source files. Part of the class's description; what a base class says
// doesn't count for it.
//
//     {"zidor_rooms": {"london": {…}},      an entry of the category "zidor_rooms"
//      "player": {…}}                       the instance "player"
#include "core/hashing/FNVHasher.h"
#include "runtime/types/Type.h"

namespace Qz::DeferredSim {

// One content object by name: an entry of a category, or an instance without one.
struct InstanceIdentifier {
    std::string category;
    std::string name;

    bool operator==(const InstanceIdentifier&) const = default;
    int32_t GetHashCode() const { return Core::Hashing::HashingUtils::Combine(category, name); }
    std::string ToString() const { return category.empty() ? name : category + '.' + name; }
};

struct ProtoMarkers {
    std::vector<std::string> categories;        // every entry is an object of the class
    const Type* collection = nullptr;           // what such a category is itself
    std::vector<std::string> aliases;           // further names of such categories
    std::vector<std::string> customCollections; // the class is the collection, and makes the entries itself
    std::vector<InstanceIdentifier> instances;  //
    std::vector<std::string> dependencies;      // the instances aren't written, but made of the content at these paths
    bool isIgnored = false;                     // no content of its own: a base, or a shape that others use
};

} // namespace Qz::DeferredSim
