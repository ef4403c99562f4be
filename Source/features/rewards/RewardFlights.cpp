#include "features/rewards/RewardFlights.h"

#include "core/events/Subscriber.h"
#include "features/awards/AwardItemModel.h"
#include "game/HardCodedProtoIDs.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/loot/LootEvents.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;

Ref<LootVomitData> FlightToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions) {
    return FlightToHUD(loot, actions, LootVomitProvider::GenerateLootVomitData(loot));
}

Ref<LootVomitData> FlightToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions,
                               const Ref<LootVomitData>& flight) {
    if (const auto resource = loot.ProtoAs<ProtoResource>(); resource || loot.Type == LootType::PlayerExperience)
        flight->WhenArrived([actions, resource, seconds = HUDCountSeconds(flight->Quantity)] {
            CreditHUD(*actions, resource, seconds);
        });
    return flight;
}

LootVomitType FlightTypeOf(const GeneratedLoot& loot, LootVomitType otherwise) {
    if (loot.Type != LootType::Resource && loot.Type != LootType::LootContainer) return otherwise;
    switch (loot.Proto.ProtoID()) {
    case Resources::Chips: return LootVomitType::LootShowerChips;
    case Resources::Diamonds: return LootVomitType::LootShowerDiamonds;
    case Resources::Vouchers: return LootVomitType::VoucherSplash;
    case Resources::GoldTickets: return LootVomitType::GoldTicketSplash;
    default: return LootVomitType::ResourceFountainSmall;
    }
}

void UpdateHUDAfterPurchase(const MetaServices& services, const std::vector<GeneratedLoot>& rewards) {
    const auto idOf = [](const GeneratedLoot& loot) { return loot.Proto.ProtoID(); };
    for (const int32_t resource : {Resources::Chips, Resources::Diamonds, Resources::Vouchers, Resources::GoldTickets})
        if (!std::ranges::count(rewards, resource, idOf))
            CreditHUD(*services.Actions, services.Content<ProtoResource>(resource), 1.35f);
}

Task<bool> DispatchForLoot(MetaServices services, Ref<ISimCommand> command, std::vector<GeneratedLoot>& loot,
                           Ref<IFailedPreconditionHandler> failed) {
    const auto events = services.Player->EventDispatcher();
    Subscriber subscriber;
    bool isRunning = false; // true while `command` runs; other commands may run before it
    subscriber.SubscribeGlobal(
        events, [&](const SimCommandStartEvent& started) { isRunning = started.Command == command.Get(); });
    // Replacements for items that the player already has enough of are reported first, so that the main prize of a box
    // remains last.
    subscriber.SubscribeGlobal(events, [&](const ExcessLootGrantedEvent& excess) {
        if (isRunning) loot.insert(loot.end(), excess.ExcessLoot.begin(), excess.ExcessLoot.end());
    });
    subscriber.SubscribeGlobal(events, [&](const LootGrantedEvent& granted) {
        if (isRunning) loot.insert(loot.end(), granted.ClaimedLoot.begin(), granted.ClaimedLoot.end());
    });
    co_return co_await services.Commands->CheckAndDispatchAsync(command, failed);
}

Task<std::vector<GeneratedLoot>> DispatchForLoot(MetaServices services, Ref<ISimCommand> command,
                                                 Ref<IFailedPreconditionHandler> failed) {
    std::vector<GeneratedLoot> captured;
    co_await DispatchForLoot(services, command, captured, failed);
    co_return captured;
}

} // namespace Brackwen::Client
