#include "features/news/MOTDDialog.h"

#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

void MOTDDialog::Describe(DescriptionOf<MOTDDialog>& type) {
    type.Base<ActionDialog>();
    type.Constructor<>();
    type.Injects(&MOTDDialog::_commandDispatcher);
}

void MOTDDialog::Show() {
    ActionDialog::Show();
    using Self = MOTDDialog;
    const auto onIndex = [this](const char* action, auto act) {
        _actions.On(_uiActionReg, action, this,
                    [act](Self& self, const Ref<IntModel>& index) { act(self, index->Value()); });
    };
    onIndex("Select", [](Self& self, int32_t index) { self.Select(index); });
    onIndex("open_motd_banner", [](Self& self, int32_t index) {
        self.GetDataProvider<MOTDDataProvider>()->GoToBannerLink(index);
        self.CloseWithoutAction(); // or he wouldn't see where it has led him
    });
    _actions.On(_uiActionReg, "Filter", this, [](Self& self, const DataKey& key) {
        self.GetDataProvider<MOTDDataProvider>()->ApplyLineItemFilter(key.ToString());
    });
    _actions.On(_uiActionReg, "hide_motd_details", this,
                [](Self& self) { self.GetDataProvider<MOTDDataProvider>()->HideMessage(); });
    GetDataProvider<MOTDDataProvider>()->DialogSuppressionToggle->OnToggle.Add(
        WeakDelegate(this, [](Self& self, bool) { self.Dispatch(New<MOTDSuppressionStatusChangedCmd>()); }));
}

void MOTDDialog::Hide() {
    ActionDialog::Hide();
    Dispatch(New<MOTDUpdateSuppressionTimeCmd>());
}

void MOTDDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    ActionDialog::ReleaseAll();
}

void MOTDDialog::Select(int32_t index) {
    if (const auto shown = GetDataProvider<MOTDDataProvider>()->ShowMessage(index))
        Dispatch(New<MOTDMessageSeenCmd>(shown->Proto));
}

void MOTDDialog::Dispatch(const Ref<ISimCommand>& command) const {
    DeferredClient::ForgetTask(_commandDispatcher->CheckAndDispatchAsync(command));
}

} // namespace Brackwen::Client
