#pragma once
// A screen that is shown as long as it is requested (BrackwenPanelManager.h). Its binders are only active while it is
// shown.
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

    UILayerId Layer = UILayerId::FullScreenOverlayLayer; // used if a request doesn't specify a layer

    void Show() override;
    void Hide() override;

protected:
    void ReleaseAll() override;
};

} // namespace Brackwen::Client
