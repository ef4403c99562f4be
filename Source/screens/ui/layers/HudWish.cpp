#include "screens/ui/layers/HudWish.h"

#include "screens/ui/layers/UILayer.h"

namespace Brackwen::Client {

QZ_ENUMERATION(HudBackButton, None, Plain, Arrow)

void HudWish::Describe(DescriptionOf<HudWish>& type) {
    using Self = HudWish;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Back, Buttons, NextLevel, Lobby)
    type.Injects(&Self::_wishes);
}

void HudWish::Enabled() { _wishes->Add(*this); }
void HudWish::Disabled() { _wishes->Remove(*this); }

void HudWishes::Describe(DescriptionOf<HudWishes>& type) {
    type.Base<Object>();
    type.Constructor<>();
}

static size_t LayerIndexOf(const HudWish& wish) {
    const UILayer* layer = wish.Owner().GetAbove<UILayer>();
    return layer ? layer->Owner().Index() : 0;
}

void HudWishes::Add(const HudWish& wish) {
    const auto isBelow = [layerIndex = LayerIndexOf(wish)](const HudWish* each) {
        return LayerIndexOf(*each) <= layerIndex;
    };
    _topmostFirst.insert(std::ranges::find_if(_topmostFirst, isBelow), &wish);
}

} // namespace Brackwen::Client
