#pragma once
// The popup that tells advanced players which sources now give higher rewards: purchases, clubs and daily gifts, or
// rounds.
//
//     ShowEconEQInfo(services, whenClosed);
//
// The main button triggers "on_click_cta_button_infor_popup". This closes the popup, and opens the store if purchases
// now give higher rewards. The close button triggers "close_econ_eq_infor_popup" with the parameter "is_close_button".
#include "features/MetaDataProvider.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

struct EconEQInforPopupIntent final : IntentRecord {
    std::string EventName, PopupId; // for telemetry: the event and the popup that opened this one
};

class EconEQInforData final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<EconEQInforData>& type);
    Own<BoolModel> ActiveOnlyPurchase, ActiveClubAndDaily, ActiveOnlyZidor;
    Own<StringModel> CTAButtonText;
};

class EconEQInforPopupProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"EconEQInforPopup", UILayerId::LocalPopupLayer5};
    static void Describe(DescriptionOf<EconEQInforPopupProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects an EconEQInforPopupIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<EconEQInforData> _econEQItemData;

private:
    void OnClickCTAButton();
    void ReportClose(bool isByCloseButton) const;

    std::string _eventName, _popupId;
    ActionSubscriber _actions;
};

class EconEQInforPopupDialog final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<EconEQInforPopupDialog>& type);
    void Show() override;
    void OnBackButtonPressed() override { _uiActionReg->TryTriggerAction("close_econ_eq_infor_popup"); }

protected:
    void ReleaseAll() override;

private:
    void OnClose(const Value& param);

    WeakRef<Container> _container;
    ActionSubscriber _actions;
};

// Returns false if no popup opens.
bool ShowEconEQInfo(const MetaServices& services, std::function<void()> whenClosed = nullptr);

} // namespace Brackwen::Client
