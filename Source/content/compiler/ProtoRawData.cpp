#include "content/compiler/ProtoRawData.h"

#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

using Qz::Format;
using Qz::InvalidOperationException;
using Qz::JsonObject;
using Qz::JsonValue;

JsonValue& ProtoSourceFile::GetRootEntry(std::string_view name) { return Entries.Edit().At(name); }
JsonValue& ProtoSourceFile::GetCategoryEntry(std::string_view category, std::string_view name) {
    return GetRootEntry(category).Edit<JsonObject>().Edit().At(name);
}

void ProtoCategoryRawData::AddEntry(ProtoSourceFile& sourceFile, std::string_view entryName) {
    if (const ProtoSourceFile* const* known = Entries.Find(entryName))
        throw InvalidOperationException(Format("Category '{0}' has a duplicate entry for '{1}' in files:\n{2}\n{3}",
                                               CategoryName, entryName, sourceFile.FileName, (*known)->FileName));
    Entries.Add(std::string(entryName), &sourceFile);
}

ProtoSourceFile& ProtoRawData::AddSourceFile(std::string fileName, JsonObject entries) {
    const auto [file, isNew] = _sourceFiles.try_emplace(fileName, ProtoSourceFile{fileName, std::move(entries)});
    if (!isNew) throw InvalidOperationException("Trying to add a ProtoData file multiple times: " + fileName);
    return file->second;
}

ProtoCategoryRawData& ProtoRawData::AddOrGetCategoryData(std::string_view categoryName) {
    ProtoCategoryRawData& category = _categories[categoryName];
    category.CategoryName = categoryName;
    return category;
}

void ProtoRawData::AddInstanceData(ProtoSourceFile& sourceFile, const InstanceIdentifier& instanceID) {
    if (const ProtoSourceFile* const* known = _instances.Find(instanceID))
        throw InvalidOperationException(Format("Duplicate instance name '{0}' in files:\n{1}\n{2}",
                                               instanceID.ToString(), sourceFile.FileName, (*known)->FileName));
    _instances.Add(instanceID, &sourceFile);
}

} // namespace Brackwen::Sim::Proto
