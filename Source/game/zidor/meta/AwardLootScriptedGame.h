#pragma once
// Pays the player's winnings from a scripted round of bingo (ProtoScriptedZidorGame.h). The round is played only on the
// phone, so the server can't verify its results. Therefore, the command pays only resources that the content allows,
// and nothing if the client claims too much.
//
//     const auto award = New<AwardLootScriptedGameCmd>();
//     award->ProtoScriptedGame = game;
//     award->EndOfGameMessage = sim->GetEndOfGameMessageForOffline(sim.Get());
#include "content/ProtoRef.h"
#include "game/commands/SimCommand.h"
#include "game/zidor/Names.h"

namespace Brackwen::Sim::Proto {
class ProtoScriptedZidorGame;
}

namespace Brackwen::Sim::Meta::Commands {

class AwardLootScriptedGameCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<AwardLootScriptedGameCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoScriptedZidorGame> ProtoScriptedGame;
    Ref<Sim::EndOfGameMessage> EndOfGameMessage;
};

} // namespace Brackwen::Sim::Meta::Commands
