#pragma once
// Keeps a machine on the part of the screen that its art covers. On one that is too long or too wide for it there are
// bars beside it: a Mask on the same object hides what would stand there.
//
//     {"type": "ScreenLetterboxer"}, {"type": "Mask"}           // on the root of the machine's art
#include "engine/ui/DescribeComponent.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ScreenLetterboxer final : public Component {
public:
    static void Describe(DescriptionOf<ScreenLetterboxer>& type);
    void Enabled() override { LateUpdate(); }
    void LateUpdate() override; // the player may turn his phone, or change a window
};

} // namespace ZodaDerira2
