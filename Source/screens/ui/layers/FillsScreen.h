#pragma once
// Marks the root of a dialog that covers everything except for the HUD. Dialogs on the layers below it aren't drawn.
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
