#pragma once
// Turns a tap on a space into the daub that the player sees. The simulation has the daub immediately; the screen shows
// it when its animation has ended, and until then bingos wait.
//
//     model->SpaceTapped.Add(WeakDelegate(daubs, &Daubing::CardSpaceTapped));
//     co_await daubs->WaitForPendingDaubAnimations();
#include "core/random/LCGRandom.h"
#include "features/room/HiddenItems.h"
#include "features/room/RoomPowerups.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::PowerupDaubSource;

class Daubing final : public RoundPart {
public:
    Daubing(const Ref<RoundContext>& round, Ref<RoomPowerups> powerups, Ref<HiddenItems> items)
        : RoundPart(round), _powerups(std::move(powerups)), _items(std::move(items)) {}
    void Listen() override;
    void Forget(); // forgets the daubs that still wait

    void CardSpaceTapped(CardModel& card, CardSpaceModel& space);
    Task<> AttemptDaubSpace(Ref<CardModel> card, Ref<CardSpaceModel> space, bool isUser);
    Task<> WaitForPendingDaubAnimations();

    // Lets testers change what a tap does. Returns the command to execute instead of the daub, null to do nothing, or
    // no value to daub as usual.
    Delegate<std::optional<Ref<ISimCommand>>(const CardModel& card, const CardSpaceModel& space)> Cheat;

private:
    Ref<ISimCommand> DaubCommandFor(const CardModel& card, const CardSpaceModel& space, bool isUser);
    void OnDaubedSpace(const DaubedSpaceEvent& daub);
    Task<> AnimateDaub(DaubedSpaceEvent daub);
    void FinishDaub(const DaubedSpaceEvent& animated);
    void OnPowerupPlaceNextDaub(const PowerupDaubSourceParam& param);
    void OnPowerupPlaceDaubs(const PowerupDaubSourceParam& param);
    void PlaceDaubs(const PowerupDaubSource& source, size_t max = SIZE_MAX);

    const Ref<RoomPowerups> _powerups;
    const Ref<HiddenItems> _items;
    LCGRandom _random;                           // for animations only
    std::vector<DaubedSpaceEvent> _pendingDaubs; // daubs that the player doesn't see yet
    std::vector<DaubedSpaceEvent> _heldDaubs;    // pending daubs that a powerup still has to place
};

} // namespace Brackwen::Client
