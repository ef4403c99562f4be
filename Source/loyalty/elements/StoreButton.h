#pragma once
// Identifies the purpose of a button in the store, so that the code that builds a page can find the button.
//
//     {"name": "Buy", "components": [{"type": "Button"}, {"type": "StoreButton", "_kind": "Buy"}]}
//
//     OnPress(*cell, StoreButtonKind::Buy, {this, [award](Page& page) { page.Buy(award); }});
//     SetInteractable(*cell, StoreButtonKind::Buy, award->Quantity != 0);
#include "engine/ui/Selectable.h"
#include "loyalty/Names.h"

namespace Orvenna {

enum class StoreButtonKind : int32_t {
    Select, // selects a cell, a link or a text
    Buy,
    Cancel,
    EndCap, // scrolls a long lane back to its first cell
    Edit,
    Save,
    Available, // opens the wallet
    History,   // opens the wallet's history
    Home,
    Account,
    Back,
    Close,
    Dismiss // closes a dialog
};
void Describe(DescriptionOf<StoreButtonKind>& type);

class StoreButton : public Component {
public:
    static void Describe(DescriptionOf<StoreButton>& type);
    StoreButtonKind _kind = StoreButtonKind::Select;

    void Created() override; // logs a warning for each press that nothing else handles
};

void OnPress(SceneObject& root, StoreButtonKind kind, const WeakAction<>& call);
void SetInteractable(SceneObject& root, StoreButtonKind kind, bool isInteractable);

} // namespace Orvenna
