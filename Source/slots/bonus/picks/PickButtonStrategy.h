#pragma once
// Something that the player can pick: a cover that takes the touch, and a symbol behind it. It has been picked when
// that symbol shows something. A picker (PickerStrategy.h) has several.
//
//     "Chest0": {"Type": "PickButtonStrategy", "Tags": {"ButtonObject": "Lid0"}, "Strategies": {"SlotSymbol": "Prize0"}}
#include "slots/controls/BaseButton.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class PickButtonStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<PickButtonStrategy>& type);
    void Destroyed() override;

    using Handler = WeakAction<Ref<BaseButton>>;
    void Init(const Handler& onPressed); // a second call doesn't add the handler again
    void Enable() { SetEnabled(true); }
    void Disable() { SetEnabled(false); }
    bool IsPicked() const { return SlotSymbol && !SlotSymbol->CurrentSymbolName.empty(); }

    Handle<SceneObject> ButtonObject;
    Handle<SlotSymbolStrategy> SlotSymbol; // may be missing: then it is never picked
    Handle<BaseButton> ButtonComponent;    // from Init on

private:
    void SetEnabled(bool isEnabled);
    Handler _onPressed;
};

} // namespace ZodaDerira2::Strategies
