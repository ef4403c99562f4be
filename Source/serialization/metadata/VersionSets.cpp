#include "serialization/metadata/VersionSets.h"

#include "serialization/SerializationException.h"

#include <algorithm>

namespace Qz::Serialization {

namespace {

// Returns the versions of the record's own type and of all types that it refers to.
VersionsByName VersionsIn(const VersionRecord& record) {
    VersionsByName versions{{record.typeName, record.typeVersion.value_or(0)}};
    auto add = [&](auto& self, const TypeReference& reference, const MetadataPlace& place) -> void {
        if (reference.version && !reference.name.empty()) {
            const auto [known, isNew] = versions.emplace(reference.name, *reference.version);
            if (!isNew && known->second != *reference.version)
                throw SerializationDataException(place.FormatError("refers to two versions of type " + reference.name));
        }
        for (const TypeReference& argument : reference.arguments) self(self, argument, place);
    };
    VersionRecord walked = record;
    walked.ForEachReference(MetadataPlace(record.typeName, record.typeVersion),
                            [&](TypeReference& reference, const MetadataPlace& place) { add(add, reference, place); });
    return versions;
}

bool Contradicts(const VersionsByName& versions, const VersionsByName& others) {
    return std::any_of(others.begin(), others.end(), [&](const auto& other) {
        auto known = versions.find(other.first);
        return known != versions.end() && known->second != other.second;
    });
}

} // namespace

std::vector<VersionSet> MakeVersionSets(const std::vector<const VersionRecord*>& records) {
    struct Needs {
        const VersionRecord* record;
        VersionsByName versions; // later reduced to the types with several versions
        int32_t highest = 0;
    };
    std::vector<Needs> all;
    VersionsByName only; // the only version of each type, or -1 if there are several
    for (const VersionRecord* record : records) {
        all.push_back({record, VersionsIn(*record)});
        for (const auto& [name, version] : all.back().versions)
            if (const auto [known, isNew] = only.emplace(name, version); !isNew && known->second != version)
                known->second = -1;
    }

    std::vector<VersionSet> sets(1);
    std::vector<Needs*> changing;
    for (Needs& needs : all) {
        std::erase_if(needs.versions, [&](const auto& entry) { return only[entry.first] != -1; });
        for (const auto& [name, version] : needs.versions) needs.highest = std::max(needs.highest, version);
        if (needs.versions.empty())
            sets[0].records.push_back(needs.record);
        else
            changing.push_back(&needs);
    }
    std::erase_if(only, [](const auto& entry) { return entry.second == -1; });
    sets[0].versions = std::move(only);

    // Sorts records that were current at the same time next to each other.
    std::stable_sort(changing.begin(), changing.end(),
                     [](const Needs* a, const Needs* b) { return a->highest < b->highest; });
    VersionsByName remembered;
    for (size_t i = 0; i < changing.size();) {
        VersionSet& set = sets.emplace_back();
        for (; i < changing.size() && !Contradicts(set.versions, changing[i]->versions); ++i) {
            set.versions.insert(changing[i]->versions.begin(), changing[i]->versions.end());
            set.records.push_back(changing[i]->record);
        }
        std::erase_if(set.versions, [&](const auto& entry) {
            auto [known, isNew] = remembered.emplace(entry);
            return !isNew && std::exchange(known->second, entry.second) == entry.second;
        });
    }
    return sets;
}

} // namespace Qz::Serialization
