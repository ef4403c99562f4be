#pragma once
// Shows a loading indicator instead of the prices until the device's own store has sent them.
//
//     {"type": "PriceButtonView", "lblPrices": ["Buy/Price", "Buy/OldPrice"], "objLoading": "Buy/Wait"}
#include "features/store/InAppPurchases.h"
#include "screens/EngineNames.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class PriceButtonView final : public Component {
public:
    static void Describe(DescriptionOf<PriceButtonView>& type);
    std::vector<Handle<SceneObject>> lblPrices;
    Handle<SceneObject> objLoading;

    void Enabled() override;
    void Disabled() override { _actions.UnsubscribeAll(); }

private:
    void UpdateVisibility();

    Ref<UIActionRegistry> _uiActionReg;
    Ref<IInAppPurchases> _purchases; // null on devices without a store; no prices are loaded there
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
