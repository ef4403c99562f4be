#pragma once
// A tab of the quests screen, such as daily or weekly quests. Its progress bar shows how many of the quests are
// complete. Prizes are placed along the bar.
//
//     {"type": "ButtonControl", "DataKey": ".", "Result": "DataAction", "ActionName": "claim_quest_progress_award"}
#include "features/MetaServices.h"
#include "game/quests/QuestSlot.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class QuestPrizeModel final : public NamedModelCollection {
public:
    using Proto = Ref<ProtoQuestProgressReward>;
    using QuestSlot = QuestSlot;

    // Epic prizes can't be claimed yet.
    QuestPrizeModel(const Proto& proto, const Ref<QuestSlot>& slot, float progress, bool isEpic,
                    const MetaServices& services);
    static void Describe(DescriptionOf<QuestPrizeModel>& type);
    bool IsLike(const QuestPrizeModel& other) const; // whether both show the same prize in the same state
    // "claim_quest_progress_award" claims the prize. "preview_daily_weekly_quest_loot" shows its contents.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<SpriteModel> Icon, ClaimedIcon;
    Own<FloatModel> PercentToUnlock; // required progress, from 0 to 1
    Own<BoolModel> ReadyToUnlock, IsUnlocked, IsTopAward, IsClaimed;
    Own<Client::LootVomitModel> LootVomitData;

private:
    Task<> Claim();
    void Preview();

    const Proto _proto;
    const Ref<QuestSlot> _questSlot;
    const MetaServices _services;
};

class QuestCategoryModel final : public NamedModelCollection {
public:
    using QuestSlot = QuestSlot;
    using Category = Sim::Proto::eQuestCategory;

    explicit QuestCategoryModel(const MetaServices& services, const Ref<QuestSlot>& slot = {});
    static void Describe(DescriptionOf<QuestCategoryModel>& type);

    void Show(const Ref<QuestSlot>& slot); // replaces the previous slot
    void ShowLocked();                     // for a category that the player hasn't unlocked yet
    void UpdatePrizeProgress();
    const Ref<QuestSlot>& Slot() const noexcept { return _questSlot; }
    Category GetCategory() const { return _questSlot ? _questSlot->Proto()->Category : Category::None; }

    Own<StringModel> Name, Title, SlotCompleteText;
    Own<BoolModel> Selected;
    Own<BoundedNumberModel> PrizeProgress{0, 0, 0};
    Own<StringModel> PrizeCount;              // such as "2 / 3"
    Own<ArrayModel> NormalPrizes, EpicPrizes; // QuestPrizeModels
    Own<BoolModel> HasPrizes;

private:
    const MetaServices _services;
    Ref<QuestSlot> _questSlot; // may be null
};

} // namespace Brackwen::Client
