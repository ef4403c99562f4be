#pragma once
// The pages for browsing the store. They consist of lanes of awards and lanes of links to other pages.
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/views/StorePage.h"

namespace Orvenna {

// A row of cells. A long row ends with a button that scrolls back to its start.
class AwardsLaneView : public Component {
public:
    static void Describe(DescriptionOf<AwardsLaneView>& type);
    Handle<SceneObject> _scrollContent;
    Handle<ScrollView> _scrollRect;
    Handle<SceneObject> _endCap; // button after the last cell; a child of _scrollContent
    int32_t _requiredChildCount = 5;
    float _returnVelocity = -10;

    void Created() override;
    SceneObject& Add(const Ref<SceneObject>& cell);
    void ShowEndCapIfLong(size_t cellCount); // long means more than _requiredChildCount cells

private:
    void LaneEndCapClicked();
};

class AwardSectionScrollView : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardSectionScrollView>& type);
    Ref<SceneObject> _laneTemplate, _featuredLaneTemplate;
    Ref<SceneObject> _sectionCell, _featuredSectionCell;
    Ref<SceneObject> _awardCell, _featuredAwardCell;
    Ref<SceneObject> _laneHeaderSectionCell; // title above a section's lanes

    void BindSections(const Ref<AwardsLanesResponse>& sections);
    void BindSectionAwards(const Ref<AwardsLanesResponse>& awards);

private:
    AwardsLaneView& MakeLane(const SwimLane& data);
    void MakeAwardsLane(const SwimLane& lane);
    void MakeSectionLane(const SwimLane& lane);
    void MakeAwardCells(AwardsLaneView& lane, const SwimLane& data);
};

} // namespace Orvenna
