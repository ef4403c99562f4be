#pragma once
// Events that the screens publish on the presentation domain, so that steps of the tutorial can wait for them.
// TutorialTriggers.cpp has the content's names for these, and for all the other events.
#include "game/tutorial/FTUEContext.h"

namespace Brackwen::Client {

struct FTUEHiddenEvent {}; // the tutorial has hidden what it showed

struct CameraReadyEvent {}; // the player sees the city, and may play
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
