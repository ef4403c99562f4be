#pragma once
// A casino's building on the map. The root of each building template in the content must have this component. Tapping
// the building enters the casino, or explains why the casino is still locked.
//
//     {"name": "London", "components": [
//         {"type": "Collider"}, {"type": "BuildingTemplate", "ZoomedOutCameraNode": "Eyes/Street", …}], "children": […]}
//
// The nodes are camera positions: on the street, at the door, and inside.
#include "core/injection/Container.h"
#include "engine/animation/TimelinePlayer.h"
#include "features/city/Helicopter.h"
#include "features/city/JumbotronPanel.h"
#include "game/adventures/AdventurePoint.h"
#include "screens/ui/input/Fingers.h"

namespace Brackwen::Client {

class BuildingTemplate final : public Component, public IFingersTapHandler {
public:
    static void Describe(DescriptionOf<BuildingTemplate>& type);

    Handle<SceneObject> ZoomedOutCameraNode, ZoomedInPartialCameraNode, ZoomedInFullCameraNode;
    float ZoomedInFOV = 0; // 0: the camera's default
    Handle<Client::Helicopter> Helicopter;
    Handle<TimelinePlayer> _revealDirector;
    Handle<JumbotronPanel> _jumbotronPanel;

    void Init(const Ref<Sim::Adventures::AdventurePoint>& casino);
    void PlayRevealAnimation();
    void TryEnterCasino(); // called when the building or its board is tapped
    bool OnFingersTap(const Finger*) override {
        TryEnterCasino();
        return true;
    }

    void Enabled() override { ShowBoard(); }
    void Disabled() override;

private:
    void ShowBoard();

    Ref<Sim::Adventures::AdventurePoint> _casino;
    WeakRef<Container> _container;
};

} // namespace Brackwen::Client
