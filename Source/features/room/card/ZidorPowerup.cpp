#include "features/room/card/ZidorPowerup.h"

#include "core/injection/Container.h"
#include "game/zidor/round/RoundEvents.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::PlayHighlightSpaceEvent;
using Vintrel::Sim::ZidorSim::StopHighlightSpaceEvent;

void ZidorPowerup::Describe(DescriptionOf<ZidorPowerup>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_rotationRange", &ZidorPowerup::_rotationRange);
    type.Field("_placeDirector", &ZidorPowerup::_placeDirector);
    type.Field("_activateDirector", &ZidorPowerup::_activateDirector);
    type.Field("_icon", &ZidorPowerup::_icon);
    type.Field("_number", &ZidorPowerup::_number);
    type.Injects(&ZidorPowerup::_actionRegistry, &ZidorPowerup::_zidorSimProvider);
    type.Method("Signal_Powerup_PlaceNextDaub", &ZidorPowerup::Signal_Powerup_PlaceNextDaub);
    type.Method("Signal_Powerup_PlaceDaubs", &ZidorPowerup::Signal_Powerup_PlaceDaubs);
}

void ZidorPowerup::Signal_Powerup_PlaceDaubs() {
    if (!std::exchange(_placeDaubsSignalHit, true)) OnPlaceDaubsSignal.Raise(Number);
}

// Highlights the powerup's space while the timeline plays. If the powerup is activated while it is still being placed,
// the highlight stays until the activation has ended.
Routine ZidorPowerup::PlayHighlighted(Handle<TimelinePlayer> player) {
    const Ref<ZidorPowerup> self = RefTo(this); // the powerup may be removed from the card in the meantime
    if (!player) co_return;
    const int32_t movement = ++_movement;
    TriggerForSpace("play_highlight_space", PlayHighlightSpaceEvent());
    co_await PlayTimelineUntilEnd(player);
    if (movement == _movement) TriggerForSpace("stop_highlight_space", StopHighlightSpaceEvent());
}

// If the round ends while the powerup is still animated, the event doesn't contain the room.
template<class TEvent> void ZidorPowerup::TriggerForSpace(const char* action, TEvent space) const {
    space.CardIndex = CardIndex;
    space.Number = Number;
    const auto round = _zidorSimProvider->Sim();
    _actionRegistry->TryTriggerAction(action, round ? round->WithRoom(space) : space);
}

Routine ZidorPowerup::PlayPlaceAnimation() { return PlayHighlighted(_placeDirector); }

Routine ZidorPowerup::PlayActivateAnimation() {
    const Ref<ZidorPowerup> self = RefTo(this);
    _placeDaubsSignalHit = false;
    if (_placeDirector) _placeDirector->Stop();
    co_await PlayHighlighted(_activateDirector);
    Signal_Powerup_PlaceDaubs();
}

} // namespace Brackwen::Client
