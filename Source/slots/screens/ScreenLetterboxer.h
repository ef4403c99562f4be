#pragma once
// Limits a machine to the part of the screen that its art covers. Screens that are too long or too wide get bars at
// their edges. A Mask on the same object hides everything that would be visible there.
//
//     {"type": "ScreenLetterboxer"}, {"type": "Mask"}           // on the root of the machine's art
#include "engine/ui/DescribeComponent.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ScreenLetterboxer final : public Component {
public:
    static void Describe(DescriptionOf<ScreenLetterboxer>& type);
    void Enabled() override { LateUpdate(); }
    void LateUpdate() override; // the player may rotate the phone or resize the window
};

} // namespace ZodaDerira2
