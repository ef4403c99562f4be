#include "game/offers/OfferTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/offers/OfferCommands.h"
#include "game/offers/ProtoTacticalOfferTriggerConfig.h"
#include "game/offers/TacticalOffer.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterOfferTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoTacticalOffer>(), &TypeOf<ProtoTacticalOfferTriggerConfig>(),
                                    &TypeOf<Proto::TacticalOfferContext>()});
    OfferTrigger::RegisterContexts();
    SimCommandHandlers::Register({&TypeOf<TriggerOfferCmd>(), &TypeOf<SeenTacticalOfferCmd>(),
                                  &TypeOf<FetchTargetedOffersCmd>(), &TypeOf<ActivateFreeOfferInStoreCmd>(),
                                  &TypeOf<DEBUG_SetTacticalOfferSubscriptionsCmd>()});
}

void RegisterOfferViews(SharedValueViewResolver& views) {
    views.RegisterView<TargetedOffersView>(MetaSharedKeys::TargetedOffers);
}

} // namespace Brackwen::Sim
