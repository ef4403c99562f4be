#include "client/features/rewards/RewardFlights.h"

#include "client/features/awards/AwardItemModel.h"
#include "client/ui/effects/LootVomitProvider.h"
#include "core/events/Subscriber.h"
#include "game/loot/LootEvents.h"

namespace Brackwen::Client {

Ref<LootVomitData> FlyToHUD(const Sim::GeneratedLoot& loot, const Ref<IUIActionRegistry>& actions) {
    const Ref<LootVomitData> flight = LootVomitProvider::GenerateLootVomitData(loot);
    if (const auto resource = loot.ProtoAs<Sim::Proto::ProtoResource>())
        flight->OnFirstReachDestination.Add([actions, resource, seconds = HUDCountSeconds(flight->Quantity)] {
            CreditHUD(*actions, resource, seconds);
        });
    return flight;
}

Task<std::vector<Sim::GeneratedLoot>> DispatchForLoot(MetaServices services, Ref<ISimCommand> command,
                                                      Ref<IFailedPreconditionHandler> failed) {
    std::vector<Sim::GeneratedLoot> captured;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(
        services.Player->EventDispatcher(), [&captured](const Sim::Meta::LootGrantedEvent& granted) {
            captured.insert(captured.end(), granted.ClaimedLoot.begin(), granted.ClaimedLoot.end());
        });
    co_await services.Commands->CheckAndDispatchAsync(command, failed);
    co_return captured;
}

} // namespace Brackwen::Client
