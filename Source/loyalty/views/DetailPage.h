#pragma once
// The details page of an award. Awards from the catalogue can be bought, and some of the awards that the player owns
// can be returned.
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/views/StorePage.h"

namespace Orvenna {

class AwardControllerDetail : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardControllerDetail>& type);
    Ref<SceneObject> _awardDetailTemplate, _awardOwnedDetailTemplate;
    Ref<SceneObject> _link, _popout; // templates for the rows below the award: links, and texts that open in a dialog

    void BindAwardDetailView(const Ref<AwardDetail>& award);
    void BindOwnedAwardDetailView(const Ref<AwardOwned>& award);

private:
    SceneObject& MakeAwardDetail(const Ref<SceneObject>& pageTemplate, const AwardDetail& award);
};

} // namespace Orvenna
