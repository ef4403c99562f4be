#pragma once
// Carries out the steps of the tutorial, for the one player of this client. It dims the screen, points at things, shows
// speakers, and limits what can be touched. It also sends the commands that advance the player's progress.
//
//     manager->AddTarget("play_button", button);                   // FTUETarget and FTUETargetBinder do so
//     manager->ShowFTUE(effect, context);                          // the content's effects call these
//     if (manager->IsBusy()) return;                               // don't lead the player elsewhere now
//
// It shows each step on the interfaces (FTUEInterface.h) of the step's target, or else on its own interface. If a step
// fails or its target disappears, everything is hidden, so that no player is stuck on a screen that doesn't respond.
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

    // Runs the effects one after the other. If one fails, that is logged, and everything that the tutorial shows or
    // blocks is undone.
    Task<> Run(Effects effects, Context context);
    void Shutdown(); // when the client ends

    // Display.
    void ShowFTUE(const Ref<ShowFTUEEffect>& effect, const Context& context) override;
    void HideFTUE(const Ref<HideFTUEEffect>& effect) override;
    void UpdateOverlay(const Ref<UpdateFTUEOverlayEffect>& effect, const Context& context) override;
    void HideOverlay() override;
    void BlockInteraction(bool block) override;
    bool IsShowing() const noexcept { return _step.has_value(); }
    bool IsOverlayActive() const { return _step && _step->overlay; } // also while UpdateOverlay hides it
    void SetExecutingEffect(bool status) override { _isExecutingEffect = status; }
    bool IsExecutingEffect() const noexcept { return _isExecutingEffect; }
    bool IsBusy() const override { return IsOverlayActive() || IsExecutingEffect(); }
    bool AllowHardwareBackButton() override;
    int32_t Priority() const override { return 0; }
    void Update(float) override;

    // These limit what can be touched below an overlay. Without limits, everything can be touched.
    void ConstrainInput(const Ref<ConstrainInputEffect>& effect, const Context& context) override;
    void UnconstrainInput() override;
    const Objects& AllowedInteractObjects() const noexcept { return *_allowed; }

    // Targets.
    void AddTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) override;
    void RemoveTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) override;
    std::vector<std::string> GetTargetNames() const override;
    Ref<Object> GetTarget(const std::string& name, int32_t index) const override; // empty name: its own interface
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

    // The step that is shown, or about to be. What was shown before is hidden first.
    struct Step {
        Ref<ShowFTUEEffect> effect; // null if the screen is only blocked
        Context context;
        Handle<SceneObject> target;
        bool hasSeenTarget = false;
        Handle<SceneObject> highlighted; // the target, until UpdateOverlay changes it
        Ref<RectInfo> highlightRect;
        std::vector<Interface> near;   // the target's own interfaces; the first that fits is used
        std::vector<Interface> places; // the interfaces that show a part of the step
        Interface overlay, arrow;
        FTUEOverlay::Info info;
        std::optional<PointerArrow::Look> look;
        bool isBlocked = false; // by an effect, whatever the step allows
        enum class Phase : uint8_t { Leaving, Coming, There } phase = Phase::Leaving;

        bool LimitsTouches(const Objects& allowed) const;
    };

    template<class T> Ref<T> Get() const { return _services.Lock()->Resolve<T>(); }
    void Post(const std::string& sound) const;

    FTUEInterface& TopLevelInterface();
    Interface Place(Step& step, const std::function<bool(FTUEInterface&)>& isFitting); // the nearest that fits
    void PrepareOverlay(Step& step);
    void PrepareArrow(Step& step);
    void PrepareTalkingHeads(Step& step);
    FTUEOverlay::Action ActionOf(const Effects& effects, const std::string& sound, const Context& context);
    void Enter(Step step);
    void LetCome();
    void Advance();
    void Measure();
    std::optional<Rect> RectOf(const RectInfo* info, const Handle<SceneObject>& target);
    void CleanUp();
    void SuppressInput(bool isSuppressed);

    Handle<SceneObject> Resolve(const Context& context, const Target& target) const;
    SceneObject* FindObject(const Context& context, const Target& target, const std::string& subTarget);
    void Hide(SceneObject& object);
    void Dispatch(const Ref<DeferredSim::ISimCommand>& command) const;
    void Begin(const Ref<ProtoFTUEStep>& step);

    const WeakRef<Container> _services;
    Dictionary<std::string, std::vector<WeakRef<DeferredClient::IUXObject>>> _targets;

    std::optional<Step> _step;
    std::vector<Interface> _shown; // interfaces that may still show something
    Interface _topLevelInterface;
    bool _isExecutingEffect = false, _isSuppressing = false;

    const std::shared_ptr<Objects> _allowed = std::make_shared<Objects>(); // shared with the overlays
    const Ref<Object> _disableAllInput;                                    // the owner of the content's input lock

    TimeSpan _lastStartedStepTime;
    HashSet<Ref<ProtoFTUEStep>> _advanced; // steps already advanced since they last began
    Dictionary<std::string, TaskCompletionSource<>> _awaitedActions;
};

} // namespace Brackwen::Client
