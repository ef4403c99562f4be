#include "server/versions/PatchFlow.h"

#include "content/patches/Logger.h"
#include "core/logging/QzLogger.h"
#include "runtime/types/Describe.h"

namespace DCC::Shared {

QZ_ENUMERATION(PatchFlow::State, UNINITIALIZED, READY, EXECUTING, SUCCESS, FAIL)

void PatchFlow::SetReady() {
    _state = State::READY;
    Logger::Log("[SERVER] DSCFlow initialized");
}

void PatchFlow::Execute(const std::string& versionHash, HashToConfigs configs, DCCSegmentTracker& segments) {
    if (_state == State::UNINITIALIZED || _state == State::EXECUTING)
        return Logger::LogError(Format("DSCFlow is not ready to execute, current state = {0}", _state));
    if (configs.IsEmpty()) {
        Logger::LogError("[SERVER] Looks like no data is passed to patch");
        _state = State::FAIL;
        return;
    }
    _state = State::EXECUTING;
    try {
        if (Patch(versionHash, configs)) segments.TrackDynamicProto(_parser->GetAddedContent());
        _state = State::SUCCESS;
    } catch (...) {
        Core::QzLogger::LogWarning("DCC", "[SERVER] Failed to patch DCC: {0}", std::current_exception());
        _state = State::FAIL;
        throw;
    }
}

void DSCFlow::Init(const Ref<ProtoDataRoot>& root) {
    _patcher = New<DCCPatcher>();
    _patcher->Initialize(_parser, root);
    SetReady();
}

bool DSCFlow::Patch(const std::string& versionHash, HashToConfigs& configs) {
    const DCCPatcher::Answer canRevert = _patcher->CanRevert();
    if (canRevert.isError) throw InvalidOperationException(std::string(canRevert.error));
    if (canRevert.isYes) {
        Logger::Log(Format("[SERVER] Reverting the last patch ({0})", _patcher->GetPatchedVersion()));
        _patcher->RevertAll();
        Logger::Log("[SERVER] Patch reverted successfully");
    } else {
        Logger::Log("[SERVER] Skip revert");
    }
    Logger::Log("[SERVER] Applying patch " + versionHash);
    _patcher->Apply(versionHash, configs);
    Logger::Log("[SERVER] Patch applied successfully");
    return true;
}

void DSCFlow_Incremental::Init(const Ref<ProtoDataRoot>& root) {
    if (Current() != State::UNINITIALIZED) return;
    _patcher->Initialize(_parser, root);
    _labeler->MarkStaticProtos(*root);
    SetReady();
}

void DSCFlow_Incremental::Reset() {
    PatchFlow::Reset();
    _labeler->Reset();
}

void DSCFlow_Incremental::SkipUnchanged(HashToConfigs& configs) const {
    const int32_t before = configs.Count();
    for (const std::string& hash : _patcher->GetPatchedMetaData().GatherConfigHashes()) configs.Remove(hash);
    Logger::Log(Format("Found {0} unchanged files -> only {1} left", before - configs.Count(), configs.Count()));
}

// Returns the objects to revert: those that the new files define again, and those that only the previous versions of
// these files have defined.
std::vector<int32_t> DSCFlow_Incremental::FindOutdated(const NameToMetaData& newMetaData) const {
    const NameToMetaData& patched = _patcher->GetPatchedMetaData();
    const HashSet<int32_t> oldIds = patched.GatherProtoIds();
    Logger::Log(Format("Gathered {0} patched protos", oldIds.Count()));
    const HashSet<int32_t> newIds = newMetaData.GatherProtoIds();
    Logger::Log(Format("Found {0} new protos", newIds.Count()));
    std::vector<int32_t> outdated;
    for (int32_t id : newIds)
        if (oldIds.Contains(id)) outdated.push_back(id);
    const size_t updated = outdated.size();
    Logger::Log(Format("Found {0} updated protos", updated));
    for (const auto& [name, file] : patched)
        if (newMetaData.Contains(name))
            for (int32_t id : file.protoIds)
                if (!newIds.Contains(id)) outdated.push_back(id);
    Logger::Log(Format("Found {0} missing protos", outdated.size() - updated));
    return outdated;
}

bool DSCFlow_Incremental::Patch(const std::string& versionHash, HashToConfigs& configs) {
    SkipUnchanged(configs);
    if (configs.IsEmpty()) {
        Logger::LogError("[SERVER] Looks like data is unchanged");
        return false;
    }
    NameToMetaData newMetaData;
    for (const auto& [hash, config] : configs)
        if (const auto metaData = DCCMetaData::From(config, _parser->Types())) {
            Logger::Log(metaData->ToString());
            newMetaData.Add(config.name, *metaData);
        }
    if (const std::vector<int32_t> outdated = FindOutdated(newMetaData); !outdated.empty()) {
        Logger::Log(Format("[SERVER] Reverting {0} protos...", outdated.size()));
        _patcher->Revert(outdated);
        Logger::Log("[SERVER] Reverted successfully");
    }
    Logger::Log(Format("[SERVER] Applying patch {0}...", versionHash));
    _patcher->Apply(versionHash, configs, newMetaData);
    Logger::Log("[SERVER] Patch applied successfully");
    _labeler->Execute(_parser->GetAddedContent());
    Logger::Log(Format("[SERVER] Labelled data: {0}", *_labeler));
    return true;
}

} // namespace DCC::Shared
