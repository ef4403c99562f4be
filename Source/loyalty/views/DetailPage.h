#pragma once
// The page of one award. An award from the catalogue can be bought; one that the player owns may be given back.
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/views/StorePage.h"

namespace Orvenna {

class AwardControllerDetail : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardControllerDetail>& type);
    Ref<SceneObject> _awardDetailTemplate, _awardOwnedDetailTemplate;
    Ref<SceneObject> _link, _popout; // rows below the award: links, and texts that open in a dialog

    void BindAwardDetailView(const Ref<AwardDetail>& award);
    void BindOwnedAwardDetailView(const Ref<AwardOwned>& award);

private:
    SceneObject& MakeAwardDetail(const Ref<SceneObject>& page, const AwardDetail& award);
};

} // namespace Orvenna
