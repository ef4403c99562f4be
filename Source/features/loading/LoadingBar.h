#pragma once
// Shows a value from 0 to 1 as a progress bar with a ball rolling at its end. The bar moves smoothly even if the value
// jumps.
//
//     {"type": "LoadingBar", "DataKey": "_loadingModelData._loadingStateProgress", "Fill": "Track/Fill",
//      "Ball": "Track/Ball", "Face": "Track/Ball/Star"}
//
// "Fill" and "Ball" must have the same parent. The fill grows from the left edge of the parent to its right edge. Only
// "Face" rotates, so that the highlight on the ball stays in place.
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class LoadingBar final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<LoadingBar>& type);

    Handle<SceneObject> Fill, Ball, Face;

    void Enabled() override { _shown = 0; }
    void Update() override;

private:
    float _shown = 0;
};

} // namespace Brackwen::Client
