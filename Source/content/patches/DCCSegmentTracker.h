#pragma once
// Which of the player's segments patched content was made for.
//
//     DCCSegmentTracker tracker(manifest.fileHashToSegment);
//     tracker.TrackDynamicProto(parser->GetAddedContent());
//     tracker.TryGetSegmentOwner(quest->ProtoID())                // "whales", or NO_SEGMENT
//
// Of all versions of the content at once, by the hashes of their patches:
//
//     auto trackers = New<DCCSegmentTracker_Multi>([&] { return DynamicHashOf(host.MetaSim()); });
//     trackers->Remove(manifest.hash);
//     trackers->Add(manifest.hash, tracker);
//     trackers->TryGetSegmentOwner(quest->ProtoID())              // in the version that the player has now
#include "content/compiler/ProtoRawData.h"
#include "content/patches/Names.h"

#include <shared_mutex>

namespace DCC::Shared {

class DCCSegmentTracker {
public:
    using Texts = Dictionary<std::string, std::string>;
    static constexpr std::string_view NO_SEGMENT = "";

    explicit DCCSegmentTracker(Texts fileHashToSegments = {}) : _fileHashToSegments(std::move(fileHashToSegments)) {}

    // What a patch defines: of the same content in two files, the last one counts.
    void TrackDynamicProto(ProtoRawData& added);

    int32_t GetTrackingProtoPathCounter() const { return _protoIdToFileHash.Count(); }
    int32_t GetTrackingConfigInSegmentCounter() const { return _fileHashToSegments.Count(); }
    std::string TryGetSegmentOwner(int32_t protoId) const;

private:
    Texts _fileHashToSegments;
    Dictionary<int32_t, std::string> _protoIdToFileHash;
};

// Any thread may use it.
class DCCSegmentTracker_Multi : public Object {
public:
    static constexpr std::string_view ClassName = "DCCSegmentTracker_Multi";

    // The hash of the patch that the player's simulation uses; none without a simulation.
    using GetDynamicHash = std::function<std::optional<std::string>()>;
    explicit DCCSegmentTracker_Multi(GetDynamicHash getDynamicHash) : _getDynamicHash(std::move(getDynamicHash)) {}

    void Add(const std::string& dynamicHash, DCCSegmentTracker tracker); // the first one for a hash stays
    void Remove(std::string_view dynamicHash);
    std::string TryGetSegmentOwner(int32_t protoId) const;

private:
    GetDynamicHash _getDynamicHash;
    mutable std::shared_mutex _mutex;
    Dictionary<std::string, DCCSegmentTracker> _segmentTrackers;
};

} // namespace DCC::Shared
