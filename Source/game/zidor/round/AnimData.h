#pragma once
// How the client animates a daub that a powerup made: when, and in which direction. The simulation computes this, but
// doesn't use it.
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
    GridStep SecondTimeDirection; // first step of this space's own powerup, if another powerup's path led here
    std::vector<GridStep> ListDirections;

    std::string ToString() const;
    static void Describe(DescriptionOf<AnimData>& type);
};

} // namespace Vintrel::Sim::ZidorSim
