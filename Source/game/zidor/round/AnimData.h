#pragma once
// The timing and directions of the client's animation for a daub by a powerup. The simulation computes these values,
// but doesn't use them.
#include "core/vectors/Vector2.h"
#include "game/zidor/Names.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Sim::Proto {
class ProtoPowerup;
}

namespace Vintrel::Sim::ZidorSim {

using GridStep = Qz::Core::Math::Vector2<int32_t>; // offset in columns and rows

struct AnimData {
    Ref<ProtoPowerup> PowerupData;
    float DelayAnimTime = 0; // in seconds
    float TimeToEnd = 0;
    GridStep Direction;           // towards the next space to be daubed
    GridStep SecondTimeDirection; // first step of this space's own powerup, if another powerup's path led here
    std::vector<GridStep> ListDirections;

    std::string ToString() const;
    static void Describe(DescriptionOf<AnimData>& type);
};

} // namespace Vintrel::Sim::ZidorSim
