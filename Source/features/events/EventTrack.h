#pragma once
// The track on a live event's page. It shows the event's levels in groups. Each group has a node for its start and a
// node for each level. The last group is the repeatable end of the track. It is hidden until the player reaches it, and
// then replaces the other groups.
//
//     {"type": "ArrayTemplateBinder", "DataKey": "ProgressGroups", "_template": "UI/Events/Group"}
//     {"type": "ArrayTemplateBinder", "DataKey": ".ProgressRewards", "_template": "UI/Events/Level"}    // in a group
//
// "view_potential_loot" on a level's node shows the level's reward.
#include "features/MetaServices.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/liveevents/ScheduledEvent.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class ProgressRewardModel final : public NamedModelCollection {
public:
    using Event = Ref<Sim::Meta::ScheduledEvent>;

    ProgressRewardModel(const MetaServices& services, const Event& event, const Ref<EventProgressLevel>& level);
    static void Describe(DescriptionOf<ProgressRewardModel>& type);

    void ShowProgress(); // updates Claimed, and resets Claiming
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<BoolModel> HasPrize; // false for the node at the start of a group
    Own<BoolModel> Centered; // whether the page scrolls to this node
    Own<BoolModel> Claimed, Claiming;
    Own<DictionaryModel<SpriteModel>> ImageFields;

private:
    const MetaServices _services;
    const Event _event;
    const Ref<EventProgressLevel> _level; // null for the node at the start of a group
};

class ProgressGroupModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<ProgressGroupModel>& type);

    Own<ArrayModel> ProgressRewards; // ProgressRewardModels
    Own<ColorModel> GroupColor{Color{1, 1, 1, 1}};
};

class EventTrack {
public:
    using Node = Ref<ProgressRewardModel>;

    EventTrack() = default;
    EventTrack(const MetaServices& services, const Ref<Sim::Meta::ScheduledEvent>& event);

    const std::vector<Ref<ProgressGroupModel>>& Groups() const noexcept { return _groups; }
    int32_t First() const noexcept { return _first; } // index of the level before the first shown level, or -1
    int32_t Last() const noexcept { return _last; }
    float MarkerPositionAt(float level) const; // the marker's position after `level`, from 0 to 1

    // Returns the node of a level, or null if the node isn't shown. Level -1 is the start of the whole track.
    Node NodeOf(int32_t level) const;
    void Center(std::initializer_list<int32_t> levels) const;
    void ShowProgress() const; // updates all nodes, and stops the effect on a level that is being claimed

private:
    std::vector<Ref<ProgressGroupModel>> _groups;
    std::vector<Node> _nodes; // the node of level i has the index i + 1
    int32_t _first = 0, _last = 0;
};

} // namespace Brackwen::Client
