#include "game/tutorial/Effects.h"

#include "content/JsonReaders.h"
#include "content/ProtoParsingServices.h"
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/tutorial/IFTUEManager.h"
#include "runtime/tasks/Combine.h"

namespace Brackwen::Sim::Proto {

static constexpr std::string_view cLogChannel = "FTUE";

const Dictionary<std::string, const Type*>& ProtoFTUEEffect::Kinds() {
    static const Dictionary<std::string, const Type*> sEffects{
        {"show_ftue", &TypeOf<ShowFTUEEffect>()},
        {"show_conversation", &TypeOf<ShowConversationEffect>()},
        {"hide_ftue", &TypeOf<HideFTUEEffect>()},
        {"update_ftue_overlay", &TypeOf<UpdateFTUEOverlayEffect>()},
        {"hide_ftue_overlay", &TypeOf<HideFTUEOverlayEffect>()},
        {"block_interaction", &TypeOf<BlockInteractionEffect>()},
        {"constrain_input", &TypeOf<ConstrainInputEffect>()},
        {"unconstrain_input", &TypeOf<UnconstrainInputEffect>()},
        {"set_sceneobject_active", &TypeOf<SetSceneObjectActiveEffect>()},
        {"set_visible", &TypeOf<SetVisibleEffect>()},
        {"advance_ftue", &TypeOf<AdvanceFTUEEffect>()},
        {"start_ftue_step", &TypeOf<StartFTUEStepEffect>()},
        {"end_ftue_step", &TypeOf<EndFTUEStepEffect>()},
        {"grant_loot", &TypeOf<GrantLootEffect>()},
        {"unlock_adventure_point", &TypeOf<UnlockAdventurePointEffect>()},
        {"complete_adventure_point", &TypeOf<CompleteAdventurePointEffect>()},
        {"open_deep_link", &TypeOf<OpenDeepLinkEffect>()},
        {"trigger_data_action", &TypeOf<TriggerDataActionEffect>()},
        {"show_zidor_ftue_pointer", &TypeOf<ShowZidorFTUEPointerEffect>()},
        {"cutscene_event", &TypeOf<CutsceneEventEffect>()},
        {"delay", &TypeOf<DelayEffect>()},
        {"delay_with_timescale", &TypeOf<DelayEffectWithTimeScale>()},
        {"wait", &TypeOf<WaitEffect>()},
        {"wait_for_action", &TypeOf<WaitForDataActionEffect>()},
        {"wait_for_target", &TypeOf<WaitForTargetEffect>()},
    };
    return sEffects;
}

// Reads an effect of the class that its "type" specifies. If the type is unknown, logs a warning and returns false: the
// step runs without this effect.
static bool ReadEffect(const JsonNode& json, const Storage& storage, void* at) {
    std::string name;
    json.GetValue("type", name);
    const Type* const* type = ProtoFTUEEffect::Kinds().Find(name);
    if (!type) {
        json.Services().ErrorHandler().RecordWarning(Format("{0} has an unknown type: '{1}'", json.JsonPath(), name));
        return false;
    }
    const Ref<Object> effect = json.Services().CreateProto(**type, json.JsonPath());
    json.Services().InitFromJson(*effect, json);
    storage.ref->set(at, effect.Get());
    return true;
}

void ProtoFTUEEffect::Describe(DescriptionOf<ProtoFTUEEffect>& type) {
    ProtoDescription b(type);
    b.Ignored();
    b.Mark(ReadsFromJson{&ReadEffect});
}

namespace {

// Calls SetExecutingEffect() at the start and the end of an effect, even if the effect fails. While an effect runs, the
// client postpones popups and other interruptions.
struct Executing {
    explicit Executing(Ref<IFTUEManager> manager_) : manager(std::move(manager_)) { manager->SetExecutingEffect(true); }
    ~Executing() { manager->SetExecutingEffect(false); }
    Executing(const Executing&) = delete;

