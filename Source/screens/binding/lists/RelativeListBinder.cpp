#include "screens/binding/lists/RelativeListBinder.h"

#include "engine/ui/Screen.h"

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
    auto* container = object.Get<RelativeBindingContainer>();
    if (!container) return;
    const Ref<ModelBase> shown = DataContext()->At(element);
    if (container->Element.Lock() != shown) {
        container->Element = shown;
        if (Engine::Screen* screen = Engine::Screen::Find(object)) screen->Input.ForgetTaps(object);
    }
    container->SetRelativeKeyPrefix(KeyOf(element));
}

} // namespace Brackwen::Client
