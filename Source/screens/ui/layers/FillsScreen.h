#pragma once
// On the root of a dialog that leaves nothing to be seen but the HUD: those on the layers below it aren't drawn.
//
//     "components": [{"type": "ActionDialog", …}, {"type": "FillsScreen"}, …]
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class FillsScreen final : public Component {
public:
    static void Describe(DescriptionOf<FillsScreen>& type) {
        type.Base<Component>();
        type.Constructor<>();
    }
};

} // namespace Brackwen::Client
