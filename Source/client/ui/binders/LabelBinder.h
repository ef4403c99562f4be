#pragma once
// Shows a value of any kind in the label on its object.
//
//     {"type": "LabelBinder", "DataKey": "Hud.Coins"}
#include "client/binding/SmartBinder.h"
#include "client/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class LabelBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<LabelBinder>& type);

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
