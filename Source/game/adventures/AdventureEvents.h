#pragma once
// Events of adventures and adventure points. The sender is the adventure or the adventure point.
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Adventures {

class Adventure;
class AdventurePoint;

struct AdventureActivatedEvent { // only published if the adventure's requirements are met at its start time
    Ref<Adventures::Adventure> Adventure;
};
struct AdventureUnlockedEvent {
    Ref<Adventures::Adventure> Adventure;
};
struct AdventureCompletedEvent {
    Ref<Adventures::Adventure> Adventure;
};
struct AdventureExpiredEvent {
    Ref<Adventures::Adventure> Adventure;
};
struct AdventureRewardsClaimedEvent {
    Ref<Adventures::Adventure> Adventure;
    std::vector<GeneratedLoot> Loot; // the rewards that the player received
};
struct AdventurePointUnlockedEvent {
    Ref<AdventurePoint> Point;
    static void Describe(DescriptionOf<AdventurePointUnlockedEvent>& type); // used in conditions of offers
};
struct AdventurePointCompletedEvent {
    Ref<AdventurePoint> Point;
};
struct AdventurePointStarsUpdatedEvent {
    Ref<AdventurePoint> Point;
    int32_t PreviousStars = 0;
    static void Describe(DescriptionOf<AdventurePointStarsUpdatedEvent>& type);
};

} // namespace Brackwen::Sim::Adventures
