#pragma once
// Shows a value from 0 to 1 as a bar with a ball that rolls at its end. It moves smoothly even if the value jumps.
//
//     {"type": "LoadingBar", "DataKey": "_loadingModelData._loadingStateProgress", "Fill": "Track/Fill",
//      "Ball": "Track/Ball", "Face": "Track/Ball/Star"}
//
// Fill and ball have the same parent, and the fill grows from its left end to its right one. The face is the part that
// visibly rolls: the light on the ball stays where it is.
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
