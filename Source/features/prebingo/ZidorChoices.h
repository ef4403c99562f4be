#pragma once
// Tells the player's simulation what the player chooses on the way to a round.
#include "features/prebingo/PrebingoServices.h"
#include "game/MetaSimulation.h"
#include "screens/frame/CommandDispatcher.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class ZidorChoices final : public Object, public IZidorChoices {
public:
    static void Describe(DescriptionOf<ZidorChoices>& type);

    Task<> RoomSelected(Ref<ProtoZidorRoom> room) override; // does nothing if it is the same room as last time
    Task<> CardsSelected(SelectedZidorCards cards) override;
    Task<> PreviousBetTooHigh() override;
    bool FTUEComplete() const override { return _player->Sim()->FTUEComplete(); }

private:
    Ref<ISimulationProvider<MetaSimulation>> _player;
    Ref<DeferredClient::CommandDispatcher> _commandDispatcher;
};

} // namespace Brackwen::Client
