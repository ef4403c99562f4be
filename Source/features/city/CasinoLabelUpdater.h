#pragma once
// Keeps a casino's label at the foot of its building, wherever the camera of the map goes.
//
//     {"type": "CasinoLabelUpdater", "DataKey": ".CasinoBuilding",
//      "Top": "Flag",                                // a part of the label that stays on the roof
//      "InFront": ["Door:CanvasGroup"]}              // parts seen only while the camera is at the casino
#include "engine/ui/Canvas.h"
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class CasinoLabelUpdater final : public SmartBinder<ObjectModel> {
public:
    static void Describe(DescriptionOf<CasinoLabelUpdater>& type);

    Handle<SceneObject> Top; // may be null
    std::vector<Handle<Engine::CanvasGroup>> InFront;

    void LateUpdate() override; // the camera has moved by then

protected:
    void Apply() override { _building = dynamic_cast<SceneObject*>(DataContext()->Get().As<Ref<Object>>().Get()); }

private:
    Handle<SceneObject> _building;
};

} // namespace Brackwen::Client
