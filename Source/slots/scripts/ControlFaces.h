#pragma once
// The faces (see Members.h) through which scripts use the machine's buttons, sliders and dialogs.
//
//     button:ApplyButtonPressedEventCallback(function(pressed) Wait(0.2) … end)      -- replaces the previous callback
//     slider:AddEndDragEvent(function(moved, offset) … end) slider:TweenYPositionTo(0.5, 200)
//     dialog:SlideToPage(2)
#include "slots/Names.h"

namespace ZodaDerira2 {

struct ButtonFace {
    static void Describe(DescriptionOf<ButtonFace>& type);
};
struct SliderFace {
    static void Describe(DescriptionOf<SliderFace>& type);
};
struct DialogFace {
    static void Describe(DescriptionOf<DialogFace>& type);
};
struct SliderDialogFace {
    static void Describe(DescriptionOf<SliderDialogFace>& type);
};

} // namespace ZodaDerira2
