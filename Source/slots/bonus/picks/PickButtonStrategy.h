#pragma once
// An item that the player can pick: a cover to tap, and a symbol behind it. The item counts as picked as soon as the
// symbol shows something. A picker (PickerStrategy.h) has several items.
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
    Handle<SlotSymbolStrategy> SlotSymbol; // may be null: then IsPicked() is always false
    Handle<BaseButton> ButtonComponent;    // null before Init

private:
    void SetEnabled(bool isEnabled);
    Handler _onPressed;
};

} // namespace ZodaDerira2::Strategies
