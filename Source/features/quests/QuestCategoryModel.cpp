#include "features/quests/QuestCategoryModel.h"

#include "features/hud/ResourceDialogs.h"
#include "features/rewards/GenericLootPreview.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/HardCodedStrings.h"
#include "game/loot/LootPreview.h"
#include "game/loot/PrizeBoxes.h"
#include "game/quests/QuestCommands.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using Sim::Proto::eQuestCategory;

QZ_SCREEN_DATA(QuestPrizeModel, NamedModelCollection, Icon, ClaimedIcon, PercentToUnlock, ReadyToUnlock, IsUnlocked,
               IsTopAward, IsClaimed, LootVomitData)
QZ_SCREEN_DATA(QuestCategoryModel, NamedModelCollection, Name, Title, SlotCompleteText, Selected, PrizeProgress,
               PrizeCount, NormalPrizes, EpicPrizes, HasPrizes)

QuestPrizeModel::QuestPrizeModel(const Proto& proto, const Ref<QuestSlot>& slot, float progress, bool isEpic,
                                 const MetaServices& services)
    : Icon(proto->Icon), ClaimedIcon(proto->ClaimedIcon), PercentToUnlock(proto->RequiredPercentToCollect.ToFloat()),
      IsUnlocked(!isEpic), IsTopAward(!isEpic), IsClaimed(slot->IsClaimed(proto)), _proto(proto), _questSlot(slot),
      _services(services) {
    ReadyToUnlock->Set(!IsClaimed->Value() && IsUnlocked->Value() && progress >= PercentToUnlock->Value());
}

bool QuestPrizeModel::IsLike(const QuestPrizeModel& other) const {
    return _proto == other._proto && _questSlot == other._questSlot && IsClaimed->Value() == other.IsClaimed->Value() &&
           ReadyToUnlock->Value() == other.ReadyToUnlock->Value();
}

bool QuestPrizeModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "claim_quest_progress_award") DeferredClient::ForgetTask(Claim());
    if (actionName == "preview_daily_weekly_quest_loot") Preview();
    return NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

Task<> QuestPrizeModel::Claim() {
    const MetaServices services = _services;
    if (_questSlot->IsClaimed(_proto)) co_return;
    const auto won = New<SimpleRewardsIntent>();
    won->Loot = co_await DispatchForLoot(services, New<ClaimQuestProgressAwardCmd>(_questSlot, _proto));
    if (!_questSlot->IsClaimed(_proto)) co_return;
    IsClaimed->Set(true);
    ReadyToUnlock->Set(false);
    if (!won->Loot.empty())
        services.Panels().ActivatePanel("DailyWeeklyQuestSimpleRewardsDialog", UILayerId::LocalPopupLayer6,
                                        {{&TypeOf<SimpleRewardsDataProvider>(), won}});
    services.Actions->TryTriggerAction("update_pips");
}

// Shows the possible rewards. For a prize box, shows the contents of the box.
void QuestPrizeModel::Preview() {
    const auto content = New<MultiResourceDialogIntent>();
    content->PotentialLoot = Sim::PreviewLoot(*_proto->Rewards, New<LootMetaSimContext>(_services.Player));
    if (!content->PotentialLoot.empty() && content->PotentialLoot.front().lootType == LootType::PrizeBox) {
        const auto box = _services.Content<Sim::Proto::ProtoPrizeBox>(content->PotentialLoot.front().ProtoID);
        return ShowLootPreview(_services, CreatePrizeBoxPreview(_services, *box, ""));
    }
    _services.Panels().Open<MultiResourceDataProvider>(content);
}

QuestCategoryModel::QuestCategoryModel(const MetaServices& services, const Ref<QuestSlot>& slot) : _services(services) {
    if (slot) Show(slot);
}

static int32_t SlotCompleteMessage(eQuestCategory category) {
    switch (category) {
    case eQuestCategory::Daily: return Strings::DailySlotCompletedMessage;
    case eQuestCategory::Weekly: return Strings::WeeklySlotCompletedMessage;
    case eQuestCategory::Achievement: return Strings::AchievementsSlotCompletedMessage;
    case eQuestCategory::Event: return Strings::EventSlotCompletedMessage;
    case eQuestCategory::CasinoAdvancement:
    case eQuestCategory::None: return 0;
    }
    throw ArgumentOutOfRangeException("category");
}

void QuestCategoryModel::Show(const Ref<QuestSlot>& slot) {
    _questSlot = slot;
    const auto proto = slot->Proto();
    Name->Set(TextOf(proto->Category));
    Title->Set(TextOf(proto->Name));
    SlotCompleteText->Set(_services.Text(SlotCompleteMessage(proto->Category)));
    UpdatePrizeProgress();
}

void QuestCategoryModel::ShowLocked() {
    _questSlot = nullptr;
    SlotCompleteText->Set(_services.Text(Strings::LockedFeatureMessage));
    NormalPrizes->Clear();
    EpicPrizes->Clear();
    HasPrizes->Set(false);
}

void QuestCategoryModel::UpdatePrizeProgress() {
    if (!_questSlot) return;
    const auto proto = _questSlot->Proto();
    const int32_t completed = _questSlot->CompletedQuestCount(), required = proto->NumRequiredToComplete;
    PrizeProgress->Max->SetUntyped(required);
    PrizeProgress->Current->SetUntyped(completed);
    // A category can have more quests than its last prize needs.
    PrizeCount->Set(Format("{0} / {1}", std::min(completed, required), required));
    const float progress = static_cast<float>(completed) / static_cast<float>(std::max(required, 1));
    const auto isSame = [](const Ref<ModelBase>& old, const Ref<ModelBase>& prize) {
        return old.Cast<QuestPrizeModel>()->IsLike(*prize.Cast<QuestPrizeModel>());
    };
    // Keeps unchanged prizes, because replacing a prize cancels the player's tap on it. For members of a club, this
    // function runs after each check for chat messages, about twice a second.
    const auto fill = [&](ArrayModel& prizes, const auto& rewards, bool isEpic) {
        ArrayModel::Elements current;
        for (const auto& reward : rewards)
            current.push_back(New<QuestPrizeModel>(reward.Proto(), _questSlot, progress, isEpic, _services));
        if (std::ranges::equal(prizes, current, isSame)) return;
        prizes.Clear();
        prizes.AddRange(current);
    };
    fill(*NormalPrizes, proto->NormalRewards, false);
    fill(*EpicPrizes, proto->EpicRewards, true);
    HasPrizes->Set(NormalPrizes->Count() + EpicPrizes->Count() > 0);
}

} // namespace Brackwen::Client
