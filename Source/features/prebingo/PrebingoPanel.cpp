#include "features/prebingo/PrebingoPanel.h"

#include "core/injection/Container.h"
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
    _actions.UnsubscribeAll(); // Show() is called again when the screen returns to the front
    Listen();
    AddBackHandler();
    BrackwenStackedPanel::Show();
    Trigger("hide_territory_ui");
    Trigger("set_metahud_roundels_layer", RoundelLayer());
    _audio->PostEvent(_protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->PreZidorAmbience);
}

void PrebingoPanel::ReleaseAll() {
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::ReleaseAll();
}

} // namespace Brackwen::Client
