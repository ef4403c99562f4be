#include "screens/ui/panels/BrackwenPanel.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(BrackwenPanel, PanelBase, Layer)

void BrackwenPanel::Show() {
    PanelBase::Show();
    SetBindingPermitted(true);
}

void BrackwenPanel::Hide() {
    PanelBase::Hide();
    SetBindingPermitted(false);
}

void BrackwenPanel::ReleaseAll() {
    PanelBase::ReleaseAll();
    SetBindingPermitted(false);
}

} // namespace Brackwen::Client
