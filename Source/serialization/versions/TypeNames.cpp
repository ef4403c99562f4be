#include "serialization/versions/TypeNames.h"

#include "core/hashing/FNVHasher.h"
#include "runtime/Exception.h"

#include <mutex>
#include <shared_mutex>
#include <unordered_map>

namespace Qz::Serialization::TypeNames {

namespace {

struct Table {
    std::shared_mutex lock;
    std::unordered_map<int32_t, std::string> names{{cArray, "[]"}}; // nodes stay where they are
};
Table& TheTable() {
    static Table table;
    return table;
}

void RaiseCollision(std::string_view name, const std::string& other) {
    throw Exception("hash collision: " + std::string(name) + " attempted to use the same hash as " + other);
}

} // namespace

int32_t IdOf(std::string_view fullName) {
    if (fullName.empty()) return cNone;
    const int32_t id = Core::Hashing::HashingExt::FNVHash(fullName);
    if (const std::string* known = Find(id); known && *known != fullName) RaiseCollision(fullName, *known);
    return id;
}

int32_t Register(std::string_view fullName) {
    if (fullName.empty()) return cNone;
    const int32_t id = Core::Hashing::HashingExt::FNVHash(fullName);
    std::unique_lock lock(TheTable().lock);
    auto [entry, isNew] = TheTable().names.emplace(id, fullName);
    if (!isNew && entry->second != fullName) RaiseCollision(fullName, entry->second);
    return id;
}

const std::string* Find(int32_t typeID) {
    std::shared_lock lock(TheTable().lock);
    auto found = TheTable().names.find(typeID);
    return found == TheTable().names.end() ? nullptr : &found->second;
}

} // namespace Qz::Serialization::TypeNames
