#pragma once
// A milestone on a graph, with its reward and whether the player has reached it. "view_potential_loot" opens a preview
// of the reward, unless the cell already shows the entire reward.
//
//     Cells->Add(New<MilestoneGraphCellModel>(services, MilestoneGraphCellModel::Cell{.Index = 2, .Loot = milestone->Loot}));
//     actions->TryTriggerAction("reach_milestone_play_timeline", 2);         // plays the timeline of cell 2
#include "engine/animation/TimelinePlayer.h"
#include "features/MetaServices.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "screens/binding/Models.h"
#include "screens/binding/lists/ArrayBinders.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class MilestoneGraphCellModel final : public NamedModelCollection, public IMilestoneCell {
public:
    struct Cell {
        int32_t Index = -1; // -1 is the start of the graph
        bool IsReached = false, IsCentered = false;
        Dictionary<std::string, std::string> Images = {};
        Ref<LootTable<ILootTableContext>> Loot = {}; // null if the milestone has no reward
    };

    MilestoneGraphCellModel(const MetaServices& services, const Cell& cell);
    static void Describe(DescriptionOf<MilestoneGraphCellModel>& type);

    void OnSetMilestonePositions(const Vector2<float>& position) override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<BoolModel> IsStartHereMilestone, IsRewardedMilestone, IsMilestoneReached, Centered;
    Own<IntModel> MilestoneIndex;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<Vector2Model> MilestonePosition;
    std::function<void(const Vector2<float>&)> OnSetStartPositionAfterFinishedFetchingData;

private:
    void ShowLoot() const;

    const MetaServices _services;
    const Ref<LootTable<ILootTableContext>> _loot;
};

// Plays a timeline when the player reaches the milestone. This component is part of the cell's template.
class MilestoneGraphCellPanel final : public Component {
public:
    static void Describe(DescriptionOf<MilestoneGraphCellPanel>& type);

    Handle<Engine::TimelinePlayer> reachMilestoneTimeline;
    int32_t milestoneIndex = 0;

    void Start() override;

private:
    void OnReached(int32_t index);

    Ref<UIActionRegistry> _uiActionReg;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
