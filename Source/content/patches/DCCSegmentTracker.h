#pragma once
// Records which segment of players each content object of a patch was made for.
//
//     DCCSegmentTracker tracker(manifest.fileHashToSegment);
//     tracker.TrackDynamicProto(parser->GetAddedContent());
//     tracker.TryGetSegmentOwner(quest->ProtoID())                // "whales", or NO_SEGMENT
//
// DCCSegmentTracker_Multi holds a tracker for each version of the content, by the hash of its patch:
//
//     auto trackers = New<DCCSegmentTracker_Multi>([&] { return DynamicHashOf(host.MetaSim()); });
//     trackers->Remove(manifest.hash);
//     trackers->Add(manifest.hash, tracker);
//     trackers->TryGetSegmentOwner(quest->ProtoID())              // in the player's current version
#include "content/compiler/ProtoRawData.h"
#include "content/patches/Names.h"

#include <shared_mutex>

namespace DCC::Shared {

class DCCSegmentTracker {
public:
    using Texts = Dictionary<std::string, std::string>;
    static constexpr std::string_view NO_SEGMENT = "";

    explicit DCCSegmentTracker(Texts fileHashToSegments = {}) : _fileHashToSegments(std::move(fileHashToSegments)) {}

    // Adds the content that a patch defines. If several files define the same content, the last file takes precedence.
    void TrackDynamicProto(ProtoRawData& added);

    int32_t GetTrackingProtoPathCounter() const { return _protoIdToFileHash.Count(); }
    int32_t GetTrackingConfigInSegmentCounter() const { return _fileHashToSegments.Count(); }
    std::string TryGetSegmentOwner(int32_t protoId) const;

private:
    Texts _fileHashToSegments;
    Dictionary<int32_t, std::string> _protoIdToFileHash;
};

// The trackers of all versions. The class is thread-safe.
class DCCSegmentTracker_Multi : public Object {
public:
    static constexpr std::string_view ClassName = "DCCSegmentTracker_Multi";

    // Returns the hash of the patch that the player's simulation uses, or nullopt if there is no simulation.
    using GetDynamicHash = std::function<std::optional<std::string>()>;
    explicit DCCSegmentTracker_Multi(GetDynamicHash getDynamicHash) : _getDynamicHash(std::move(getDynamicHash)) {}

    void Add(const std::string& dynamicHash, DCCSegmentTracker tracker); // does nothing if the hash has a tracker
    void Remove(std::string_view dynamicHash);
    std::string TryGetSegmentOwner(int32_t protoId) const;

private:
    GetDynamicHash _getDynamicHash;
    mutable std::shared_mutex _mutex;
    Dictionary<std::string, DCCSegmentTracker> _segmentTrackers;
};

} // namespace DCC::Shared
