#include "features/rewards/PrizeBoxOpening.h"

#include "features/rewards/PrizeBoxRewardsDataProvider.h"
#include "features/rewards/RewardFlights.h"
#include "game/loot/LootContainers.h"
#include "game/loot/PrizeBoxes.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

namespace {

// Reports how a prize box dialog was closed. The result is true if the player collected the rewards, and false if the
// dialog was closed together with the page below it. Only the dialog owns this object, so the result is set even if the
// dialog can't open or is removed while another dialog hides it.
class DialogResult final : public Object {
public:
    explicit DialogResult(const Ref<UIActionRegistry>& actions) {
        _actions.On(actions, "simple_rewards_close", this, [](DialogResult& self) { self.SetResult(true); });
    }
    ~DialogResult() override { SetResult(false); }
    void SetResult(bool areCollected) { _areCollected.TrySetResult(areCollected); }
    Task<bool> AreCollected() const { return _areCollected.GetTask(); }

private:
    ActionSubscriber _actions;
    TaskCompletionSource<bool> _areCollected;
};

// Returns false if the dialog can't open.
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
    const Ref<Object> popupHold = HoldPopups(*services.Actions);
    services.Actions->TryTriggerAction("simple_rewards_close", true); // closes the dialog in which the boxes were won
    for (const auto& [box, count] : boxes)
        for (int32_t number = 1; number <= count; ++number) {
            const auto open = New<AwardPrizeBoxCmd>();
            open->prizeBox = box;
            open->MilestoneIndex = milestoneIndex;
            open->EconSource = econSource;
            const std::vector<GeneratedLoot> loot = co_await DispatchForLoot(services, open);
            if (loot.empty()) continue; // an empty dialog would never be closed

            auto result = New<DialogResult>(services.Actions);
            const Task<bool> areCollected = result->AreCollected();
            const bool isShown = ShowBox(services, box, loot, number, count, milestoneIndex, econSource,
                                         [result = std::move(result)](BrackwenStackedPanel& dialog) {
                                             dialog.CloseAction = [result] { result->SetResult(false); };
                                         });
            if (isShown && !co_await areCollected) { // the player has left, and can open the other boxes later
                co_await Yield();                    // gives the layer time to remove the dialog
                co_return;
            }
            co_await services.Sequencer->ScaledDelay(250);
        }
}

void ClearPendingBoxes(const MetaServices& services, const std::vector<GeneratedLoot>& loot) {
    const auto isBox = [](const GeneratedLoot& each) { return each.Type == LootType::PrizeBox; };
    const auto hasOnlyBoxes = [&](const auto& chest) { return std::ranges::all_of(chest, isBox); };
    // Keeps all chests if any of them holds other rewards, because the player hasn't seen those rewards yet.
    if (std::ranges::any_of(loot, isBox) && std::ranges::all_of(services.Player->PendingLootContainers, hasOnlyBoxes))
        services.Commands->Dispatch(New<ClearPendingLootContainersCmd>());
}

} // namespace Brackwen::Client
