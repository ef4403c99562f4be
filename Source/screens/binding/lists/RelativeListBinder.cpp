#include "screens/binding/lists/RelativeListBinder.h"

namespace Brackwen::Client {

void RelativeListBinder::Describe(DescriptionOf<RelativeListBinder>& type) {
    type.Base<SmartBinder<ArrayModel>>();
    type.Field("OnPopulateComplete", &RelativeListBinder::OnPopulateComplete);
}

void RelativeListBinder::ClearAndPopulate() {
    Clear();
    Populate();
    Invoke(OnPopulateComplete);
}

DataKeyRoot RelativeListBinder::KeyOf(int32_t element) const {
    DataKeyRoot key(DataKey.Segments);
    key.IsRelative = DataKey.IsRelative;
    key.Segments.push_back({.IsInArray = true, .InitialIndex = element});
    return key;
}

void RelativeListBinder::BindElementTo(int32_t element, const SceneObject& object) const {
    if (auto* container = object.Get<RelativeBindingContainer>())
        container->ShowElement(DataContext()->At(element), KeyOf(element));
}

} // namespace Brackwen::Client
