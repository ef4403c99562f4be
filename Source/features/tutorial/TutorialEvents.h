#pragma once
// Events that the screens publish on the presentation domain, so that steps of the tutorial can wait for them.
// TutorialTriggers.cpp defines the names by which the content refers to these and all other events.
#include "game/tutorial/FTUEContext.h"

namespace Brackwen::Client {

struct FTUEHiddenEvent {}; // everything that the tutorial showed has been hidden

struct CameraReadyEvent {}; // the player can see the city and begin to play
struct ClubZidorShownEvent {};
struct TermsOfServiceDisplayedEvent {};
struct TermsOfServiceAcceptedEvent {};
struct AdventureActivatedEvent {
    Ref<Sim::Adventures::Adventure> Adventure;
};
struct GachaPresentationCompletedEvent {};
struct FTUENamedEvent {
    FTUEContext::EventName Name = FTUEContext::EventName::None;
};

} // namespace Brackwen::Client
