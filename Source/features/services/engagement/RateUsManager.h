#pragma once
// Decides when to ask the player for a review: after a success or after many cards in one day, but not again for some
// time. The state is saved with the player (PlayerAppReview).
//
//     reviews->SetAppReviewReadyState("Got Bingotacular");        // marks a good moment to ask
//     reviews->ShowRateUsPopupImmediately();                      // asks if the moment is good and no dialog is open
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
    bool MayAskAgain() const;

    const WeakRef<Container> _services;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<DeferredClient::CommandDispatcher> _commands;
};

} // namespace Brackwen::Client
