#pragma once
// Shows an object below its own while a value counts as true: a number that isn't 0, a text that isn't empty.
//
//     {"type": "VisibilityBinder", "DataKey": "Offer.IsNew", "Target": "Badge", "Inverse": false}
#include "client/binding/SmartBinder.h"
#include "client/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class VisibilityBinder : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<VisibilityBinder>& type);

    Handle<SceneObject> Target;
    bool Inverse = false;
    std::string Identifier; // tells several apart

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
