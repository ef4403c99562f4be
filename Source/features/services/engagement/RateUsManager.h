#pragma once
// Decides when the player is asked to rate the game: after a success or a day with many cards, and then not again for a
// while. Its state is saved with the player (PlayerAppReview).
//
//     reviews->SetAppReviewReadyState("Got Bingotacular");        // a good moment
//     reviews->ShowRateUsPopupImmediately();                      // asks after a good moment, if no dialog is open
#include "core/injection/Container.h"
#include "features/room/RoomServices.h"
#include "game/MetaSimulation.h"
#include "screens/frame/CommandDispatcher.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class RateUsManager final : public Object, public IRateUsManager {
public:
    explicit RateUsManager(Container& services);

    void AddZidorCardInDay(int32_t cards) override;
    void SetAppReviewReadyState(const std::string& reason) override;
    void ResetAppReviewState() override;
    void ShowRateUsPopupImmediately() override;

private:
    bool HasRested() const; // whether the player may be asked again

    const WeakRef<Container> _services;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<DeferredClient::CommandDispatcher> _commands;
};

} // namespace Brackwen::Client
