#include "serialization/metadata/VersionData.h"

#include "serialization/SerializationException.h"
#include "serialization/metadata/DataNode.h"
#include "serialization/metadata/VersionSets.h"

#include <algorithm>
#include <map>

namespace Qz::Serialization {

namespace {

[[noreturn]] void RaiseNotSupported() {
    throw NotSupportedException("metadata documents are either verbose or indexed");
}

std::vector<VersionRecord> ReadVerbose(const std::string& typeName, const JsonArray& versions) {
    std::vector<VersionRecord> records;
    for (const JsonValue& version : versions) {
        const JsonObject* data = version.TryAs<JsonObject>();
        if (!data) throw SerializationException("serialization meta data for type " + typeName + " contains bad data");
        records.push_back(VersionRecord::FromData(*data));
    }
    return records;
}

// One version of a type in the indexed format. `record` is an index into the type's list of records.
struct Listing {
    int32_t record;
    std::shared_ptr<const VersionsByName> versions; // all versions that were current at the same time
};
using Listings = std::map<int32_t, Listing>; // keyed by version

std::unordered_map<std::string, Listings> ReadSets(const JsonArray& sets) {
    std::unordered_map<std::string, Listings> types;
    std::shared_ptr<VersionsByName> versions;
    for (const JsonValue& set : sets) {
        versions = versions ? std::make_shared<VersionsByName>(*versions) : std::make_shared<VersionsByName>();
        for (const auto& [key, index] : set.As<JsonObject>()) {
            const TypeReference type = TypeReference::FromData(key, {});
            if (!type.version) throw InvalidOperationException("\"" + key + "\" names no version");
            (*versions)[type.name] = *type.version;
            if (const auto record = DataNode::ReadNumber(index))
                types[type.name].emplace(*type.version, Listing{*record, versions});
        }
    }
    return types;
}

std::vector<VersionRecord> ReadIndexed(const std::string& typeName, const JsonArray& templates,
                                       const Listings* listings) {
    const std::string path = "types." + typeName;
    auto raise = [&](const std::string& message, std::optional<int32_t> version = {}) {
        throw SerializationDataException(MetadataPlace(typeName, version).Key(path).FormatError(message));
    };
    if (templates.IsEmpty()) raise("bad serialization meta data");
    const MetadataPlace type(typeName);
    std::vector<VersionRecord> known;
    for (size_t i = 0; i < templates.Count(); ++i)
        known.push_back(VersionRecord::FromData(templates[i].As<JsonObject>(), type.Key(path).Index(i)));
    if (!listings) raise("no type info available");

    std::vector<VersionRecord> records;
    for (const auto& [version, listing] : *listings) {
        if (listing.record < 0 || static_cast<size_t>(listing.record) >= known.size())
            raise("no template " + std::to_string(listing.record) + " available", version);
        VersionRecord& record = records.emplace_back(known[static_cast<size_t>(listing.record)]);
        record.SetVersion(*listing.versions, MetadataPlace(typeName, version));
    }
    // If a record names its own type as the next one, that means the next version in the list.
    for (size_t i = 0; i < records.size(); ++i)
        if (auto& next = records[i].nextTypeVersion; next && next->name == typeName) {
            if (i + 1 < records.size())
                next->version = records[i + 1].typeVersion;
            else
                next.reset();
        }
    return records;
}

JsonObject ToVerbose(const VersionData& data) {
    JsonObject document;
    for (const auto& [typeName, records] : data) {
        JsonArray versions;
        for (const VersionRecord& record : records) versions.Add(record.ToData());
        document.Set(typeName, versions);
    }
    return DataNode::Sort(document);
}

std::string VersionKey(const std::string& typeName, int32_t version) {
    return typeName + ':' + std::to_string(version);
}

JsonObject ToIndexed(const VersionData& data) {
    JsonObject types;
    std::unordered_map<const VersionRecord*, size_t> indices;
    std::vector<const VersionRecord*> all;
    for (const auto& [typeName, records] : data) {
        std::vector<VersionRecord> templates;
        JsonArray written;
        for (const VersionRecord& record : records) {
            VersionRecord unversioned = record;
            unversioned.RemoveVersion();
            const auto same = std::find(templates.begin(), templates.end(), unversioned);
            indices[&record] = static_cast<size_t>(same - templates.begin());
            all.push_back(&record);
            if (same != templates.end()) continue;
            written.Add(unversioned.ToData());
            templates.push_back(std::move(unversioned));
        }
        types.Set(typeName, written);
    }

    JsonArray sets;
    for (const VersionSet& set : MakeVersionSets(all)) {
        JsonObject versions;
        for (const auto& [typeName, version] : set.versions) versions.Set(VersionKey(typeName, version), {});
        for (const VersionRecord* record : set.records)
            versions.Set(VersionKey(record->typeName, record->typeVersion.value_or(0)), indices[record]);
        sets.Add(DataNode::Sort(versions));
    }
    return {{"versions", sets}, {"types", DataNode::Sort(types)}};
}

} // namespace

VersionData CreateVersionData(const JsonObject& document) {
    if (document.Contains("version_data")) RaiseNotSupported();
    VersionData data;
    if (document.Contains("versions")) {
        const auto listings = ReadSets(document["versions"].As<JsonArray>());
        for (const auto& [typeName, templates] : document["types"].As<JsonObject>()) {
            const auto listed = listings.find(typeName);
            data.emplace_back(typeName, ReadIndexed(typeName, templates.As<JsonArray>(),
                                                    listed == listings.end() ? nullptr : &listed->second));
        }
        return data;
    }
    for (const auto& [typeName, versions] : document) {
        if (versions.Is<JsonObject>()) RaiseNotSupported();
        const JsonArray* list = versions.TryAs<JsonArray>();
        if (!list || list->IsEmpty())
            throw SerializationDataException("serialization meta data for type " + typeName + " not valid");
        data.emplace_back(typeName, ReadVerbose(typeName, *list));
    }
    return data;
}

JsonObject ToDocument(const VersionData& data, VersionDataFormat format) {
    switch (format) {
    case VersionDataFormat::Verbose: return ToVerbose(data);
    case VersionDataFormat::Indexed: return ToIndexed(data);
    default: RaiseNotSupported();
    }
}

bool IsRecorded(const TypeRecord& record) {
    const TypeVersionInfo* current = record.current;
    if (!current) return !record.versions.empty();
    return current->type && !current->isBuiltin && !current->isArray && !record.definition;
}

VersionData CollectVersions(const IsVersioned& isVersioned) {
    std::lock_guard lock(TypeRegistry::Lock());
    VersionData data;
    for (const TypeRecord* record : TypeRegistry::All()) {
        if (!IsRecorded(*record) || (record->type && isVersioned && !isVersioned(*record->type))) continue;
        const TypeVersionInfo* current = record->current;
        std::vector<VersionRecord> versions;
        if (current && (record->versions.empty() || record->versions.back() != current))
            versions.push_back(DescribeVersion(*current, isVersioned));
        for (auto version = record->versions.rbegin(); version != record->versions.rend(); ++version)
            versions.push_back(DescribeVersion(**version, isVersioned));
        data.emplace_back(record->fullName, std::move(versions));
    }
    return data;
}

} // namespace Qz::Serialization
