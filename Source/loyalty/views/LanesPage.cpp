#include "loyalty/views/LanesPage.h"

#include "engine/ui/DescribeComponent.h"
#include "loyalty/elements/StoreButton.h"
#include "loyalty/elements/StoreElement.h"
#include "loyalty/store/ViewManager.h"
#include "runtime/text/Strings.h"

namespace Orvenna {

QZ_COMPONENT(AwardsLaneView, Component, _scrollContent, _scrollRect, _endCap, _requiredChildCount, _returnVelocity)
QZ_COMPONENT(AwardSectionScrollView, AwardsViewController, _laneTemplate, _featuredLaneTemplate, _sectionCell,
             _featuredSectionCell, _awardCell, _featuredAwardCell, _laneHeaderSectionCell)

void AwardsLaneView::Created() {
    OnPress(Owner(), StoreButtonKind::EndCap, {this, &AwardsLaneView::LaneEndCapClicked});
}

SceneObject& AwardsLaneView::Add(const Ref<SceneObject>& cell) {
    SceneObject& added = *cell->Instantiate(_scrollContent.Get());
    if (_endCap) _endCap->SetParent(_scrollContent.Get()); // keeps the end cap after the last cell
    return added;
}

void AwardsLaneView::ShowEndCapIfLong(size_t cellCount) {
    if (_endCap) _endCap->SetActive(std::cmp_greater(cellCount, _requiredChildCount));
}

// Scrolls back to the first cell. The speed is proportional to the distance.
void AwardsLaneView::LaneEndCapClicked() {
    _scrollRect->Velocity = {_scrollContent->Place.position.x * _returnVelocity, 0};
}

void AwardSectionScrollView::BindSections(const Ref<AwardsLanesResponse>& sections) {
    Clear();
    for (const Ref<SwimLane>& lane : sections->Lanes) {
        if (!lane || !lane->Meta || lane->Meta->Type.empty()) continue;
        if (EqualsIgnoringCase(lane->Meta->Type, "awards"))
            MakeAwardsLane(*lane);
        else
            MakeSectionLane(*lane);
    }
}

void AwardSectionScrollView::BindSectionAwards(const Ref<AwardsLanesResponse>& awards) {
    Clear();
    if (awards->Meta && !awards->Meta->Title.empty())
        BindElements(Make(_laneHeaderSectionCell, *_scrollContent), awards->Meta.Get());
    for (const Ref<SwimLane>& lane : awards->Lanes)
        if (lane && lane->Meta) MakeAwardsLane(*lane);
}

AwardsLaneView& AwardSectionScrollView::MakeLane(const SwimLane& data) {
    SceneObject& object = Make(data.Meta->Featured ? _featuredLaneTemplate : _laneTemplate, *_scrollContent);
    BindElements(object, data.Meta.Get());
    AwardsLaneView& lane = *object.Get<AwardsLaneView>();
    lane.ShowEndCapIfLong(std::max(data.Awards.size(), data.Sections.size()));
    return lane;
}

void AwardSectionScrollView::MakeAwardsLane(const SwimLane& lane) {
    if (!lane.Awards.empty()) MakeAwardCells(MakeLane(lane), lane);
}

void AwardSectionScrollView::MakeSectionLane(const SwimLane& data) {
    if (data.Sections.empty()) return;
    AwardsLaneView& lane = MakeLane(data);
    for (const Ref<Section>& section : data.Sections) {
        if (!section) continue;
        SceneObject& cell = lane.Add(data.Meta->Featured ? _featuredSectionCell : _sectionCell);
        BindElements(cell, section.Get());
        OnPress(cell, StoreButtonKind::Select, {&Store(), [section](AwardsStoreViewManager& store) {
                                                    store.SectionClicked(section->Type, section->ID);
                                                }});
    }
    MakeAwardCells(lane, data);
}

void AwardSectionScrollView::MakeAwardCells(AwardsLaneView& lane, const SwimLane& data) {
    for (const Ref<Award>& award : data.Awards) {
        if (!award) continue;
        SceneObject& cell = lane.Add(data.Meta->Featured ? _featuredAwardCell : _awardCell);
        BindElements(cell, award.Get());
        SetInteractable(cell, StoreButtonKind::Buy, award->Quantity != 0);
        OnPress(cell, StoreButtonKind::Select, {&Store(), [award](AwardsStoreViewManager& store) {
                                                    store.LoadView(AwardsView::Details, award->OfferIDString());
                                                }});
        OnPress(cell, StoreButtonKind::Buy, {&Store(), [award](AwardsStoreViewManager& store) {
                                                 store.LoadViewCached(AwardsView::Purchase, award);
                                             }});
    }
}

} // namespace Orvenna
