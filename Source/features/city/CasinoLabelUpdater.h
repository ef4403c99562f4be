#pragma once
// Keeps a casino's label at the base of its building while the map's camera moves.
//
//     {"type": "CasinoLabelUpdater", "DataKey": ".CasinoBuilding",
//      "Top": "Flag",                                // a part of the label that stays on the roof
//      "InFront": ["Door:CanvasGroup"]}              // parts that are only visible while the camera is at the casino
#include "engine/ui/Canvas.h"
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class CasinoLabelUpdater final : public SmartBinder<ObjectModel> {
public:
    static void Describe(DescriptionOf<CasinoLabelUpdater>& type);

    Handle<SceneObject> Top; // may be null
    std::vector<Handle<Engine::CanvasGroup>> InFront;

    void LateUpdate() override; // runs after the camera has moved

protected:
    void Apply() override { _building = dynamic_cast<SceneObject*>(DataContext()->Get().As<Ref<Object>>().Get()); }

private:
    Handle<SceneObject> _building;
};

} // namespace Brackwen::Client
