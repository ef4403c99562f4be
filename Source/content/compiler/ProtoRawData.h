#pragma once
// Holds the source files of content until they are compiled, and records which file defines which content.
//
//     ProtoRawData raw;
//     ProtoSourceFile& file = raw.AddSourceFile("rooms.json", document);
//     raw.AddOrGetCategoryData("zidor_rooms").AddEntry(file, "london");
//     raw.AddInstanceData(file, {"", "player"});
//
// Defining the same content twice throws an InvalidOperationException that names both files. Content is created in the
// order in which its definitions were added.
#include "content/ProtoMarkers.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/json/JsonValue.h"

#include <map>

namespace Brackwen::Sim::Proto {

using Qz::DeferredSim::InstanceIdentifier;

struct ProtoSourceFile {
    std::string FileName; // the file's hash, if the file is part of a patch
    Qz::JsonObject Entries;

    // Returns an existing entry. The caller may modify the entry, for example to merge imported values.
    Qz::JsonValue& GetRootEntry(std::string_view name);
    Qz::JsonValue& GetCategoryEntry(std::string_view category, std::string_view name);
    Qz::JsonValue& GetInstance(const InstanceIdentifier& instance) {
        return instance.category.empty() ? GetRootEntry(instance.name)
                                         : GetCategoryEntry(instance.category, instance.name);
    }
};

struct ProtoCategoryRawData {
    std::string CategoryName;
    Qz::Dictionary<std::string, ProtoSourceFile*> Entries;

    void AddEntry(ProtoSourceFile& sourceFile, std::string_view entryName);
};

class ProtoRawData {
public:
    ProtoSourceFile& AddSourceFile(std::string fileName, Qz::JsonObject entries);
    ProtoCategoryRawData& AddOrGetCategoryData(std::string_view categoryName);
    void AddInstanceData(ProtoSourceFile& sourceFile, const InstanceIdentifier& instanceID);

    Qz::Dictionary<std::string, ProtoCategoryRawData>& CategoryRawData() noexcept { return _categories; }
    Qz::Dictionary<InstanceIdentifier, ProtoSourceFile*>& InstanceRawData() noexcept { return _instances; }
    bool IsEmpty() const noexcept { return _categories.IsEmpty() && _instances.IsEmpty(); }

private:
    std::map<std::string, ProtoSourceFile> _sourceFiles; // a std::map, because pointers to the files must stay valid
    Qz::Dictionary<std::string, ProtoCategoryRawData> _categories;
    Qz::Dictionary<InstanceIdentifier, ProtoSourceFile*> _instances;
};

} // namespace Brackwen::Sim::Proto
