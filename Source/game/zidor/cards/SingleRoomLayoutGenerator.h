#pragma once
// Hides the items of a single-item room under the spaces of a round's cards. Each card has a different layout. If there
// are too few layouts, the last one is repeated.
#include "game/zidor/cards/SingleCardData.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Vintrel::Sim::ZidorSim::SingleRoomLayoutGenerator {

// Returns the hidden items of each card. There can be up to four cards.
std::vector<Ref<SingleCardData>> GenerateSingleCardData(int32_t numberCard,
                                                        const ProtoRef<ProtoSingleZidorRoomData>& singleZidorRoomData,
                                                        IRandomNumberGenerator& random,
                                                        const ProtoRef<ProtoZidorCard>& cardProto);

} // namespace Vintrel::Sim::ZidorSim::SingleRoomLayoutGenerator
