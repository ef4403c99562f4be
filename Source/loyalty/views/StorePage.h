#pragma once
// The base class of the store's pages. A page clears its list before it adds new content.
//
//     Clear();
//     SceneObject& cell = Make(_awardCell, *_scrollContent);
#include "engine/ui/ScrollView.h"
#include "loyalty/Names.h"

namespace Orvenna {

class AwardsStoreViewManager;

class AwardsViewController : public Component {
public:
    static void Describe(DescriptionOf<AwardsViewController>& type);
    Handle<SceneObject> _scrollContent;
    Handle<ScrollView> _scrollRect;

protected:
    void Clear(); // removes all objects and scrolls to the top
    static SceneObject& Make(const Ref<SceneObject>& objectTemplate, SceneObject& parent);
    AwardsStoreViewManager& Store() const;
};

} // namespace Orvenna
