#pragma once
// Executes the effects of the tutorial's steps. It dims the screen, points at objects, shows speakers, and limits what
// can be touched. It also sends the commands that advance the player's progress.
//
//     manager->AddTarget("play_button", button);                   // called by FTUETarget and FTUETargetBinder
//     manager->ShowFTUE(effect, context);                          // called by the content's effects
//     if (manager->IsBusy()) return;                               // don't open another screen now
//
// Each step is shown on the interfaces (FTUEInterface.h) of its target, or else on the manager's own interface. While a
// dialog is open above the target, the step is hidden. If a step fails or its target disappears, everything is hidden,
// so that players don't get stuck on an unresponsive screen.
#include "core/injection/Container.h"
#include "features/tutorial/FTUEInterface.h"
#include "game/tutorial/Effects.h"
#include "game/tutorial/IFTUEManager.h"
#include "screens/binding/BinderServices.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/frame/ISequencer.h"
#include "screens/ui/panels/PanelServices.h"

namespace Qz::DeferredSim {
class ISimCommand;
}

namespace Brackwen::Client {

class FTUEManager final : public Object,
                          public IFTUEManager,
                          public ITutorialTargets,
                          public ITutorialState,
                          public IBackButtonGuard,
                          public DeferredClient::IPerFrameUpdate {
public:
    enum class StepStateChange : int32_t { Started, Ended, EndedAll };
    struct StepStateChangeEvent { // published before the player's simulation changes
        Ref<ProtoFTUEStep> Step;  // null for EndedAll
        StepStateChange StateChange = StepStateChange::Started;
    };
    using Effects = Array<Ref<ProtoFTUEEffect>>;
    using Objects = FTUEOverlay::Objects;

    static constexpr const char* TOP_LEVEL_INTERFACE_PATH = "/FTUE/FTUETopLevelInterface";

    explicit FTUEManager(const Ref<Container>& services);

    // Runs the effects one after the other. If one fails, logs the error, hides the tutorial, and unblocks the input.
    Task<> Run(Effects effects, Context context);
    void Shutdown(); // call this when the client shuts down

    // Display.
    void ShowFTUE(const Ref<ShowFTUEEffect>& effect, const Context& context) override;
    void HideFTUE(const Ref<HideFTUEEffect>& effect) override;
    void UpdateOverlay(const Ref<UpdateFTUEOverlayEffect>& effect, const Context& context) override;
    void HideOverlay() override;
    void BlockInteraction(bool block) override;
    bool IsShowing() const noexcept { return _step.has_value(); }
    bool IsOverlayActive() const { return _step && _step->overlay; } // also true while UpdateOverlay hides the overlay
    void SetExecutingEffect(bool status) override { _isExecutingEffect = status; }
    bool IsExecutingEffect() const noexcept { return _isExecutingEffect; }
    bool IsBusy() const override { return IsOverlayActive() || IsExecutingEffect(); }
    bool AllowHardwareBackButton() override;
    int32_t Priority() const override { return 0; }
    void Update(float) override;

    // Limits which objects can be touched below an overlay. Without constraints, all of them can.
    void ConstrainInput(const Ref<ConstrainInputEffect>& effect, const Context& context) override;
    void UnconstrainInput() override;
    const Objects& AllowedInteractObjects() const noexcept { return *_allowed; }

    // Targets.
    void AddTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) override;
    void RemoveTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) override;
    std::vector<std::string> GetTargetNames() const override;
    Ref<Object> GetTarget(const std::string& name, int32_t index) const override; // "": the manager's own interface
    bool TryGetObject(const Context& context, const Target& targetExp, const std::string& subTarget,
                      Ref<Object>& object, bool quiet) override;

    // The player's progress.
    void StartFTUEStep(const Ref<ProtoFTUEStep>& step) override;
    void EndFTUEStep(const Ref<ProtoFTUEStep>& step) override;
    void AdvanceFTUE(const Ref<ProtoFTUEStep>& current) override;
    void EndAllFTUESteps();

    // Other effects.
    void SetSceneObjectActive(const Ref<SetSceneObjectActiveEffect>& effect, const Context&) override;
    void SetVisible(const Ref<SetVisibleEffect>& effect, const Context& context) override;
    void ShowZidorFTUEPointer(const Ref<ShowZidorFTUEPointerEffect>& effect, const Context&) override;
    void GrantLoot(const Ref<GrantLootEffect>& effect, const Context& context) override;
    void UnlockAdventurePoint(const Ref<UnlockAdventurePointEffect>& effect, const Context&) override;
    void CompleteAdventurePoint(const Ref<CompleteAdventurePointEffect>& effect, const Context&) override;
    void OpenDeepLink(const Ref<OpenDeepLinkEffect>& effect, const Context& context) override;
    Task<> WaitForDataAction(const Ref<WaitForDataActionEffect>& effect, const Context&) override;
    void TriggerDataAction(const Ref<TriggerDataActionEffect>& effect, const Context&) override;
    Ref<DirectEventDispatcher> GetEventDispatcher() const override;
    Task<> Delay(TimeSpan duration, bool inGameTime) override;

