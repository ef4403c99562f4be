#pragma once
// Reports the player's choices before a round to the simulation.
#include "features/prebingo/PrebingoServices.h"
#include "game/MetaSimulation.h"
#include "screens/frame/CommandDispatcher.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class ZidorChoices final : public Object, public IZidorChoices {
public:
    static void Describe(DescriptionOf<ZidorChoices>& type);

    Task<> ReportRoom(Ref<ProtoZidorRoom> room) override; // does nothing if `room` is already the last selected room
    Task<> ReportCards(SelectedZidorCards cards) override;
    Task<> ReportUnaffordableBet() override;
    bool FTUEComplete() const override { return _player->Sim()->FTUEComplete(); }

private:
    Ref<ISimulationProvider<MetaSimulation>> _player;
    Ref<DeferredClient::CommandDispatcher> _commandDispatcher;
};

} // namespace Brackwen::Client