    const Ref<IFTUEManager> manager;
};

} // namespace

Task<> ProtoFTUEEffect::Execute(Context context) {
    const Executing executing(context->FTUEManager);
    co_await Run(context);
}

Task<> ProtoFTUEEffect::Run(Context context) {
    Apply(*context->FTUEManager, context);
    co_return;
}

#define EFFECT(TYPE, BASE, ...) QZ_CONTENT(TYPE, Ignored().Base<BASE>() __VA_OPT__(, __VA_ARGS__))

void ShowFTUEEffect::Describe(DescriptionOf<ShowFTUEEffect>& type) {
    using Self = ShowFTUEEffect;
    ProtoDescription b(type);
    b.Ignored().Base<ProtoFTUEEffect>();
    QZ_KEY(Target, "target");
    QZ_KEY(HighlightRect, "highlight_rect");
    QZ_KEY(InteractRect, "interact_rect");
    QZ_KEY(Narrative, "narrative");
    QZ_KEY(InteractArrow, "interact_arrow");
    QZ_KEY(RoundedHighlightRect, "rounded_highlight_rect");
    QZ_KEY(BlockInteractClickThrough, "block_interact_click_through");
    QZ_KEY(OnShowSound, "on_show_sound");
    QZ_KEY(OnInteractSound, "on_interact_sound");
    QZ_KEY(OnClickBlockedSound, "on_click_blocked_sound");
    QZ_KEY(AllowAllPointerInteractions, "allow_all_pointer_interactions");
    QZ_KEY(AllowClickInteractions, "allow_click_interactions");
    QZ_KEY(AllowDragAndDropInteractions, "allow_drag_and_drop_interactions");
    QZ_KEY(AllowHardwareBackButton, "allow_hardware_back_button");
    QZ_KEY(BottomGradientHidden, "bottom_gradient_hidden");
    QZ_KEY(ShowScrim, "show_scrim");
    QZ_KEY(HideScrim, "hide_scrim");
    QZ_KEY(InteractTimeout, "interact_timeout");
    QZ_KEY(OnClickBlocked, "on_click_blocked");
    QZ_KEY(OnInteract, "on_interact");
    QZ_KEY(Duration, "duration");
    QZ_EACH(QZ_SERIALIZED_FIELD, TalkingHeads)
}

void ShowFTUEEffect::AddTalkingHead(std::string_view position, const JsonNode& line) {
    Ref<FTUE::TalkingHeadInfo> head;
    if (!line.GetValue(head)) return;
    head->Position = position;
    TalkingHeads.push_back(head);
}

void ShowFTUEEffect::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoFTUEEffect::InitFromJsonNode(services, json);
    for (const auto& [position, line] : json.GetChild("talking_heads").ChildNodes()) AddTalkingHead(position, line);
}

Ref<ShowFTUEEffect> ShowFTUEEffect::FromConversationNode(ProtoParsingServices& services, const JsonNode& node,
                                                         bool hideBottomGradient) {
    const auto line = services.CreateProto<ShowFTUEEffect>(node.JsonPath());
    line->BottomGradientHidden = hideBottomGradient;
    line->Narrative = true;
    for (const auto& [position, child] : node.ChildNodes())
        if (child.IsDictionary()) line->AddTalkingHead(position, child);
    node.GetValue("show_scrim", line->ShowScrim);
    node.GetValue("hide_scrim", line->HideScrim);
    node.GetValue("on_show_sound", line->OnShowSound);
    node.GetValue("on_interact_sound", line->OnInteractSound);
    node.GetValue("on_click_blocked_sound", line->OnClickBlockedSound);
    return line;
}

void ShowFTUEEffect::Apply(IFTUEManager& manager, const Context& context) { manager.ShowFTUE(RefTo(this), context); }

void ShowConversationEffect::Describe(DescriptionOf<ShowConversationEffect>& type) {
    using Self = ShowConversationEffect;
    ProtoDescription b(type);
    b.Ignored().Base<ProtoFTUEEffect>();
    QZ_EACH(QZ_SERIALIZED_FIELD, ScriptHead)
}

void ShowConversationEffect::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoFTUEEffect::InitFromJsonNode(services, json);
    bool hideBottomGradient = false;
    json.GetValue("bottom_gradient_hidden", hideBottomGradient);
    Ref<ShowFTUEEffect> last;
    for (const JsonNode& node : json.GetArrayAsObjects("script")) {
        const auto line = ShowFTUEEffect::FromConversationNode(services, node, hideBottomGradient);
        if (last)
            last->OnClickBlocked.push_back(line);
        else
            ScriptHead = line;
        last = line;
    }
    Array<Ref<ProtoFTUEEffect>> onComplete;
    if (last && json.GetValue("on_complete", onComplete))
        last->OnClickBlocked.insert(last->OnClickBlocked.end(), onComplete.begin(), onComplete.end());
}

Task<> ShowConversationEffect::Execute(Context context) {
    if (ScriptHead) co_await ScriptHead->Execute(context);
}

