#pragma once
// The markers of a content class say where its content is written in the source files. They are part of the class's
// description. Those of a base class don't count for the classes derived from it.
//
//     {"zidor_rooms": {"london": {…}},      an entry of the category "zidor_rooms"
//      "player": {…}}                       the instance "player"
#include "core/hashing/FNVHasher.h"
#include "runtime/types/Type.h"

namespace Qz::DeferredSim {

// Names one content object: an entry of a category, or an instance that belongs to no category.
struct InstanceIdentifier {
    std::string category;
    std::string name;

    bool operator==(const InstanceIdentifier&) const = default;
    int32_t GetHashCode() const { return Core::Hashing::HashingUtils::Combine(category, name); }
    std::string ToString() const { return category.empty() ? name : category + '.' + name; }
};

struct ProtoMarkers {
    std::vector<std::string> categories;        // the categories whose entries are objects of the class
    const Type* collection = nullptr;           // the class of these categories' collections
    std::vector<std::string> aliases;           // further names of such categories
    std::vector<std::string> customCollections; // categories whose collection is an object of the class
    std::vector<InstanceIdentifier> instances;  // single objects of the class
    std::vector<std::string> dependencies;      // paths of the content from which the instances are generated
    bool isIgnored = false;                     // the class is a base or a part of others and has no content
};

} // namespace Qz::DeferredSim
