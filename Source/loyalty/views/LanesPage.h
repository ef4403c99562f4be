#pragma once
// The pages for browsing: lanes of awards, and of links to further pages.
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/views/StorePage.h"

namespace Orvenna {

// A row of cells. A long one ends with a button that leads back to its start.
class AwardsLaneView : public Component {
public:
    static void Describe(DescriptionOf<AwardsLaneView>& type);
    Handle<SceneObject> _scrollContent;
    Handle<ScrollView> _scrollRect;
    Handle<SceneObject> _endCap; // one of the content's children
    int32_t _requiredChildCount = 5;
    float _returnVelocity = -10;

    void Created() override;
    SceneObject& Add(const Ref<SceneObject>& cell);
    void ShowEndCapBehind(size_t items); // only if there are more than _requiredChildCount

private:
    void LaneEndCapClicked();
};

class AwardSectionScrollView : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardSectionScrollView>& type);
    Ref<SceneObject> _laneTemplate, _featuredLaneTemplate;
    Ref<SceneObject> _sectionCell, _featuredSectionCell;
    Ref<SceneObject> _awardCell, _featuredAwardCell;
    Ref<SceneObject> _laneHeaderSectionCell; // the title above a section's lanes

    void BindSections(const Ref<AwardsLanesResponse>& sections);
    void BindSectionAwards(const Ref<AwardsLanesResponse>& awards);

private:
    AwardsLaneView& MakeLane(const SwimLane& data);
    void MakeAwardsLane(const SwimLane& lane);
    void MakeSectionLane(const SwimLane& lane);
    void MakeAwardCells(AwardsLaneView& lane, const SwimLane& data);
};

} // namespace Orvenna
