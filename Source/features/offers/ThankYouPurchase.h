#pragma once
// A panel that thanks the player for a purchase. ShowThankYou completes when the player closes the panel.
//
//     co_await ShowThankYou(services, "ThankYouPurchaseDialog");
//
// The panel's buttons trigger "close_thankyou_popup_using_button_1", "…_2", "…_3" or "…_x" for the telemetry, and then
// "play_close_thankyou_popup".
#include "engine/ui/Label.h"
#include "features/ActionDialog.h"
#include "features/MetaDataProvider.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class ThankYouPurchaseDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<ThankYouPurchaseDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override {}
    void OnAdd() override;
    void OnRemove() override;

    Own<BoolModel> IsPlayIntroTimeline; // set when the panel closes, despite its name

private:
    ActionSubscriber _actions;
};

// An ActionDialog that reports which button the player has pressed.
class ThankYouPurchaseDialog final : public ActionDialog {
public:
    static void Describe(DescriptionOf<ThankYouPurchaseDialog>& type);

    std::string _popupId = "thank_you_purchase", _source = "unknown";
    Handle<Engine::Label> _labelBtn1, _labelBtn2, _labelBtn3; // null for buttons that the panel doesn't have

    void Show() override;

protected:
    void ReleaseAll() override;

private:
    void Report(const std::string& clicked); // the button "1", "2", "3" or "x"

    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    ActionSubscriber _actions;
};

Task<> ShowThankYou(MetaServices services, std::string panel);

} // namespace Brackwen::Client
