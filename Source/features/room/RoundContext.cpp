#include "features/room/RoundContext.h"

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
    // Failed preconditions aren't logged, because it isn't an error to tap twice or to tap something unavailable.
    co_return co_await Commands->CheckAndDispatchAsync(std::move(command), NullFailedPreconditionHandler::Singleton());
}

Task<bool> RoundContext::WaitUntil(std::function<bool()> isOver, TimeSpan limit) const {
    const Task<> timeout = Sequencer->ScaledDelay(limit); // game time stops while the phone sleeps
    while (!isOver()) {
        if (timeout.HasEnded()) co_return false;
        co_await Yield();
    }
    co_return true;
}

} // namespace Brackwen::Client
