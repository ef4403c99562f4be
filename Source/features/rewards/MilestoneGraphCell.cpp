#include "features/rewards/MilestoneGraphCell.h"

#include "features/rewards/GenericLootPreview.h"
#include "game/HardCodedStrings.h"
#include "game/loot/PrizeBoxes.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(MilestoneGraphCellModel, NamedModelCollection, IsStartHereMilestone, IsRewardedMilestone,
               IsMilestoneReached, Centered, MilestoneIndex, ImageFields, MilestonePosition)

MilestoneGraphCellModel::MilestoneGraphCellModel(const MetaServices& services, const Cell& cell)
    : IsStartHereMilestone(cell.Index < 0), IsRewardedMilestone(static_cast<bool>(cell.Loot)),
      IsMilestoneReached(cell.IsReached), Centered(cell.IsCentered), MilestoneIndex(cell.Index), _services(services),
      _loot(cell.Loot) {
    for (const auto& [name, image] : cell.Images) ImageFields->Add(name, New<SpriteModel>(image));
}

void MilestoneGraphCellModel::OnSetMilestonePositions(const Vector2<float>& position) {
    MilestonePosition->Set(position);
    if (OnSetStartPositionAfterFinishedFetchingData) OnSetStartPositionAfterFinishedFetchingData(position);
}

bool MilestoneGraphCellModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "view_potential_loot") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    if (_loot) ShowLoot();
    return true;
}

// Opens a preview if the reward is a prize box or consists of several items. The cell already shows any other reward.
void MilestoneGraphCellModel::ShowLoot() const {
    const auto loot = Sim::PreviewLoot(*_loot, New<LootMetaSimContext>(_services.Player));
    const auto box = !loot.empty() && loot.front().lootType == LootType::PrizeBox
                         ? _services.Resolver->GetOrDefaultByID<Sim::Proto::ProtoPrizeBox>(loot.front().ProtoID)
                         : nullptr;
    if (!box && loot.size() < 2) return;
    Ref<GenericLootPreviewIntent> intent;
    if (box) {
        intent = CreatePrizeBoxPreview(_services, *box, "");
    } else {
        intent = New<GenericLootPreviewIntent>();
        intent->Title = _services.Text(HardCodedProtoIDs::Strings::Rewards);
        intent->Loots = loot;
    }
    intent->CloseAfterClaim = true;
    ShowLootPreview(_services, intent);
}

void MilestoneGraphCellPanel::Describe(DescriptionOf<MilestoneGraphCellPanel>& type) {
    using Self = MilestoneGraphCellPanel;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, reachMilestoneTimeline, milestoneIndex)
    type.Injects(&Self::_uiActionReg);
}

void MilestoneGraphCellPanel::Start() {
    _actions.On(_uiActionReg, "reach_milestone_play_timeline", this, &MilestoneGraphCellPanel::OnReached);
}

void MilestoneGraphCellPanel::OnReached(int32_t index) {
    if (!reachMilestoneTimeline || index != milestoneIndex) return;
    reachMilestoneTimeline->Stop();
    reachMilestoneTimeline->Play();
}

} // namespace Brackwen::Client
