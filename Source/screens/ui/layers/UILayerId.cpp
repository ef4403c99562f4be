#include "screens/ui/layers/UILayerId.h"

#include "runtime/text/Strings.h"
#include "runtime/types/Describe.h"

#include <algorithm>

namespace Brackwen::Client {

QZ_ENUMERATION(UILayerId, FullScreenOverlayLayer, HUDLayer, LocalPopupLayer, NavHUDLayer, LocalPopupLayer2,
               LocalPopupLayer3, LocalPopupLayer4, TapTipLayer, LocalPopupLayer4_5, LocalPopupLayer5, LocalPopupLayer6,
               CelebrationLayer, FTUELayer, CheatLayer, LoadingScreenLayer, GlobalPopupLayer)

const std::string& LayerName(UILayerId id) {
    return TypeOf<UILayerId>().Enumerators()[static_cast<size_t>(id)].name; // the enumerators are numbered from 0
}

UILayerId LayerIdOf(std::string_view name) {
    const auto& all = TypeOf<UILayerId>().Enumerators();
    const auto found = std::ranges::find_if(all, [&](const auto& each) { return EqualsIgnoringCase(each.name, name); });
    return found == all.end() ? UILayerId::FullScreenOverlayLayer : static_cast<UILayerId>(found->value);
}

} // namespace Brackwen::Client
