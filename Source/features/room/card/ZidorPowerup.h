#pragma once
// A powerup on a space of a card. When the space is daubed, the powerup is activated, and signals when to place its
// daubs.
//
//     {"type": "ZidorPowerup", "_placeDirector": "Place:TimelinePlayer", "_activateDirector": "Act:TimelinePlayer"}
//
// The timeline in `_activateDirector` calls "Signal_Powerup_PlaceDaubs" to place all daubs, or
// "Signal_Powerup_PlaceNextDaub" to place them one at a time.
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/binding/EventList.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/scene/Playables.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using Sim::ZidorSim;

class ZidorPowerup final : public Component {
public:
    static void Describe(DescriptionOf<ZidorPowerup>& type);

    float _rotationRange = 5; // maximum random tilt, in degrees
    Handle<TimelinePlayer> _placeDirector, _activateDirector;
    Handle<Image> _icon;   // shows the powerup's icon
    Handle<Label> _number; // shows the space's number, because the powerup covers it

    int32_t CardIndex = 0, Number = 0; // the card's index, and the number of the space
    EventList<int32_t> OnPlaceDaubsSignal, OnPlaceNextDaubSignal;

    Routine PlayPlaceAnimation();
    Routine PlayActivateAnimation();
    void Signal_Powerup_PlaceNextDaub() { OnPlaceNextDaubSignal.Raise(Number); }
    void Signal_Powerup_PlaceDaubs(); // only the first call in each activation counts

private:
    Routine PlayHighlighted(Handle<TimelinePlayer> player);
    template<class TEvent> void TriggerForSpace(const char* action, TEvent space) const;

    Ref<UIActionRegistry> _actionRegistry;
    Ref<ISimulationProvider<ZidorSim>> _zidorSimProvider;
    bool _placeDaubsSignalHit = false;
    int32_t _movement = 0; // number of calls of PlayHighlighted()
};

} // namespace Brackwen::Client
