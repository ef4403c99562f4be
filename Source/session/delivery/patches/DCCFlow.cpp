#include "session/delivery/patches/DCCFlow.h"

#include "content/patches/Logger.h"
#include "core/logging/QzLogger.h"
#include "game/DCCSyncCmd.h"
#include "game/EventDomains.h"
#include "runtime/text/Format.h"
#include "runtime/types/Types.h"
#include "screens/frame/TaskExtensions.h"
#include "server/ContentVersions.h"

namespace Brackwen::Client {

using namespace DCC::Shared;
using enum Logger::ELogColor;

QZ_ENUMERATION(DCCFlow::State, UNINITIALIZED, READY, WAITING_FOR_PLANNED_TRIGGER_POINT, CHECKING_FOR_NEW_UPDATE,
               REVERTING_THE_LAST_PATCH, APPLYING_THE_NEW_PATCH, UPDATING_THE_CACHE, DOWNLOAD_LIVEOPS_ASSETS,
               NOTIFYING_ABOUT_THE_NEW_PATCH, SUCCESS, FAIL)

DCCFlow::DCCFlow(Services services)
    : _services(std::move(services)), _types(Types::In("BrackwenSim")),
      _parser(New<DCCParser>(Server::GetPatchCompilerConfig(), _types)) {
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &DCCFlow::OnContentLoaded});
    _services.TriggerPoints->OnTriggerPointActivated = [self = WeakRef<DCCFlow>(RefTo(this))] {
        if (const Ref<DCCFlow> flow = self.Lock()) DeferredClient::ForgetTask(flow->Execute());
    };
}

Task<> DCCFlow::InitializeAsync() {
    while (!IsFree()) co_await Yield();
    _services.Fetcher->GetCache().OnDataPatched("");
    _state = State::WAITING_FOR_PLANNED_TRIGGER_POINT;
    co_await Execute(true);
    if (DidSucceed()) co_return;
    Core::QzLogger::LogNormal("DCCActionBlock", "[DCCActionBlock] DCC Flow has FAIL and stopped.");
    std::rethrow_exception(_exception);
}

void DCCFlow::SetupDCCAfterLoginSuccess() {
    _services.TriggerPoints->SetupTriggerPointsFromProto(*_services.Content);
    _services.Attributes->Initialize(*_services.Content);
}

Task<> DCCFlow::Execute(bool isLogin) {
    if (_state == State::UNINITIALIZED) {
        Logger::LogError("DCCFlow is not ready to execute");
        co_return;
    }
    if (!IsFree()) {
        Logger::LogError(Format("DCCFlow is busy: {0} -> discard this request", _state));
        co_return;
    }
    _state = State::CHECKING_FOR_NEW_UPDATE;
    try {
        co_await Update(isLogin);
        _state = State::SUCCESS;
    } catch (...) {
        _exception = std::current_exception();
        _state = State::FAIL;
        Logger::LogError(Format("{0}", _exception));
    }
}

Task<> DCCFlow::Update(bool isLogin) {
    DCCCache& cache = _services.Fetcher->GetCache();
    const std::optional<HashToConfigs> configs = co_await _services.Fetcher->StartFetching(isLogin);
    if (!configs) {
        Logger::Log("No changes detected -> stick with " + cache.manifestHashInUsed);
        if (!isLogin) co_await DownloadMissingAssets(); // the previous download may have failed
        co_return;
    }
    const std::string hash = cache.manifest.hash;
    if (configs->IsEmpty() && !cache.manifest.configs.IsEmpty())
        throw InvalidOperationException("Fetcher doesn't give the downloaded JSON files for " + hash);
    while (!_services.Content->HasContent() || (!isLogin && _services.IsContentInUse())) co_await Yield();

    Patch(hash, *configs);
    _state = State::UPDATING_THE_CACHE;
    cache.OnDataPatched(hash);
    UpdateSegmentTracker(hash);
    Logger::Log("Patched DCC version " + hash + " successfully");
    if (isLogin) { // the login starts the session with this patch, and downloads its assets
        Logger::Log("Skip State.DOWNLOAD_LIVEOPS_ASSETS at Loading trigger point");
        Logger::Log("Skip State.NOTIFYING_ABOUT_THE_NEW_PATCH at Loading trigger point");
        co_return;
    }
    _state = State::NOTIFYING_ABOUT_THE_NEW_PATCH;
    co_await PostDCCUpdate();
    co_await DownloadMissingAssets();
}

Task<> DCCFlow::DownloadMissingAssets() {
    _state = State::DOWNLOAD_LIVEOPS_ASSETS;
    return _services.DownloadAssets ? _services.DownloadAssets() : CompletedTask();
}

void DCCFlow::Patch(const std::string& hash, const HashToConfigs& configs) {
    _patcher->Initialize(_parser, _services.Content->LoadedData());
    _state = State::REVERTING_THE_LAST_PATCH;
    const DCCPatcher::Answer canRevert = _patcher->CanRevert();
    if (canRevert.isError) throw InvalidOperationException(std::string(canRevert.error));
    const std::string last = _patcher->GetPatchedVersion();
    Logger::Log(canRevert.isYes ? "Revert the last patch " + last : "Skip revert");
    if (canRevert.isYes) _patcher->RevertAll();
    _state = State::APPLYING_THE_NEW_PATCH;
    Logger::Log(Format("Trying to patch a new DCC version: {0}, since last patched one is {1}", hash, last));
    try {
        _patcher->Apply(hash, configs);
    } catch (...) {
        if (canRevert.isYes) _patcher->Apply(last, _applied);
        throw;
    }
    _applied = configs;
}

// Reapplies the patch, because a repeated login may have reloaded the content.
void DCCFlow::OnContentLoaded(const ProtoDataLoadedEvent&) {
    const std::string hash = HashInUse();
    if (hash.empty()) return;
    const State state = _state;
    Patch(hash, _applied);
    _state = state;
}

void DCCFlow::UpdateSegmentTracker(const std::string& dynamicHash) {
    DCCSegmentTracker tracker(_services.Fetcher->GetCache().manifest.fileHashToSegment);
    tracker.TrackDynamicProto(_parser->GetAddedContent());
    Logger::Log(Format("[CLIENT] DCCSegmentTracker is tracking {0} dynamic protos. {1} Config file in segment",
                       tracker.GetTrackingProtoPathCounter(), tracker.GetTrackingConfigInSegmentCounter()),
                Cyan);
    _services.Trackers->Remove(dynamicHash);
    _services.Trackers->Add(dynamicHash, std::move(tracker));
}

Task<> DCCFlow::PostDCCUpdate() {
    const auto sync = New<DCCSyncCmd>();
    sync->VersionHash = _patcher->GetPatchedVersion();
    sync->SegmentedInfo = Segments();
    const bool isApplied = co_await _services.Commands->CheckAndDispatchAsync(sync);
    Logger::Log(Format("DCCSyncCmd dispatched successfully ? {0}", isApplied));
}

} // namespace Brackwen::Client
