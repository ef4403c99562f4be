#include "features/popups/HeldRewards.h"

#include "core/logging/QzLogger.h"
#include "features/awards/ReconnectDataProvider.h"
#include "game/loot/LootContainers.h"
#include "game/loot/RewardsReport.h"
#include "game/player/Player.h"
#include "game/zidor/meta/AwardLoot.h"
#include "session/rounds/RoundResults.h"

namespace Brackwen::Client {

Task<> HeldRewards::Check() {
    return _areThere = RoundResults::HaveAnyArrived(_sharedValues, _services.Player->Player()->QzID());
}

// Also opens the chests among the rewards, because the round that they belong to is no longer known.
Task<std::vector<GeneratedLoot>> HeldRewards::Claim() {
    Forget(); // they are only claimed once
    std::vector<GeneratedLoot> loot;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(_services.Player->EventDispatcher(), [&loot](const RewardsReportGenerated& report) {
        loot.insert(loot.end(), report.AllZidorLoot.begin(), report.AllZidorLoot.end());
    });
    const Task<bool> claimed = _services.Commands->CheckAndDispatchAsync(New<AwardLootCmd>());
    co_await claimed.End();
    subscriber.UnsubscribeAll();
    if (claimed.HasFailed()) // the game tries again on the next startup
        QzLogger::LogWarning("Popups", "The rewards of a round can't be claimed: {0}", MessageOf(claimed.Failure()));
    if (!loot.empty() && !_services.Player->PendingLootContainers.empty()) {
        for (const auto& chest : _services.Player->PendingLootContainers)
            loot.insert(loot.end(), chest.begin(), chest.end());
        co_await _services.Commands->CheckAndDispatchAsync(New<ClearPendingLootContainersCmd>());
    }
    std::erase_if(loot, [](const GeneratedLoot& each) { return each.WholeAmount() <= 0; });
    co_return loot;
}

// Waits until all panels are closed, because messages about rounds that were closed or ended without the player come
// first (GameplaySubstate.h). Also, the tap that collects the rewards would close any other open panel.
Task<> HeldRewards::Show(std::function<bool()> isInRound) {
    const auto intent = New<ReconnectIntent>();
    if (HasRewards()) intent->Loot = co_await Claim();
    do co_await Yield();
    while (isInRound() || _services.Panels().HasAnyActivePanel());
    if (intent->Loot.empty())
        _services.Actions->TryTriggerAction("popup_done");
    else
        _services.Panels().Open<ReconnectDataProvider>(intent);
}

Task<> HeldRewards::ClaimWithoutDialog() {
    if (const Task<> answer = _areThere) co_await answer.End();
    if (!HasRewards()) co_return;
    co_await Claim();
    _services.Actions->TryTriggerAction("update_hud_resources_instant");
}

} // namespace Brackwen::Client
