#pragma once
// Keeps a machine on the part of the screen that its art covers. If the screen is too long or too wide for that, there
// are bars beside it: a Mask on the same object hides what would be seen there.
//
//     {"type": "ScreenLetterboxer"}, {"type": "Mask"}           // on the root of the machine's art
#include "engine/ui/DescribeComponent.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ScreenLetterboxer final : public Component {
public:
    static void Describe(DescriptionOf<ScreenLetterboxer>& type);
    void Enabled() override { LateUpdate(); }
    void LateUpdate() override; // the player may rotate the phone, or resize a window
};

} // namespace ZodaDerira2
