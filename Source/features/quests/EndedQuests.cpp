#include "features/quests/EndedQuests.h"

#include "features/rewards/RewardFlights.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestManager.h"

namespace Brackwen::Client {

Task<> ClaimEndedQuests(MetaServices services, std::vector<GeneratedLoot>& loot) {
    const Ref<QuestManager> quests = services.Player->QuestManager();
    const auto& calendar = *services.Player->NewDayEventScheduler();
    const std::pair<eQuestCategory, DateTime> ends[] = {{eQuestCategory::Daily, calendar.NextDayTime()},
                                                        {eQuestCategory::Weekly, calendar.NextWeekTime()}};
    for (const auto& [category, end] : ends) {
        const Ref<QuestSlot> slot = quests->GetQuestSlot(category);
        const auto proto = slot ? slot->Proto() : nullptr;
        if (!proto || services.Player->Now().ToDateTime() <= end) continue;
        for (const QuestData& entry : slot->ActiveQuests())
            if (quests->CanClaim(entry.Quest))
                co_await DispatchForLoot(services, New<ClaimQuestRewardsCmd>(entry.Quest), loot);
        for (const auto& reward : proto->NormalRewards)
            if (slot->CanClaim(reward))
                co_await DispatchForLoot(services, New<ClaimQuestProgressAwardCmd>(slot, reward), loot);
    }
}

} // namespace Brackwen::Client
