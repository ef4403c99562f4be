#pragma once
// Events about the player, published by the player's simulation.
#include "content/Names.h"
#include "content/ProtoRef.h"

namespace Brackwen::Sim::Proto {
class ProtoPlayerTitleOption;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

enum class NavBarIds : int32_t;
void Describe(DescriptionOf<NavBarIds>& type);

struct PlayerLevelUpEvent {
    int32_t PreviousLevel = 0; // maybe several levels below
    static void Describe(DescriptionOf<PlayerLevelUpEvent>& type);
};
struct PlayerLevelUpEventGroup { // contains all events that a new level brings
    static void Describe(DescriptionOf<PlayerLevelUpEventGroup>& type);
};
struct PlayerNamedEvent {
    std::string Name;
    static void Describe(DescriptionOf<PlayerNamedEvent>& type);
};
struct PlayerTitleChangedEvent {
    ProtoRef<ProtoPlayerTitleOption> PreTitleRef, PostTitleRef;
    static void Describe(DescriptionOf<PlayerTitleChangedEvent>& type);
};
struct PlayerTitleOptionGrantedEvent {
    Ref<ProtoPlayerTitleOption> Proto;
};
struct PlayerPortraitChangedEvent {
    static void Describe(DescriptionOf<PlayerPortraitChangedEvent>& type);
};
struct NavBarUnlockEvent {
    NavBarIds Unlocked;
    static void Describe(DescriptionOf<NavBarUnlockEvent>& type);
};
struct PublishSocialPlayerEvent {
    static void Describe(DescriptionOf<PublishSocialPlayerEvent>& type);
};

} // namespace Brackwen::Sim::Meta
