#pragma once
// A screen that stays until no request for it is left (BrackwenPanelManager.h). Its binders show their models while it
// is shown.
//
//     {"type": "BrackwenPanel", "Layer": "HUDLayer"}
#include "screens/binding/BindingContainer.h"
#include "screens/ui/layers/UILayerId.h"
#include "screens/ui/panels/PanelBase.h"

namespace Brackwen::Client {

class BrackwenPanel : public PanelBase, public BindingContainer {
public:
    static void Describe(DescriptionOf<BrackwenPanel>& type);
    BrackwenPanel() : BindingContainer(false) {}

    UILayerId Layer = UILayerId::FullScreenOverlayLayer; // used if a request names no layer

    void Show() override;
    void Hide() override;

protected:
    void ReleaseAll() override;
};

} // namespace Brackwen::Client
