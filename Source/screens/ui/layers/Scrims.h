#pragma once
// The shades behind dialogs: they dim everything below, and catch the taps that miss. Layers show them for the panels
// that want one (UILayer.h), and get them from the provider here.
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

    // A new one below the layer, as its first child; null for a kind without a template.
    BrackwenScrim* FetchScrim(ScrimTypeId kind, SceneObject& layer) const;
    // Fades it out if it is still visible, and destroys it.
    void ReleaseScrim(BrackwenScrim& scrim) const;
};

} // namespace Brackwen::Client