EFFECT(HideFTUEEffect, ProtoFTUEEffect, QZ_KEY(Duration, "duration"), QZ_KEY(Immediate, "immediate"))
void HideFTUEEffect::Apply(IFTUEManager& manager, const Context&) { manager.HideFTUE(RefTo(this)); }
float HideFTUEEffect::GetDuration(const Ref<HideFTUEEffect>& effect, float defaultDuration) {
    if (!effect) return defaultDuration;
    if (effect->Immediate) return 0;
    return effect->Duration ? static_cast<float>(effect->Duration->ToDouble()) : defaultDuration;
}

EFFECT(UpdateFTUEOverlayEffect, ProtoFTUEEffect, QZ_KEY(Target, "target"),
       QZ_KEY(RoundedHighlightRect, "rounded_highlight_rect"), QZ_KEY(HideHighlight, "hide"),
       QZ_KEY(HighlightRect, "highlight_rect"))
void UpdateFTUEOverlayEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.UpdateOverlay(RefTo(this), context);
}

EFFECT(HideFTUEOverlayEffect, ProtoFTUEEffect)
void HideFTUEOverlayEffect::Apply(IFTUEManager& manager, const Context&) { manager.HideOverlay(); }

EFFECT(BlockInteractionEffect, ProtoFTUEEffect, QZ_KEY(BlockInteraction, "block"))
void BlockInteractionEffect::Apply(IFTUEManager& manager, const Context&) {
    manager.BlockInteraction(BlockInteraction);
}

EFFECT(ConstrainInputEffect, ProtoFTUEEffect, QZ_KEY(AllowedTarget, "allowed_target"),
       QZ_KEY(AllowedSubTargets, "allowed_subtargets"), QZ_KEY(DisableAllInput, "disable_all_input"),
       QZ_KEY(RetainPreviousConstraints, "retain_previous_constraints"))
void ConstrainInputEffect::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoFTUEEffect::InitFromJsonNode(services, json);
    if (std::string one; json.GetValue("allowed_subtarget", one)) AllowedSubTargets.push_back(one);
}
void ConstrainInputEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.ConstrainInput(RefTo(this), context);
}

EFFECT(UnconstrainInputEffect, ProtoFTUEEffect)
void UnconstrainInputEffect::Apply(IFTUEManager& manager, const Context&) { manager.UnconstrainInput(); }

EFFECT(SetSceneObjectActiveEffect, ProtoFTUEEffect, QZ_KEY(Target, "target"), QZ_KEY(SubTarget, "subtarget"),
       QZ_KEY(ActiveExp, "active"))
void SetSceneObjectActiveEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.SetSceneObjectActive(RefTo(this), context);
}

EFFECT(SetVisibleEffect, ProtoFTUEEffect, QZ_KEY(Target, "target"), QZ_KEY(SubTarget, "subtarget"),
       QZ_KEY(VisibleExp, "visible"))
void SetVisibleEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.SetVisible(RefTo(this), context);
}

void Describe(DescriptionOf<ShowZidorFTUEPointerEffect::PointerDirection>& type) {
    using Self = ShowZidorFTUEPointerEffect::PointerDirection;
    type.Inside<ShowZidorFTUEPointerEffect>();
    QZ_ENUMERATORS(Auto, Left, Right, Up, Down)
}
EFFECT(ShowZidorFTUEPointerEffect, ProtoFTUEEffect, QZ_KEY(PointerTarget, "pointer_target"),
       QZ_KEY(Duration, "duration"), QZ_KEY(Direction, "direction"))
void ShowZidorFTUEPointerEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.ShowZidorFTUEPointer(RefTo(this), context);
}

EFFECT(FTUEStepEffect, ProtoFTUEEffect, QZ_KEY(Target, "target"))
EFFECT(AdvanceFTUEEffect, FTUEStepEffect)
void AdvanceFTUEEffect::Apply(IFTUEManager& manager, const Context& context) { manager.AdvanceFTUE(StepFor(context)); }
EFFECT(StartFTUEStepEffect, FTUEStepEffect)
void StartFTUEStepEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.StartFTUEStep(StepFor(context));
}
EFFECT(EndFTUEStepEffect, FTUEStepEffect)
void EndFTUEStepEffect::Apply(IFTUEManager& manager, const Context& context) { manager.EndFTUEStep(StepFor(context)); }

EFFECT(GrantLootEffect, ProtoFTUEEffect, QZ_KEY(Loot, "loot").Validated())
void GrantLootEffect::Apply(IFTUEManager& manager, const Context& context) { manager.GrantLoot(RefTo(this), context); }

