#include "content/patches/DCCSegmentTracker.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/logging/QzLogger.h"

namespace DCC::Shared {

void DCCSegmentTracker::TrackDynamicProto(ProtoRawData& added) {
    for (const auto& [instance, file] : added.InstanceRawData())
        _protoIdToFileHash[ProtoIDGen::FromPath(instance.ToString())] = file->FileName;
    for (const auto& [name, category] : added.CategoryRawData())
        for (const auto& [entry, file] : category.Entries)
            _protoIdToFileHash[ProtoIDGen::FromPath(name + '.' + entry)] = file->FileName;
}

std::string DCCSegmentTracker::TryGetSegmentOwner(int32_t protoId) const {
    const std::string* fileHash = _protoIdToFileHash.Find(protoId);
    const std::string* segment = fileHash ? _fileHashToSegments.Find(*fileHash) : nullptr;
    return segment ? *segment : std::string(NO_SEGMENT);
}

void DCCSegmentTracker_Multi::Add(const std::string& dynamicHash, DCCSegmentTracker tracker) {
    const std::string& type = TypeOf<DCCSegmentTracker>().FullName();
    const bool isNew = [&] {
        const std::lock_guard lock(_mutex);
        return _segmentTrackers.TryAdd(dynamicHash, std::move(tracker));
    }();
    if (isNew)
        QzLogger::LogNormal(ClassName, "Add a new {0} instance with hash '{1}' to {2}", type, dynamicHash, ClassName);
    else
        QzLogger::LogWarning(ClassName, "Duplicated hash ({0}) for {1} in {2}", dynamicHash, type, ClassName);
}

void DCCSegmentTracker_Multi::Remove(std::string_view dynamicHash) {
    const std::lock_guard lock(_mutex);
    _segmentTrackers.Remove(dynamicHash);
}

std::string DCCSegmentTracker_Multi::TryGetSegmentOwner(int32_t protoId) const {
    const std::optional<std::string> dynamicHash = _getDynamicHash();
    if (!dynamicHash) return std::string(DCCSegmentTracker::NO_SEGMENT);
    {
        const std::shared_lock lock(_mutex);
        if (const DCCSegmentTracker* tracker = _segmentTrackers.Find(*dynamicHash))
            return tracker->TryGetSegmentOwner(protoId);
    }
    QzLogger::LogError(ClassName, "An instance with hash '{0}' not found in the {1}", *dynamicHash, ClassName);
    return std::string(DCCSegmentTracker::NO_SEGMENT);
}

} // namespace DCC::Shared
