#include "features/news/MOTDDialog.h"

#include "features/ModelParam.h"

namespace Brackwen::Client {

void MOTDDialog::Describe(DescriptionOf<MOTDDialog>& type) {
    type.Base<ActionDialog>();
    type.Constructor<>();
    type.Injects(&MOTDDialog::_commandDispatcher);
}

void MOTDDialog::Show() {
    ActionDialog::Show();
    using Self = MOTDDialog;
    _actions.On(_uiActionReg, "Select", this, &Self::Select);
    _actions.On(_uiActionReg, "open_motd_banner", this, [](Self& self, const Ref<IntModel>& index) {
        self.GetDataProvider<MOTDDataProvider>()->GoToBannerLink(index->Value());
        self.CloseWithoutAction(); // otherwise, the dialog would cover the link's target
    });
    _actions.On(_uiActionReg, "Filter", this, [](Self& self, const DataKey& key) {
        self.GetDataProvider<MOTDDataProvider>()->ApplyLineItemFilter(key.ToString());
    });
    _actions.On(_uiActionReg, "hide_motd_details", this,
                [](Self& self) { self.GetDataProvider<MOTDDataProvider>()->HideMessage(); });
    GetDataProvider<MOTDDataProvider>()->DialogSuppressionToggle->OnToggle.Add(WeakDelegate(
        this, [](Self& self, bool) { self._commandDispatcher->Dispatch(New<MOTDSuppressionStatusChangedCmd>()); }));
}

void MOTDDialog::Hide() {
    ActionDialog::Hide();
    _commandDispatcher->Dispatch(New<MOTDUpdateSuppressionTimeCmd>());
}

void MOTDDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    ActionDialog::ReleaseAll();
}

void MOTDDialog::Select(const Value& param) {
    const auto news = GetDataProvider<MOTDDataProvider>();
    auto index = ModelParam<IntModel>(param);
    if (!index && news->Messages->Count() > 0) index = news->Messages->At<MOTDMessageModel>(0)->Index;
    const auto shown = index ? news->ShowMessage(index->Value()) : nullptr;
    if (shown) _commandDispatcher->Dispatch(New<MOTDMessageSeenCmd>(shown->Proto));
}

} // namespace Brackwen::Client
