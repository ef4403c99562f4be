#pragma once
// The effects of tutorial steps. Each effect either calls a function of the IFTUEManager, or waits.
//
//     "effects": [{"type": "show_ftue", "target": "GetTarget('play_button')", "interact_arrow": {"angle": 90}},
//                 {"type": "wait_for_action", "action_name": "play"}, {"type": "hide_ftue"}, {"type": "advance_ftue"}]
//
//     co_await ExecuteAllSerial(step->Effects, context, true);
//
// Effects.cpp lists the types. Effects are shared, so they are never modified after loading.
#include "core/dataflow/IExecutable.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/tutorial/FTUEContext.h"
#include "game/tutorial/OverlayRects.h"
#include "game/tutorial/ProtoFTUE.h"

namespace Brackwen::Sim::Proto {

class ProtoAdventurePoint;

class ProtoFTUEEffect : public ProtoObject, public Core::IExecutable<Ref<FTUEContext>> {
public:
    using Context = Ref<FTUEContext>;
    template<class T> using Expression = Ref<Express::CompiledExpression<FTUEContext, T>>;
    using ScreenObject = Expression<Ref<Object>>;

    static void Describe(DescriptionOf<ProtoFTUEEffect>& type);
    static const Dictionary<std::string, const Type*>& Kinds(); // keyed by their names in the content

    Task<> Execute(Context context) override;

protected:
    virtual void Apply(IFTUEManager& manager, const Context& context) {}
    virtual Task<> Run(Context context); // for effects that take time
};

// Shows the overlay with its talking heads and an arrow, and restricts what the player may touch.
class ShowFTUEEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<ShowFTUEEffect>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    static Ref<ShowFTUEEffect> FromConversationNode(ProtoParsingServices& services, const JsonNode& node,
                                                    bool hideBottomGradient);

    Array<Ref<FTUE::TalkingHeadInfo>> TalkingHeads;
    ScreenObject Target;
    Ref<FTUE::RectInfo> HighlightRect, InteractRect;
    bool Narrative = false;
    Ref<FTUE::InteractArrowInfo> InteractArrow;
    std::optional<bool> RoundedHighlightRect;
    bool BlockInteractClickThrough = false;
    std::string OnShowSound, OnInteractSound, OnClickBlockedSound;
    bool AllowAllPointerInteractions = false, AllowClickInteractions = true, AllowDragAndDropInteractions = false,
         AllowHardwareBackButton = false;
    bool BottomGradientHidden = true, ShowScrim = false, HideScrim = false;
    TimeSpan InteractTimeout = TimeSpan::FromMilliseconds(250);
    Array<Ref<ProtoFTUEEffect>> OnClickBlocked, OnInteract;
    TimeSpan Duration;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;

private:
    void AddTalkingHead(std::string_view position, const JsonNode& line);
};

// Shows several lines, one after the other. Each click shows the next line.
class ShowConversationEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<ShowConversationEffect>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    Task<> Execute(Context context) override;

    Ref<ShowFTUEEffect> ScriptHead; // the first line; each line's OnClickBlocked shows the next line
};

class HideFTUEEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<HideFTUEEffect>& type);
    // Returns the duration in seconds. The effect may be null.
    static float GetDuration(const Ref<HideFTUEEffect>& effect, float defaultDuration);

    std::optional<FixedPointNumber> Duration;
    bool Immediate = false;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class UpdateFTUEOverlayEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<UpdateFTUEOverlayEffect>& type);

    ScreenObject Target;
    std::optional<bool> RoundedHighlightRect;
    bool HideHighlight = false;
    Ref<FTUE::RectInfo> HighlightRect;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class HideFTUEOverlayEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<HideFTUEOverlayEffect>& type);

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class BlockInteractionEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<BlockInteractionEffect>& type);
    bool BlockInteraction = true;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class ConstrainInputEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<ConstrainInputEffect>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    ScreenObject AllowedTarget;
    Array<std::string> AllowedSubTargets;
    Expression<bool> DisableAllInput;
    bool RetainPreviousConstraints = false;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class UnconstrainInputEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<UnconstrainInputEffect>& type);

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class SetSceneObjectActiveEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<SetSceneObjectActiveEffect>& type);

    ScreenObject Target;
    std::string SubTarget;
    Expression<bool> ActiveExp;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class SetVisibleEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<SetVisibleEffect>& type);

    ScreenObject Target;
    std::string SubTarget;
    Expression<bool> VisibleExp;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

