#pragma once
// Keeps the player's content patch up to date: at login, and whenever a trigger point fires (TriggerPoints.h).
//
//     co_await flow->InitializeAsync();                  // at login; throws if the patch can't be loaded
//     session = CreateSession(flow->HashInUse(), flow->Segments());
//     flow->SetupDCCAfterLoginSuccess();                 // in the lobby: begins to look for newer patches
//
// During the game, the content only changes while no command is under way, and the server is told before the next
// command, so that both apply commands to the same content. Nor does the content change during a round with others,
// because another thread uses it to read the room's messages. The pictures of new offers are loaded after the patch is
// applied, and each later run loads those that are still missing. If a run fails, the old patch stays in use, and the
// next run tries again.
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
        std::function<Task<>()> DownloadAssets; // downloads missing assets of live events and offers; may be empty
        Ref<TriggerPointManager> TriggerPoints;
        Ref<SegmentAttributeReporter> Attributes;
    };
    explicit DCCFlow(Services services);

    Task<> InitializeAsync() override;
    std::string HashInUse() const override { return _services.Fetcher->GetCache().manifestHashInUsed; }
    std::string Segments() const override { return _services.Fetcher->GetCache().manifest.GetSegmentInString(); }
    void SetupDCCAfterLoginSuccess() override;

    // One run at a time: while one is under way, others are refused. CurrentState() and GetException() have the
    // outcome.
    Task<> Execute(bool isLogin = false);
    State CurrentState() const noexcept { return _state; }
    bool DidSucceed() const noexcept { return _state == State::SUCCESS; }
    const std::exception_ptr& GetException() const noexcept { return _exception; } // why the last failed run has failed

private:
    bool IsFree() const noexcept { return _state < State::CHECKING_FOR_NEW_UPDATE || _state >= State::SUCCESS; }
    Task<> Update(bool isLogin);
    void Patch(const std::string& hash, const HashToConfigs& configs);
    void UpdateSegmentTracker(const std::string& dynamicHash);
    Task<> PostDCCUpdate();
    Task<> LoadPictures();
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
