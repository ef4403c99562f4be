#pragma once
// Hides the items of a single-item room under the spaces of a round's cards. Each card gets a different arrangement; if
// there are too few, the last one is repeated.
#include "game/zidor/cards/SingleCardData.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Vintrel::Sim::ZidorSim::SingleRoomLayoutGenerator {

// One for each of up to four cards.
std::vector<Ref<SingleCardData>> GenerateSingleCardData(int32_t numberCard,
                                                        const ProtoRef<ProtoSingleZidorRoomData>& singleZidorRoomData,
                                                        IRandomNumberGenerator& random,
                                                        const ProtoRef<ProtoZidorCard>& cardProto);

} // namespace Vintrel::Sim::ZidorSim::SingleRoomLayoutGenerator
