#pragma once
// Tap tips are small bubbles that explain an element while the player's finger is on it. A model describes its own tip:
//
//     class PotionModel final : public NamedModelCollection, public IHasTapTip {
//         TapTip CreateTapTip() const override { return TapTip::WithTexts(Name->Value(), Description->Value()); }
//     };
//
// The model's element needs a TapTipTarget and a TapTipTrigger. The model forwards the trigger's actions, together with
// itself, as "tap_tip" and "release_tap_tip" (PassOnTapTip). Elements without such a model need a TapTipButton:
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

    static TapTip WithTexts(const std::string& title, const std::string& message);
};

class IHasTapTip {
public:
    virtual ~IHasTapTip() = default;
    virtual TapTip CreateTapTip() const = 0;
};

// Called by a model's TryDefaultActionHandling. `action` is "tap_tip" or "release_tap_tip"; `params` are from the
// trigger.
void PassOnTapTip(UIActionRegistry& registry, const char* action, ModelBase& model, const ActionParams& params);

// Opens and closes the tap tips. There is one provider for the whole screen.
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
    std::vector<MethodCall> Pressed; // calls that open the tip for the TapTipTarget on the same object

    void OnPointerDown(PointerEvent&) override { Invoke(Pressed); }
    void OnPointerUp(PointerEvent&) override;

private:
    Ref<BrackwenStackPanelManager> _panels;
};

} // namespace Brackwen::Client
