#pragma once
// Sends the player's taps to the simulation and animates the resulting daubs. The simulation applies a daub
// immediately, but the card shows it only after the animation. Bingos also wait for the animation.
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
    void ClearPendingDaubs();

    void CardSpaceTapped(CardModel& card, CardSpaceModel& space);
    Task<> AttemptDaubSpace(Ref<CardModel> card, Ref<CardSpaceModel> space, bool isUser);
    Task<> WaitForPendingDaubAnimations();

    // Lets testers override taps. Returns the command to execute instead of the daub, null to do nothing, or
    // std::nullopt to daub as usual.
    Delegate<std::optional<Ref<ISimCommand>>(const CardModel& card, const CardSpaceModel& space)> Cheat;

private:
    Ref<ISimCommand> CreateDaubCommand(const CardModel& card, const CardSpaceModel& space, bool isUser);
    void OnDaubedSpace(const DaubedSpaceEvent& daub);
    Task<> AnimateDaub(DaubedSpaceEvent daub);
    void FinishDaub(const DaubedSpaceEvent& animated);
    void OnPowerupPlaceNextDaub(const PowerupDaubSourceParam& param);
    void OnPowerupPlaceDaubs(const PowerupDaubSourceParam& param);
    void PlaceDaubs(const PowerupDaubSource& source, size_t max = SIZE_MAX);

    const Ref<RoomPowerups> _powerups;
    const Ref<HiddenItems> _items;
    LCGRandom _random;                           // for animations only
    std::vector<DaubedSpaceEvent> _pendingDaubs; // daubs whose animation hasn't ended
    std::vector<DaubedSpaceEvent> _heldDaubs;    // pending daubs that are waiting for a powerup's animation
};

} // namespace Brackwen::Client
