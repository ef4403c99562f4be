#pragma once
// Updates the player's content patch at login, and whenever a trigger point fires (TriggerPoints.h).
//
//     co_await flow->InitializeAsync();                  // at login; throws if the patch can't be loaded
//     session = CreateSession(flow->HashInUse(), flow->Segments());
//     flow->SetupDCCAfterLoginSuccess();                 // in the lobby: starts to check for newer patches
//
// During the game, the content only changes while no command is being executed, and the server is notified before the
// next command, so that both apply commands to the same content. The content doesn't change during a multiplayer round
// either, because another thread uses it to read the room's messages. The assets of new offers are downloaded after the
// patch has been applied, and each later run downloads those that are still missing. If a run fails, the old patch
// stays in use, and the next run tries again.
#include "content/patches/DCCPatcher.h"
#include "content/patches/DCCSegmentTracker.h"
#include "session/LoginServices.h"
#include "session/MetaGame.h"
#include "session/delivery/patches/DCCFetcher.h"
#include "session/delivery/patches/SegmentAttributes.h"
#include "session/delivery/patches/TriggerPoints.h"

namespace Brackwen::Client {

class DCCFlow final : public Object, public IContentPatches {
public:
    enum class State : int32_t {
        UNINITIALIZED,
        READY,
        WAITING_FOR_PLANNED_TRIGGER_POINT,
        CHECKING_FOR_NEW_UPDATE,
        REVERTING_THE_LAST_PATCH,
        APPLYING_THE_NEW_PATCH,
        UPDATING_THE_CACHE,
        DOWNLOAD_LIVEOPS_ASSETS,
        NOTIFYING_ABOUT_THE_NEW_PATCH,
        SUCCESS,
        FAIL
    };

    struct Services {
        Ref<ProtoDataStore> Content;
        Ref<DCCFetcher> Fetcher;
        Ref<DCC::Shared::DCCSegmentTracker_Multi> Trackers;
        Ref<DeferredClient::CommandDispatcher> Commands;
        std::function<bool()> IsContentInUse;
        std::function<Task<>()> DownloadAssets; // downloads missing assets of live events and offers; optional
        Ref<TriggerPointManager> TriggerPoints;
        Ref<SegmentAttributeReporter> Attributes;
    };
    explicit DCCFlow(Services services);

    Task<> InitializeAsync() override;
    std::string HashInUse() const override { return _services.Fetcher->GetCache().manifestHashInUsed; }
    std::string Segments() const override { return _services.Fetcher->GetCache().manifest.GetSegmentInString(); }
    void SetupDCCAfterLoginSuccess() override;

    // Checks for a newer patch and applies it, unless another run is in progress. CurrentState() and GetException()
    // return the outcome.
    Task<> Execute(bool isLogin = false);
    State CurrentState() const noexcept { return _state; }
    bool DidSucceed() const noexcept { return _state == State::SUCCESS; }
    const std::exception_ptr& GetException() const noexcept { return _exception; } // the most recent failure

private:
    bool IsFree() const noexcept { return _state < State::CHECKING_FOR_NEW_UPDATE || _state >= State::SUCCESS; }
    Task<> Update(bool isLogin);
    void Patch(const std::string& hash, const HashToConfigs& configs);
    void UpdateSegmentTracker(const std::string& dynamicHash);
    Task<> PostDCCUpdate();
    Task<> DownloadMissingAssets();
    void OnContentLoaded(const ProtoDataLoadedEvent& event);

    const Services _services;
    const ProtoTypeRegistry _types;
    const Ref<DCC::Shared::DCCParser> _parser;
    const Ref<DCC::Shared::DCCPatcher> _patcher = New<DCC::Shared::DCCPatcher>();
    HashToConfigs _applied; // the files of the patch in use
    State _state = State::UNINITIALIZED;
    std::exception_ptr _exception;
    Subscriber _subscriber;
};
void Describe(DescriptionOf<DCCFlow::State>& type);

} // namespace Brackwen::Client