EFFECT(UnlockAdventurePointEffect, ProtoFTUEEffect, QZ_KEY(Proto, "proto"))
void UnlockAdventurePointEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.UnlockAdventurePoint(RefTo(this), context);
}
EFFECT(CompleteAdventurePointEffect, ProtoFTUEEffect, QZ_KEY(Proto, "proto"))
void CompleteAdventurePointEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.CompleteAdventurePoint(RefTo(this), context);
}

EFFECT(OpenDeepLinkEffect, ProtoFTUEEffect, QZ_KEY(DeepLinkURI, "deep_link_uri"))
void OpenDeepLinkEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.OpenDeepLink(RefTo(this), context);
}

EFFECT(TriggerDataActionEffect, ProtoFTUEEffect, QZ_KEY(ActionName, "action_name"))
void TriggerDataActionEffect::Apply(IFTUEManager& manager, const Context& context) {
    manager.TriggerDataAction(RefTo(this), context);
}

void CutsceneEventEffect::FTUECutsceneEvent::Describe(DescriptionOf<FTUECutsceneEvent>& type) {
    type.Inside<CutsceneEventEffect>().Field("EventName", &FTUECutsceneEvent::EventName);
}
EFFECT(CutsceneEventEffect, ProtoFTUEEffect, QZ_KEY(EventName, "name"))
void CutsceneEventEffect::Apply(IFTUEManager& manager, const Context&) {
    if (const auto dispatcher = manager.GetEventDispatcher()) PublishGlobal(dispatcher, FTUECutsceneEvent{EventName});
}

EFFECT(DelayEffect, ProtoFTUEEffect, QZ_KEY(Duration, "duration"), QZ_KEY(Frames, "frames"))
EFFECT(DelayEffectWithTimeScale, DelayEffect)
Task<> DelayEffect::Run(Context context) {
    if (Duration > TimeSpan()) co_await context->FTUEManager->Delay(Duration, IsInGameTime());
    for (int32_t i = 0; i < Frames; ++i) co_await Yield();
}

// Returns an empty task if there is no timeout.
static Task<> TimeOut(const Ref<FTUEContext>& context, int32_t milliseconds) {
    return milliseconds > 0 ? context->FTUEManager->Delay(TimeSpan::FromMilliseconds(milliseconds), false) : Task<>();
}

EFFECT(WaitEffect, ProtoFTUEEffect, QZ_KEY(ExpressionToWaitOn, "on"), QZ_KEY(TimeoutMilliseconds, "timeout_ms"))
Task<> WaitEffect::Run(Context context) {
    const Task<> timeOut = TimeOut(context, TimeoutMilliseconds);
    for (bool isTrue; !ExpressionToWaitOn->TryEvaluate(context, isTrue) || !isTrue;) {
        if (timeOut && timeOut.HasEnded()) {
            QzLogger::LogDebug(cLogChannel, "{0} failed to evaluate ExpressionToWaitOn before {1} milliseconds.",
                               GetType().Name(), TimeoutMilliseconds);
            co_return;
        }
        co_await Yield();
    }
}

EFFECT(WaitForDataActionEffect, ProtoFTUEEffect, QZ_KEY(ActionName, "action_name"),
       QZ_KEY(TimeoutMilliseconds, "timeout_ms"))
Task<> WaitForDataActionEffect::Run(Context context) {
    const Task<> action = context->FTUEManager->WaitForDataAction(RefTo(this), context);
    const Task<> timeOut = TimeOut(context, TimeoutMilliseconds);
    if (!timeOut) co_return co_await action;
    co_await co_await WhenAny({action, timeOut});
    if (!action.HasEnded())
        QzLogger::LogDebug(cLogChannel, "{0}: '{1}' wasn't triggered within {2} milliseconds.", GetType().Name(),
                           ActionName, TimeoutMilliseconds);
}

EFFECT(WaitForTargetEffect, ProtoFTUEEffect, QZ_KEY(TargetExpression, "target"), QZ_KEY(SubTarget, "subtarget"),
       QZ_KEY(TimeoutMilliseconds, "timeout_ms"))
Task<> WaitForTargetEffect::Run(Context context) {
    const Ref<IFTUEManager> manager = context->FTUEManager;
    const Task<> timeOut = manager->Delay(TimeSpan::FromMilliseconds(TimeoutMilliseconds), false);
    for (Ref<Object> target; !manager->TryGetObject(context, TargetExpression, SubTarget, target, true);) {
        co_await Yield();
        if (!timeOut.HasEnded()) continue;
        QzLogger::LogWarning(cLogChannel, "{0} failed for '{1}', waited {2} ms.", "WaitForTargetEffect",
                             TargetExpression, TimeoutMilliseconds);
        co_return;
    }
}

} // namespace Brackwen::Sim::Proto
