#pragma once
// The track with the levels of a live event, as its page shows it. It consists of groups, with a node where the group
// begins, and one for each level. The last group is the repeating end of the track: it is hidden until the player
// reaches it, and then shown alone.
//
//     {"type": "ArrayTemplateBinder", "DataKey": "ProgressGroups", "_template": "UI/Events/Group"}
//     {"type": "ArrayTemplateBinder", "DataKey": ".ProgressRewards", "_template": "UI/Events/Level"}    // in there
//
// "view_potential_loot" on the node of a level shows what it gives.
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

    void ShowProgress(); // updates it to the player's current progress
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<BoolModel> HasPrize; // false for the node at the start of a group
    Own<BoolModel> Centered; // the page shows the part of the track around it
    Own<BoolModel> Claimed, Claiming;
    Own<DictionaryModel<SpriteModel>> ImageFields;

private:
    const MetaServices _services;
    const Event _event;
    const Ref<EventProgressLevel> _level; // may be null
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
    int32_t First() const noexcept { return _first; } // index of the level before the shown ones; -1 if there is none
    int32_t Last() const noexcept { return _last; }
    float MarkerPositionAt(float level) const; // the marker's place when that level is complete: 0 to 1

    // The node of that level; -1 is the start of the whole track. Null if the node isn't shown.
    Node NodeOf(int32_t level) const;
    void Center(std::initializer_list<int32_t> levels) const;
    void ShowProgress() const; // updates all nodes, and ends the effect of a level that is being claimed

private:
    std::vector<Ref<ProgressGroupModel>> _groups;
    std::vector<Node> _nodes; // the node of level i is at i + 1
    int32_t _first = 0, _last = 0;
};

} // namespace Brackwen::Client
