#pragma once
// The layers of the screen. Each layer is an object of the same name below the UI root. The order of these objects
// determines which layer is on top.
//
//     LayerName(UILayerId::GlobalPopupLayer)     // "GlobalPopupLayer"
//     LayerIdOf("HUDLayer")                      // UILayerId::HUDLayer; the first layer for an unknown name
#include "content/Names.h"
#include "runtime/types/TypeOf.h"

#include <string>

namespace Brackwen::Client {

enum class UILayerId : int32_t {
    FullScreenOverlayLayer,
    HUDLayer,
    LocalPopupLayer,
    NavHUDLayer,
    LocalPopupLayer2,
    LocalPopupLayer3,
    LocalPopupLayer4,
    TapTipLayer,
    LocalPopupLayer4_5,
    LocalPopupLayer5,
    LocalPopupLayer6,
    CelebrationLayer,
    FTUELayer,
    CheatLayer,
    LoadingScreenLayer,
    GlobalPopupLayer
};
void Describe(DescriptionOf<UILayerId>& type);

const std::string& LayerName(UILayerId id);
UILayerId LayerIdOf(std::string_view name);

// The template of a dialog and the layer on which it opens.
struct DialogPlace {
    const char* panelId;
    UILayerId layer;
};

} // namespace Brackwen::Client
