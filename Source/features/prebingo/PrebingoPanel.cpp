#include "features/prebingo/PrebingoPanel.h"

#include "core/injection/Container.h"
#include "features/hud/MetaHUDModelData.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

bool IsUnderAnotherDialog(const BrackwenStackPanelManager& panels) {
    static constexpr UILayerId cLayersAbove[] = {UILayerId::LocalPopupLayer4, UILayerId::LocalPopupLayer5,
                                                 UILayerId::LocalPopupLayer6, UILayerId::CelebrationLayer,
                                                 UILayerId::GlobalPopupLayer};
    return panels.HasAnyActivePanelAtLayers(cLayersAbove);
}

void PrebingoPanel::Describe(DescriptionOf<PrebingoPanel>& type) {
    type.Base<BrackwenStackedPanel>();
    type.Injects(&PrebingoPanel::_protoResolver, &PrebingoPanel::_panels);
}

void PrebingoPanel::Show() {
    const Look look = GetLook();
    _actions.UnsubscribeAll(); // it may come back to the front
    Listen();
    Trigger("add_back_button_state",
            BackButtonState{.Visible = true, .Owner = RefTo(this), .ArrowIcon = look.HasArrow});
    AddBackHandler();
    BrackwenStackedPanel::Show();
    Trigger("hide_territory_ui");
    Trigger("set_metahud_roundels_layer", look.RoundelLayer);
    _audio->PostEvent(_protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->PreZidorAmbience);
}

void PrebingoPanel::PreAnimateIn() {
    Trigger("set_pre_zidor_interactive", false);
    BrackwenStackedPanel::PreAnimateIn();
}

void PrebingoPanel::OnShowComplete() {
    BrackwenStackedPanel::OnShowComplete();
    Trigger("set_pre_zidor_interactive", true);
}

void PrebingoPanel::PreAnimateOut() {
    Trigger("set_pre_zidor_interactive", false);
    BrackwenStackedPanel::PreAnimateOut();
}

void PrebingoPanel::OnHideComplete() {
    const Ref<PrebingoPanel> during = RefTo(this);
    BrackwenStackedPanel::OnHideComplete();
    if (!_dataProvidingService->HasDataProvider(GetLook().Other)) Trigger("set_pre_zidor_interactive", true);
}

void PrebingoPanel::ReleaseAll() {
    _actions.UnsubscribeAll();
    Trigger("remove_back_button_state", Ref<Object>(RefTo(this)));
    BrackwenStackedPanel::ReleaseAll();
}

} // namespace Brackwen::Client
