#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/liveevents/EventCommands.h"
#include "game/liveevents/EventResourceLists.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/liveevents/Notifications.h"
#include "game/liveevents/Popups.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/liveevents/ProtoToaster.h"
#include "game/liveevents/ScheduledEventEffects.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterEventTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<ProtoScheduledEvent>(), &TypeOf<ProtoScheduledEventsType>(), &TypeOf<ProtoEventHUDData>(),
                     &TypeOf<ProtoEventResourceList>(), &TypeOf<ProtoEventResourceAnimList>(),
                     &TypeOf<ProtoNotification>(), &TypeOf<ProtoNotificationPermissionPrompt>(), &TypeOf<ProtoPopup>(),
                     &TypeOf<ProtoPopupManager>(), &TypeOf<ProtoToaster>(), &TypeOf<ScheduledEventContext>()});
    Proto::RegisterScheduledEventEffects();
    Types::Register("BrackwenSim", {&TypeOf<ScheduledEventStartedEvent>(), &TypeOf<ScheduledEventEndedEvent>(),
                                    &TypeOf<ScheduledEventActivatedEvent>(), &TypeOf<ScheduledEventDeactivatedEvent>(),
                                    &TypeOf<ClubZidorResetGameEvent>()});
    SimCommandHandlers::Register({&TypeOf<IncrementPopupViewCountCmd>(), &TypeOf<NewDayStartedCmd>(),
                                  &TypeOf<SeenBoostInfoPageCmd>(), &TypeOf<SeenScheduledEventsEndCmd>(),
                                  &TypeOf<SeenScheduledEventsStartCmd>(), &TypeOf<SeenTownCmd>()});
}

} // namespace Brackwen::Sim
