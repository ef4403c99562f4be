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
    // A player who taps something unavailable, or taps twice, has done nothing that should be logged.
    co_return co_await Commands->CheckAndDispatchAsync(std::move(command), NullFailedPreconditionHandler::Singleton());
}

Task<bool> RoundContext::WaitUntil(std::function<bool()> isOver, TimeSpan limit) const {
    const Task<> tooLong = Sequencer->ScaledDelay(limit); // while the phone sleeps, nothing gets ready
    while (!isOver()) {
        if (tooLong.HasEnded()) co_return false;
        co_await Yield();
    }
    co_return true;
}

} // namespace Brackwen::Client
