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
    int32_t PreviousLevel = 0; // may be several levels below the new level
    static void Describe(DescriptionOf<PlayerLevelUpEvent>& type);
};
struct PlayerLevelUpEventGroup { // groups all events caused by a level-up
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