private:
    using Interface = Handle<FTUEInterface>;
    using RectInfo = FTUE::RectInfo;

    // The current step. It appears once everything from the previous step is hidden.
    struct Step {
        Ref<ShowFTUEEffect> effect; // null if the screen is only blocked
        Context context;
        Handle<SceneObject> target;
        bool wasTargetVisible = false;
        Handle<SceneObject> highlighted; // the target, until UpdateOverlay changes it
        Ref<RectInfo> highlightRect;
        std::vector<Interface> targetInterfaces; // the target's own interfaces; the first suitable one is used
        std::vector<Interface> usedInterfaces;   // the interfaces that show a part of the step
        Interface overlay, arrow;
        FTUEOverlay::Info info;
        std::optional<PointerArrow::Look> look;
        bool isBlocked = false; // true if an effect blocks all touches, whatever the step allows
        bool isCovered = false; // true while a dialog is open above the target
        enum class Phase : uint8_t { HidingPrevious, Appearing, Shown } phase = Phase::HidingPrevious;

        bool LimitsTouches(const Objects& allowed) const;
    };

    template<class T> Ref<T> Get() const { return _services.Lock()->Resolve<T>(); }
    void PlaySound(const std::string& sound) const;

    FTUEInterface& TopLevelInterface();
    // Returns the first suitable interface of the target, or else the manager's own. Null if neither is suitable.
    Interface ChooseInterface(Step& step, const std::function<bool(FTUEInterface&)>& isFitting);
    void PrepareOverlay(Step& step);
    void PrepareArrow(Step& step);
    void PrepareTalkingHeads(Step& step);
    FTUEOverlay::Action MakeAction(const Effects& effects, const std::string& sound, const Context& context);
    void ShowStep(Step step);
    void ShowParts();
    void ShowOverlay();
    void AdvancePhase();
    bool MustMakeWay() const;
    void UpdateRects();
    std::optional<Rect> RectOf(const RectInfo* info, const Handle<SceneObject>& target);
    void CleanUp();
    void SuppressInput(bool isSuppressed);

    Handle<SceneObject> Resolve(const Context& context, const Target& target) const;
    SceneObject* FindObject(const Context& context, const Target& target, const std::string& subTarget);
    void Hide(SceneObject& object);
    void Dispatch(const Ref<DeferredSim::ISimCommand>& command) const;
    void NotifyStepStarted(const Ref<ProtoFTUEStep>& step);

    const WeakRef<Container> _services;
    Dictionary<std::string, std::vector<WeakRef<DeferredClient::IUXObject>>> _targets;

    std::optional<Step> _step;
    std::vector<Interface> _shown; // interfaces that may still show something
    Interface _topLevelInterface;
    bool _isExecutingEffect = false, _isSuppressing = false;

    const std::shared_ptr<Objects> _allowed = std::make_shared<Objects>(); // shared with the overlays
    const Ref<Object> _inputLock; // suppresses all input while ConstrainInput disables it

    TimeSpan _lastStartedStepTime;
    HashSet<Ref<ProtoFTUEStep>> _advanced; // steps that were already advanced since they last began
    Dictionary<std::string, TaskCompletionSource<>> _awaitedActions;
};

} // namespace Brackwen::Client
