#pragma once
// Shows a value from 0 to 1 as a bar at whose end a ball rolls. It moves on smoothly, however the value jumps.
//
//     {"type": "LoadingBar", "DataKey": "_loadingModelData._loadingStateProgress", "Fill": "Track/Fill",
//      "Ball": "Track/Ball", "Face": "Track/Ball/Star"}
//
// Fill and ball stand on the same object, from whose left end the fill grows to its right one. The face is what is seen
// to roll: the light on the ball stays where it is.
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
