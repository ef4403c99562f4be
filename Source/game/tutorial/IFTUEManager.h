#pragma once
// The interface through which tutorial effects act on the screen. The client implements it. If nothing is shown,
// InvalidFTUEManager is used.
#include "core/events/DirectEventDispatcher.h"
#include "game/tutorial/FTUEContext.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/TimeSpan.h"

namespace Qz::Express {
template<class TContext, class TResult> class CompiledExpression;
}

namespace Brackwen::Sim::Proto {

class CompleteAdventurePointEffect;
class ConstrainInputEffect;
class GrantLootEffect;
class HideFTUEEffect;
class OpenDeepLinkEffect;
class SetSceneObjectActiveEffect;
class SetVisibleEffect;
class ShowFTUEEffect;
class ShowZidorFTUEPointerEffect;
class TriggerDataActionEffect;
class UnlockAdventurePointEffect;
class UpdateFTUEOverlayEffect;
class WaitForDataActionEffect;

class IFTUEManager {
public:
    using Context = Ref<FTUEContext>;
    using Target = Ref<Express::CompiledExpression<FTUEContext, Ref<Object>>>;

    virtual ~IFTUEManager() = default;

    // The overlay. It plays the effect's sounds. After a click on the target, it runs the effect's OnInteract. After
    // any other click, it runs OnClickBlocked.
    virtual void ShowFTUE(const Ref<ShowFTUEEffect>& effect, const Context& context) = 0;
    virtual void HideFTUE(const Ref<HideFTUEEffect>& effect) = 0; // resumes tasks that wait until the overlay is hidden
    virtual void UpdateOverlay(const Ref<UpdateFTUEOverlayEffect>& effect, const Context& context) = 0;
    virtual void HideOverlay() = 0;
    virtual void SetExecutingEffect(bool status) = 0; // called before and after each effect

    // Input and screen.
    virtual void BlockInteraction(bool block) = 0;
    virtual void ConstrainInput(const Ref<ConstrainInputEffect>& effect, const Context& context) = 0;
    virtual void UnconstrainInput() = 0;
    virtual void SetSceneObjectActive(const Ref<SetSceneObjectActiveEffect>& effect, const Context& context) = 0;
    virtual void SetVisible(const Ref<SetVisibleEffect>& effect, const Context& context) = 0;
    virtual void ShowZidorFTUEPointer(const Ref<ShowZidorFTUEPointerEffect>& effect, const Context& context) = 0;

    // The player's progress. These functions send commands (TutorialCommands.h).
    virtual void AdvanceFTUE(const Ref<ProtoFTUEStep>& current) = 0; // ends the step and starts the next one
    virtual void StartFTUEStep(const Ref<ProtoFTUEStep>& proto) = 0;
    virtual void EndFTUEStep(const Ref<ProtoFTUEStep>& proto) = 0;
    virtual void GrantLoot(const Ref<GrantLootEffect>& effect, const Context& context) = 0;
    virtual void UnlockAdventurePoint(const Ref<UnlockAdventurePointEffect>& effect, const Context& context) = 0;
    virtual void CompleteAdventurePoint(const Ref<CompleteAdventurePointEffect>& effect, const Context& context) = 0;

    virtual void OpenDeepLink(const Ref<OpenDeepLinkEffect>& effect, const Context& context) = 0;
    virtual Task<> WaitForDataAction(const Ref<WaitForDataActionEffect>& effect, const Context& context) = 0;
    virtual void TriggerDataAction(const Ref<TriggerDataActionEffect>& effect, const Context& context) = 0;

    // Objects on the screen. If `quiet` is true, failing expressions aren't logged.
    virtual bool TryGetObject(const Context& context, const Target& targetExp, const std::string& subTarget,
                              Ref<Object>& object, bool quiet) = 0;
    virtual std::vector<std::string> GetTargetNames() const = 0;
    virtual Ref<Object> GetTarget(const std::string& name, int32_t index) const = 0; // null if not found

    virtual Ref<Core::DirectEventDispatcher> GetEventDispatcher() const = 0; // null if there is no presentation
    // Waits for `duration`. Game time stops when the game is paused, and may run faster or slower than real time.
    virtual Task<> Delay(TimeSpan duration, bool inGameTime) = 0;
};

// An IFTUEManager that does nothing and finds no objects.
class InvalidFTUEManager final : public Object, public IFTUEManager {
public:
    static const Ref<InvalidFTUEManager>& Default();
    static void Describe(DescriptionOf<InvalidFTUEManager>& type);

    void ShowFTUE(const Ref<ShowFTUEEffect>&, const Context&) override {}
    void HideFTUE(const Ref<HideFTUEEffect>&) override {}
    void UpdateOverlay(const Ref<UpdateFTUEOverlayEffect>&, const Context&) override {}
    void HideOverlay() override {}
    void SetExecutingEffect(bool) override {}
    void BlockInteraction(bool) override {}
    void ConstrainInput(const Ref<ConstrainInputEffect>&, const Context&) override {}
    void UnconstrainInput() override {}
    void SetSceneObjectActive(const Ref<SetSceneObjectActiveEffect>&, const Context&) override {}
    void SetVisible(const Ref<SetVisibleEffect>&, const Context&) override {}
    void ShowZidorFTUEPointer(const Ref<ShowZidorFTUEPointerEffect>&, const Context&) override {}
    void AdvanceFTUE(const Ref<ProtoFTUEStep>&) override {}
    void StartFTUEStep(const Ref<ProtoFTUEStep>&) override {}
    void EndFTUEStep(const Ref<ProtoFTUEStep>&) override {}
    void GrantLoot(const Ref<GrantLootEffect>&, const Context&) override {}
    void UnlockAdventurePoint(const Ref<UnlockAdventurePointEffect>&, const Context&) override {}
    void CompleteAdventurePoint(const Ref<CompleteAdventurePointEffect>&, const Context&) override {}
    void OpenDeepLink(const Ref<OpenDeepLinkEffect>&, const Context&) override {}
    Task<> WaitForDataAction(const Ref<WaitForDataActionEffect>&, const Context&) override;
    void TriggerDataAction(const Ref<TriggerDataActionEffect>&, const Context&) override {}
    bool TryGetObject(const Context&, const Target&, const std::string&, Ref<Object>& object, bool) override;
    std::vector<std::string> GetTargetNames() const override { return {}; }
    Ref<Object> GetTarget(const std::string&, int32_t) const override { return {}; }
    Ref<Core::DirectEventDispatcher> GetEventDispatcher() const override { return {}; }
    Task<> Delay(TimeSpan, bool) override;
};

} // namespace Brackwen::Sim::Proto
