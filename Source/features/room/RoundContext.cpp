#include "features/room/RoundContext.h"

#include "runtime/tasks/Delay.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Client {

void RoundContext::Describe(DescriptionOf<RoundContext>& type) {
    using Self = RoundContext;
    type.Base<Object>();
    type.Injects(&Self::Actions, &Self::Commands, &Self::Service, &Self::Rounds, &Self::Player, &Self::Content,
                 &Self::Sequencer, &Self::Clock, &Self::Preferences, &Self::Audio, &Self::Panels)
        .InjectsIfThere(&Self::UI, &Self::ConnectivityDialogs, &Self::People, &Self::RateUs, &Self::Exceptions,
                        &Self::Config);
}

Ref<ZidorRoomSim> RoundContext::Room() const {
    const auto sim = Sim();
    return sim ? sim->RoomSim() : nullptr;
}

Task<bool> RoundContext::CheckAndDispatchAsync(Ref<ISimCommand> command) {
    co_await ZidorGameConnection->CheckConnection();
    // Tapping something unavailable, or tapping twice, is not an error, so nothing is logged.
    co_return co_await Commands->CheckAndDispatchAsync(std::move(command), NullFailedPreconditionHandler::Singleton());
}

Task<bool> RoundContext::WaitUntil(std::function<bool()> isOver, TimeSpan limit) const {
    const Task<> tooLong = Sequencer->ScaledDelay(limit); // in game time, which stops while the phone sleeps
    while (!isOver()) {
        if (tooLong.HasEnded()) co_return false;
        co_await Yield();
    }
    co_return true;
}

} // namespace Brackwen::Client
