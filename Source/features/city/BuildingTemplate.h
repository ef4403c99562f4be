#pragma once
// A casino's building on the map. Each template that the content names for the casino has this component on its root. A
// tap on the building opens the casino, or says why it is still locked.
//
//     {"name": "London", "components": [
//         {"type": "Collider"}, {"type": "BuildingTemplate", "ZoomedOutCameraNode": "Eyes/Street", …}], "children": […]}
//
// Its nodes are the camera's positions: on the street, at the door, and inside.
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
    float ZoomedInFOV = 0; // 0: the camera's own
    Handle<Client::Helicopter> Helicopter;
    Handle<TimelinePlayer> _revealDirector;
    Handle<JumbotronPanel> _jumbotronPanel;

    void Init(const Ref<Sim::Adventures::AdventurePoint>& casino);
    void PlayRevealAnimation();
    void TryEnterCasino(); // called after a tap on the building, or on its board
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
