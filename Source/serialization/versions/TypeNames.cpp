#include "serialization/versions/TypeNames.h"

#include "core/hashing/FNVHasher.h"
#include "runtime/Exception.h"

#include <map>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

namespace Qz::Serialization::TypeNames {

namespace {

void RaiseCollision(std::string_view name, const std::string& other) {
    throw Exception("hash collision: " + std::string(name) + " attempted to use the same hash as " + other);
}

struct Table {
    std::shared_mutex lock;
    std::unordered_map<int32_t, std::string> names{{cArray, "[]"}}; // never moves the names: Find() returns pointers
    std::map<std::string, int32_t, std::less<>> customIDs;          // ids that differ from the hash of the name
};
Table& TheTable() {
    static Table table;
    return table;
}

// The caller must hold the lock.
int32_t FindID(std::string_view fullName) {
    const auto own = TheTable().customIDs.find(fullName);
    return own == TheTable().customIDs.end() ? Core::Hashing::HashingExt::FNVHash(fullName) : own->second;
}

void AddName(std::string_view fullName, int32_t id) {
    auto [entry, isNew] = TheTable().names.emplace(id, fullName);
    if (!isNew && entry->second != fullName) RaiseCollision(fullName, entry->second);
}

} // namespace

int32_t IdOf(std::string_view fullName) {
    if (fullName.empty()) return cNone;
    std::shared_lock lock(TheTable().lock);
    const int32_t id = FindID(fullName);
    const auto known = TheTable().names.find(id);
    if (known != TheTable().names.end() && known->second != fullName) RaiseCollision(fullName, known->second);
    return id;
}

int32_t Register(std::string_view fullName) {
    if (fullName.empty()) return cNone;
    std::unique_lock lock(TheTable().lock);
    const int32_t id = FindID(fullName);
    AddName(fullName, id);
    return id;
}

void Register(std::string_view fullName, int32_t typeID) {
    std::unique_lock lock(TheTable().lock);
    AddName(fullName, typeID);
    TheTable().customIDs.insert_or_assign(std::string(fullName), typeID);
}

const std::string* Find(int32_t typeID) {
    std::shared_lock lock(TheTable().lock);
    auto found = TheTable().names.find(typeID);
    return found == TheTable().names.end() ? nullptr : &found->second;
}

} // namespace Qz::Serialization::TypeNames
