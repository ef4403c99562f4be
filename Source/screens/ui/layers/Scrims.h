#pragma once
// Scrims are the overlays behind dialogs. They dim everything below the dialog and block taps outside it. A layer shows
// a scrim while one of its panels needs it (UILayer.h). The BrackwenScrimProvider creates the scrims.
//
//     {"type": "BrackwenScrimProvider", "DarkScrimTemplate": "UI/DarkScrim"}
#include "screens/ui/panels/HideableUIElement.h"

namespace Brackwen::Client {

enum class ScrimTypeId : int32_t { None, Default, TransparentScrim, DarkScrim, Black };
void Describe(DescriptionOf<ScrimTypeId>& type);

class BrackwenScrim final : public HideableUIElement {
public:
    static void Describe(DescriptionOf<BrackwenScrim>& type);

    ScrimTypeId Kind = ScrimTypeId::None; // set by the provider
    EventList<BrackwenScrim&> AnimateOutComplete;

protected:
    void OnHideComplete() override;
};

class BrackwenScrimProvider final : public Component {
public:
    static void Describe(DescriptionOf<BrackwenScrimProvider>& type);

    Ref<SceneObject> DefaultScrimTemplate, TransparentScrimTemplate, DarkScrimTemplate, BlackScrimTemplate;

    // Creates a scrim as the layer's first child. Returns null if there is no template for `kind`.
    BrackwenScrim* FetchScrim(ScrimTypeId kind, SceneObject& layer) const;
    // Destroys the scrim, after fading it out if it is still visible.
    void ReleaseScrim(BrackwenScrim& scrim) const;
};

} // namespace Brackwen::Client
