#include "features/events/EventTrack.h"

#include "features/ContentFields.h"
#include "features/hud/ResourceDialogs.h"
#include "game/quests/StickerBook.h"
#include "screens/ui/ColorUtils.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ProgressRewardModel, NamedModelCollection, HasPrize, Centered, Claimed, Claiming, ImageFields)
QZ_SCREEN_DATA(ProgressGroupModel, NamedModelCollection, ProgressRewards, GroupColor)

ProgressRewardModel::ProgressRewardModel(const MetaServices& services, const Event& event,
                                         const Ref<EventProgressLevel>& level)
    : HasPrize(static_cast<bool>(level)), _services(services), _event(event), _level(level) {
    if (_level) ShowFields(_level->ImageFields, *ImageFields);
    ShowProgress();
}

void ProgressRewardModel::ShowProgress() {
    Claimed->Set(!_level || _event->CurrentRewardsTrackNodeIndex() >= _level->ProgressIndex);
    Claiming->Set(false);
}

bool ProgressRewardModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    const auto collection = _level ? _level->Collection.Proto() : nullptr;
    if (actionName != "view_potential_loot" || !collection)
        return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    const auto rewards = New<MultiResourceDialogIntent>();
    rewards->PotentialLoot =
        Sim::PreviewLoot(*collection->Loot, _services.Player->StickerBook()->LootContextOf(*collection));
    _services.Panels().Open<MultiResourceDataProvider>(rewards);
    return true;
}

EventTrack::EventTrack(const MetaServices& services, const Ref<Sim::Meta::ScheduledEvent>& event) {
    const auto& levels = event->Proto()->Progression;
    if (levels.empty()) return;
    const auto count = static_cast<int32_t>(levels.size()), lastGroup = levels.back()->GroupIndex;
    const auto collection = event->CurrentStickerCollection();
    const bool isAtEnd = collection && collection->Repeatable;
    _first = isAtEnd ? count - 2 : -1;
    _last = isAtEnd ? count - 1 : count - 2;
    _nodes.resize(levels.size() + 1);
    bool isColored = false;
    for (const Ref<EventProgressLevel>& level : levels) {
        if ((level->GroupIndex == lastGroup) != isAtEnd) continue;
        const auto index = static_cast<size_t>(level->ProgressIndex);
        if (_groups.empty() || levels[index - 1]->GroupIndex != level->GroupIndex) {
            _groups.push_back(New<ProgressGroupModel>());
            isColored = false;
            const auto beginning = New<ProgressRewardModel>(services, event, nullptr);
            _groups.back()->ProgressRewards->Add(beginning);
            if (!_nodes[index]) _nodes[index] = beginning;
        }
        const auto node = New<ProgressRewardModel>(services, event, level);
        _groups.back()->ProgressRewards->Add(node);
        _nodes[index + 1] = node;
        if (level->GroupColor && !std::exchange(isColored, true))
            _groups.back()->GroupColor->Set(UI::ColorUtils::ToColor(*level->GroupColor));
    }
}

float EventTrack::MarkerPositionAt(float level) const {
    if (_first == _last) return 0;
    return std::clamp((level - static_cast<float>(_first)) / static_cast<float>(_last - _first), 0.0f, 1.0f);
}

EventTrack::Node EventTrack::NodeOf(int32_t level) const {
    const auto index = static_cast<size_t>(level + 1);
    return index < _nodes.size() ? _nodes[index] : nullptr;
}

void EventTrack::Center(std::initializer_list<int32_t> levels) const {
    for (const int32_t level : levels)
        if (const Node node = NodeOf(level)) node->Centered->Set(true);
}

void EventTrack::ShowProgress() const {
    for (const Node& node : _nodes)
        if (node) node->ShowProgress();
}

} // namespace Brackwen::Client