// Shows a pointer to a space on a bingo card.
class ShowZidorFTUEPointerEffect final : public ProtoFTUEEffect {
public:
    enum class PointerDirection : int32_t { Auto, Left, Right, Up, Down };

    static void Describe(DescriptionOf<ShowZidorFTUEPointerEffect>& type);

    Expression<std::string> PointerTarget;
    TimeSpan Duration;
    PointerDirection Direction = PointerDirection::Auto;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};
void Describe(DescriptionOf<ShowZidorFTUEPointerEffect::PointerDirection>& type);

// The base class of effects that act on a step: on Target, or on the active step if Target is null.
class FTUEStepEffect : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<FTUEStepEffect>& type);
    Expression<Ref<ProtoFTUEStep>> Target;

protected:
    Ref<ProtoFTUEStep> StepFor(const Context& context) const {
        return Target ? Target->Evaluate(context) : context->ActiveStep;
    }
};
class AdvanceFTUEEffect final : public FTUEStepEffect { // ends the step, and starts the next one
public:
    static void Describe(DescriptionOf<AdvanceFTUEEffect>& type);

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};
class StartFTUEStepEffect final : public FTUEStepEffect {
public:
    static void Describe(DescriptionOf<StartFTUEStepEffect>& type);

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};
class EndFTUEStepEffect final : public FTUEStepEffect {
public:
    static void Describe(DescriptionOf<EndFTUEStepEffect>& type);

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class GrantLootEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<GrantLootEffect>& type);
    Ref<LootTable<ILootTableContext>> Loot;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class UnlockAdventurePointEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<UnlockAdventurePointEffect>& type);
    ProtoRef<ProtoAdventurePoint> Proto;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};
class CompleteAdventurePointEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<CompleteAdventurePointEffect>& type);
    ProtoRef<ProtoAdventurePoint> Proto;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class OpenDeepLinkEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<OpenDeepLinkEffect>& type);
    std::string DeepLinkURI;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class TriggerDataActionEffect final : public ProtoFTUEEffect { // triggers an action of the user interface
public:
    static void Describe(DescriptionOf<TriggerDataActionEffect>& type);
    std::string ActionName;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

class CutsceneEventEffect final : public ProtoFTUEEffect {
public:
    struct FTUECutsceneEvent { // published on the dispatcher of the current presentation
        std::string EventName;
        static void Describe(DescriptionOf<FTUECutsceneEvent>& type);
    };

    static void Describe(DescriptionOf<CutsceneEventEffect>& type);
    std::string EventName;

protected:
    void Apply(IFTUEManager& manager, const Context& context) override;
};

// Effects that take time.
class DelayEffect : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<DelayEffect>& type);
    TimeSpan Duration;
    int32_t Frames = 0;

protected:
    Task<> Run(Context context) override;
    virtual bool IsInGameTime() const { return false; }
};
class DelayEffectWithTimeScale final : public DelayEffect {
public:
    static void Describe(DescriptionOf<DelayEffectWithTimeScale>& type);

protected:
    bool IsInGameTime() const override { return true; }
};

// With a timeout of 0, WaitEffect and WaitForDataActionEffect wait indefinitely. WaitForTargetEffect always has a
// timeout.
class WaitEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<WaitEffect>& type);
    Expression<bool> ExpressionToWaitOn; // treated as false if the evaluation fails
    int32_t TimeoutMilliseconds = 0;

protected:
    Task<> Run(Context context) override;
};
class WaitForDataActionEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<WaitForDataActionEffect>& type);
    std::string ActionName;
    int32_t TimeoutMilliseconds = 0;

protected:
    Task<> Run(Context context) override;
};
class WaitForTargetEffect final : public ProtoFTUEEffect {
public:
    static void Describe(DescriptionOf<WaitForTargetEffect>& type);
    ScreenObject TargetExpression;
    std::string SubTarget;
    int32_t TimeoutMilliseconds = 3000;

protected:
    Task<> Run(Context context) override;
};

} // namespace Brackwen::Sim::Proto
