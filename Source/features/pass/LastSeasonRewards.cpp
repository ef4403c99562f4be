#include "features/pass/LastSeasonRewards.h"

#include "features/rewards/CombinedLoot.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/loot/PrizeBoxes.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Client {

Task<> LastSeasonRewards::Check() {
    if (_pass) _claims = co_await _pass->FindUnclaimedRewards();
}

// Completes when the player has closed the dialog.
static Task<> ShowLoot(const MetaServices& services, const std::vector<GeneratedLoot>& loot) {
    const TaskCompletionSource<> closed;
    const auto rewards = New<SimpleRewardsIntent>();
    rewards->Loot = CombineLoot(loot);
    const int32_t dialog = services.Panels().ActivatePanel(
        "SeasonPass/LastSeason", UILayerId::LocalPopupLayer6, {{&TypeOf<SimpleRewardsDataProvider>(), rewards}},
        StackInsertPosition::Active,
        [closed](BrackwenStackedPanel& panel) { panel.CloseAction = [closed] { closed.TrySetResult(); }; });
    return dialog == BrackwenStackPanelManager::cNotOpened ? CompletedTask() : closed.GetTask();
}

Task<> LastSeasonRewards::Show(std::function<bool()> isInRound) {
    const MetaServices services = _services;
    std::vector<GeneratedLoot> loot;
    for (const Ref<ISimCommand>& claim : std::exchange(_claims, {})) {
        const Task<bool> claimed = DispatchForLoot(services, claim, loot);
        co_await claimed.End();
        if (claimed.HasFailed()) // retried the next time the game starts
            QzLogger::LogWarning("zidor_pass", "A gift can't be claimed: {0}", MessageOf(claimed.Failure()));
    }
    while (isInRound()) co_await Yield();
    PrizeBoxes boxes;
    std::erase_if(loot, [&](const GeneratedLoot& gift) {
        const auto box = gift.ProtoAs<Sim::Proto::ProtoPrizeBox>();
        if (box) boxes[box] += gift.WholeAmount();
        return static_cast<bool>(box);
    });
    if (!loot.empty()) co_await ShowLoot(services, loot);
    if (!boxes.IsEmpty()) co_await OpenPrizeBoxes(services, boxes, -1, "");
    co_await Yield();
    services.Actions->TryTriggerAction("popup_done");
}

} // namespace Brackwen::Client
