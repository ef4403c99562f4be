#pragma once
// The base of all pages of the store: a list that is emptied before a page fills it.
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
    void Clear(); // also scrolls to the top
    static SceneObject& Make(const Ref<SceneObject>& piece, SceneObject& parent);
    AwardsStoreViewManager& Store() const;
};

} // namespace Orvenna
