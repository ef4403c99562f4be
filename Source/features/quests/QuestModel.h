#pragma once
// Display data for one of the player's quests: the description, progress and rewards.
//
//     Quests->Add(New<QuestModel>(quest, services));
//
// Buttons send actions such as "claim_quest" to the model. The model triggers them with a ProtoQuestParam. Actions sent
// to ".self" are triggered with the model as the parameter. "nav" opens the map if the quest belongs to a casino on the
// map.
#include "core/events/Subscriber.h"
#include "features/MetaServices.h"
#include "features/TapTips.h"
#include "game/quests/QuestBase.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class QuestModel final : public NamedModelCollection, public IHasTapTip {
public:
    using QuestBase = QuestBase;

    QuestModel(const Ref<QuestBase>& quest, const MetaServices& services);
    static void Describe(DescriptionOf<QuestModel>& type);

    void RefreshModelData();
    void OnRemove() override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    TapTip CreateTapTip() const override;

    const Ref<QuestBase> Quest;

    Own<IntModel> _id;
    Own<StringModel> _questProtoName, _ftueTarget, _questName, _questTitle, _questDescription;
    Own<SpriteModel> _questIcon;
    Own<BoundedNumberModel> _questProgress{0, 0, 0};
    Own<StringModel> _questProgressLabel;
    Own<BoolModel> _stateReadyToCollect;
    Ref<TimerModel> _questTimeRemaining; // time until the quest's live event ends
    Own<BoolModel> _showQuestTime;       // whether the quest belongs to a live event
    Own<ArrayModel> _rewardIcons;        // at most two PotentialLootItemData objects
    Own<Client::LootVomitModel> LootVomitData;
    Ref<ActionHandlingModel<WeakRef<QuestModel>>> self;

private:
    static constexpr size_t cMaxRewards = 2;

    const MetaServices _services;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
