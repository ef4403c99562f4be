#pragma once
// Applies DCC/DCCSyncCmd.h: the player's simulation uses the patched content from then on.
#include "BrackwenSim/DCC/DCCSyncCmd.h"
#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/SimCommandHandlerBackedByProto.h"

namespace DCC::Shared {

class DCCSyncSimCommandHandler final : public SimCommandHandlerBackedByProto<MetaSimulation, DCCSyncCmd> {
public:
    using SimCommandHandlerBackedByProto::SimCommandHandlerBackedByProto;

protected:
    void ApplySimConsequences(Context& context) override;
};

} // namespace DCC::Shared
