#pragma once
// Tells advanced players where they get more from now on: for purchases, from clubs and daily gifts, in rounds.
//
//     ShowEconEQInfo(services, whenClosed);
//
// Its button triggers "on_click_cta_button_infor_popup", which leads to the store if purchases give more now. Its close
// button sends "is_close_button" along with "close_econ_eq_infor_popup".
#include "features/MetaDataProvider.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

struct EconEQInforPopupIntent final : IntentRecord {
    std::string EventName, PopupId; // the event and the popup that opened it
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
    void Initialize(const Ref<IIntent>& intent) override; // an EconEQInforPopupIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<EconEQInforData> _econEQItemData;

private:
    void OnClickCTAButton();
    void ReportClose(bool isByCross) const;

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

// Returns false if there is nothing to tell.
bool ShowEconEQInfo(const MetaServices& services, std::function<void()> whenClosed = nullptr);

} // namespace Brackwen::Client
