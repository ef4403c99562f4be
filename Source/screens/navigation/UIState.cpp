#include "screens/navigation/UIState.h"

#include "core/hashing/FNVHasher.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

using namespace Hashing;

static std::vector<PanelPlacement> ToPlacements(const std::vector<std::string>& panels) {
    std::vector<PanelPlacement> placements;
    for (const std::string& panel : panels) placements.push_back({panel});
    return placements;
}

UIState::UIState(const Ref<NavState>& parent, const std::vector<std::string>& panels, std::vector<std::string> scenes,
                 const Ref<Container>& container)
    : HierarchicalState(parent, container),
      PanelGroup(
          New<BrackwenPanelGroup>(HashingExt::FNVHash(GetType().FullName()), ToPlacements(panels), std::move(scenes))),
      _telemetry(container->TryResolve<IUITelemetry>()) {
    container->Inject(*PanelGroup);
}

void UIState::OnEnter(const Ref<Object>&) {
    const Ref<UIActionRegistry> actions = UI().UIActionRegistry;
    actions->SetActionContext("nav", ActionContextValue::Valid);
    _actions.On(actions, "nav", this, &UIState::DefaultNavigationActionHandler);
    PanelGroup->Show([self = WeakTo(this)] {
        if (const Ref<UIState> state = self.Lock()) state->OnPostPanelGroupShow();
    });
}

void UIState::OnLeave() {
    PanelGroup->Hide();
    _actions.UnsubscribeAll();
}

static std::string SubStateOf(const Ref<IIntent>& intent) {
    const auto lobby = intent.As<MetaGameIntent>();
    return lobby && lobby->ShowSubstate == MetaGameSubState::Territory ? "territory" : "";
}

void UIState::DefaultNavigationActionHandler(const Value& param) {
    if (const std::string current = FindTransitionTo(*ActiveNavState()); !current.empty())
        UI().PanelManager->AddTransitionToNavHistory(current); // the transition "back" returns to this state
    if (param.Is<StringParam>()) {
        const std::string& transition = param.As<StringParam>().Value;
        if (_telemetry) _telemetry->ScreenTransition("", transition);
        DoTransition(transition);
    } else if (param.Is<NavigationWithIntentParam>()) {
        const auto [transition, intent] = param.As<NavigationWithIntentParam>();
        if (_telemetry) _telemetry->ScreenTransitionWithSubstate(transition, SubStateOf(intent));
        DoTransition(transition, RefTo(intent.AsObject()));
    }
}

} // namespace Brackwen::Client
