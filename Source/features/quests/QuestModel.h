#pragma once
// One of the player's quests, as screens show it: what to do, the progress, and the rewards.
//
//     Quests->Add(New<QuestModel>(quest, services));
//
// Buttons in its row send actions such as "claim_quest" to the model, which triggers them with a ProtoQuestParam.
// Actions sent to ".self" are triggered with the model itself. "nav" opens the map if the quest is for a casino on it.
#include "core/events/Subscriber.h"
#include "features/MetaServices.h"
#include "features/TapTips.h"
#include "game/quests/QuestBase.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class QuestModel final : public NamedModelCollection, public IExplained {
public:
    using QuestBase = QuestBase;

    QuestModel(const Ref<QuestBase>& quest, const MetaServices& services);
    static void Describe(DescriptionOf<QuestModel>& type);

    void RefreshModelData();
    void OnRemove() override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    TapTip Explain() const override;

    const Ref<QuestBase> Quest;

    Own<IntModel> _id;
    Own<StringModel> _questProtoName, _ftueTarget, _questName, _questTitle, _questDescription;
    Own<SpriteModel> _questIcon;
    Own<BoundedNumberModel> _questProgress{0, 0, 0};
    Own<StringModel> _questProgressLabel;
    Own<BoolModel> _stateReadyToCollect;
    Ref<TimerModel> _questTimeRemaining; // until the end of its live event
    Own<BoolModel> _showQuestTime;       // whether the quest belongs to a live event
    Own<ArrayModel> _rewardIcons;        // PotentialLootItemDatas, no more than two
    Own<Client::LootVomitModel> LootVomitData;
    Ref<ActionHandlingModel<WeakRef<QuestModel>>> self;

private:
    static constexpr size_t cMaxRewards = 2;

    const MetaServices _services;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
