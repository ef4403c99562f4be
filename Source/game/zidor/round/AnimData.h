#pragma once
// When and from where the client shows a daub that a powerup made. The simulation only works it out.
#include "core/vectors/Vector2.h"
#include "game/zidor/Names.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Sim::Proto {
class ProtoPowerup;
}

namespace Vintrel::Sim::ZidorSim {

using GridStep = Qz::Core::Math::Vector2<int32_t>; // steps in columns and rows

struct AnimData {
    Ref<ProtoPowerup> PowerupData;
    float DelayAnimTime = 0; // in seconds
    float TimeToEnd = 0;
    GridStep Direction;           // to the next space that is daubed
    GridStep SecondTimeDirection; // for another powerup that begins at the same space
    std::vector<GridStep> ListDirections;

    std::string ToString() const;
    static void Describe(DescriptionOf<AnimData>& type);
};

} // namespace Vintrel::Sim::ZidorSim
