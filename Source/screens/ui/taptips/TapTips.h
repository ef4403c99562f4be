#pragma once
// The small bubbles that explain what a finger rests on, until it lifts. A model says what its bubble shows:
//
//     class PotionModel final : public NamedModelCollection, public IExplained {
//         TapTip Explain() const override { return TapTip::Saying(Name->Value(), Description->Value()); }
//     };
//
// Its element has a TapTipTarget and a TapTipTrigger. The model passes on the trigger's actions, together with itself,
// as "tap_tip" and "release_tap_tip" (PassOnTapTip). An element without such a model has a TapTipButton:
//
//     {"type": "TapTipTarget", "TapTipId": "Locked2"},
//     {"type": "TapTipButton", "Pressed": [{"target": "Ask:ButtonControl", "method": "Button_OnClick"}]}
#include "engine/scene/MethodCall.h"
#include "engine/ui/PointerEvents.h"
#include "screens/EngineNames.h"
#include "screens/binding/DataProvider.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class BrackwenStackPanelManager;
struct TapTipParam;

struct TapTip {
    TypeAndIntent Data;
    std::string Template = "TapTips/GenericTapTip";

    static TapTip Saying(const std::string& title, const std::string& message);
};

class IExplained {
public:
    virtual ~IExplained() = default;
    virtual TapTip Explain() const = 0;
};

// For a model's TryDefaultActionHandling: `action` is "tap_tip" or "release_tap_tip", `params` came from a trigger.
void PassOnTapTip(UIActionRegistry& registry, const char* action, ModelBase& model, const ActionParams& params);

// Opens and closes the tips. There is one for the whole screen.
class TapTipProvider final : public Component {
public:
    static void Describe(DescriptionOf<TapTipProvider>& type);
    void Start() override;

private:
    void OnTapTip(const TapTipParam& wanted);
    void OnReleaseTapTip(const TapTipParam& param);

    Ref<UIActionRegistry> _actionRegistry;
    Ref<BrackwenStackPanelManager> _panels;
    ActionSubscriber _actions;
};

class TapTipButton final : public Component, public IPointerDownHandler, public IPointerUpHandler {
public:
    static void Describe(DescriptionOf<TapTipButton>& type);
    std::vector<MethodCall> Pressed; // opens the tip of the TapTipTarget on the same object

    void OnPointerDown(PointerEvent&) override { Invoke(Pressed); }
    void OnPointerUp(PointerEvent&) override;

private:
    Ref<BrackwenStackPanelManager> _panels;
};

} // namespace Brackwen::Client
