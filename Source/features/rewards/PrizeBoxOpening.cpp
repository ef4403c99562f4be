#include "features/rewards/PrizeBoxOpening.h"

#include "features/rewards/PrizeBoxRewardsDataProvider.h"
#include "features/rewards/RewardFlights.h"
#include "game/loot/LootContainers.h"
#include "game/loot/PrizeBoxes.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

namespace {

// Says whether the player has collected the rewards. If not, their dialog has closed with the page below it. Only the
// dialog keeps this, so the wait also ends if that couldn't open, or was dropped while it made room for another one.
class RewardsClosed final : public Object {
public:
    explicit RewardsClosed(const Ref<UIActionRegistry>& actions) {
        _actions.On(actions, "simple_rewards_close", this, [](RewardsClosed& self) { self.End(true); });
    }
    ~RewardsClosed() override { End(false); }
    void End(bool areCollected) { _areCollected.TrySetResult(areCollected); }
    Task<bool> AreCollected() const { return _areCollected.GetTask(); }

private:
    ActionSubscriber _actions;
    TaskCompletionSource<bool> _areCollected;
};

// Returns false if it can't be shown.
bool ShowBox(const MetaServices& services, const Ref<Sim::Proto::ProtoPrizeBox>& box,
             const std::vector<GeneratedLoot>& loot, int32_t number, int32_t total, int32_t milestoneIndex,
             const std::string& econSource, std::function<void(BrackwenStackedPanel&)> prepare) {
    if (!box->RewardsTemplate.empty())
        return ShowPrizeBoxRewards(services, loot, econSource, box, milestoneIndex, std::move(prepare));
    const auto intent = New<SimpleRewardsIntent>();
    intent->Loot = loot;
    intent->PrizeBoxNumber = number;
    intent->PrizeBoxTotal = total;
    intent->MilestoneIndex = milestoneIndex;
    intent->EconSource = econSource;
    return services.Panels().ActivatePanel(
               "SimpleRewardsDialog", UILayerId::CelebrationLayer, {{&TypeOf<SimpleRewardsDataProvider>(), intent}},
               StackInsertPosition::Active, std::move(prepare)) != BrackwenStackPanelManager::cNotOpened;
}

} // namespace

Ref<Object> HoldPopups(UIActionRegistry& actions) {
    struct Holder final : Object {};
    const Ref<Object> holder = New<Holder>();
    actions.TryTriggerAction("hold_popups", holder);
    return holder;
}

Task<> OpenPrizeBoxes(MetaServices services, PrizeBoxes boxes, int32_t milestoneIndex, std::string econSource) {
    const Ref<Object> during = HoldPopups(*services.Actions);
    services.Actions->TryTriggerAction("simple_rewards_close", true); // closes the dialog in which they were won
    for (const auto& [box, count] : boxes)
        for (int32_t number = 1; number <= count; ++number) {
            const auto open = New<AwardPrizeBoxCmd>();
            open->prizeBox = box;
            open->MilestoneIndex = milestoneIndex;
            open->EconSource = econSource;
            const std::vector<GeneratedLoot> loot = co_await DispatchForLoot(services, open);
            if (loot.empty()) continue; // nothing to show, and nobody would close it

            auto closed = New<RewardsClosed>(services.Actions);
            const Task<bool> areCollected = closed->AreCollected();
            const bool isShown = ShowBox(services, box, loot, number, count, milestoneIndex, econSource,
                                         [closed = std::move(closed)](BrackwenStackedPanel& dialog) {
                                             dialog.CloseAction = [closed] { closed->End(false); };
                                         });
            if (isShown && !co_await areCollected) { // the player is elsewhere, and opens the others later
                co_await Yield();                    // until the dialog's layer has forgotten it
                co_return;
            }
            co_await services.Sequencer->ScaledDelay(250);
        }
}

void ForgetPendingBoxes(const MetaServices& services, const std::vector<GeneratedLoot>& loot) {
    const auto isBox = [](const GeneratedLoot& each) { return each.Type == LootType::PrizeBox; };
    const auto hasOnlyBoxes = [&](const auto& chest) { return std::ranges::all_of(chest, isBox); };
    // The player hasn't seen yet what is in the other chests.
    if (std::ranges::any_of(loot, isBox) && std::ranges::all_of(services.Player->PendingLootContainers, hasOnlyBoxes))
        services.Commands->Dispatch(New<ClearPendingLootContainersCmd>());
}

} // namespace Brackwen::Client
