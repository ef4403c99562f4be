#include "screens/binding/RelativeBindingContainer.h"

#include "core/injection/Container.h"
#include "engine/ui/Screen.h"

#include <ranges>

namespace Brackwen::Client {

void RelativeBindingContainer::Describe(DescriptionOf<RelativeBindingContainer>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("relativeKey", &RelativeBindingContainer::_relativeKey);
    type.InjectsIfThere(&RelativeBindingContainer::_dataProviderService);
    type.Method("EnableBindings", &RelativeBindingContainer::EnableBindings);
}

void RelativeBindingContainer::SetRelativeKeyPrefix(DataKeyRoot key) {
    _relativeKey = std::move(key);
    SubscribeToArrayModel();
    KeyChanged.Raise(*this);
}

void RelativeBindingContainer::ShowElement(const Ref<ModelBase>& element, DataKeyRoot key) {
    if (_element.Lock() != element) {
        _element = element;
        if (Engine::Screen* screen = Engine::Screen::Find(Owner())) screen->Input.ForgetTaps(Owner());
    }
    SetRelativeKeyPrefix(std::move(key));
}

void RelativeBindingContainer::UpdateIndex(int32_t newIndex) {
    if (_relativeKey.Segments.empty()) return;
    _relativeKey.Segments.back().InitialIndex = newIndex;
    _relativeKey.SetRelativeKeyPrefix(nullptr); // discards the cached full key, because it has the old index
    KeyChanged.Raise(*this);
}

void RelativeBindingContainer::Start() {
    if (IsBindingPermitted()) SubscribeToArrayModel();
}

void RelativeBindingContainer::Destroyed() {
    if (const Ref<ArrayModel> model = FindArrayModel())
        model->UnregisterArrayDataKeyBinder(_relativeKey.Segments.back().InitialIndex, RefTo(this));
}

// The list's key is the container's key without the index at its end. If the key has only one step, it is the list's
// own key.
Ref<ArrayModel> RelativeBindingContainer::FindArrayModel() const {
    // Below another container, a relative key is incomplete, and might match an unrelated list of the same name.
    const SceneObject* parent = _relativeKey.IsRelative ? Owner().Parent() : nullptr;
    if (parent && parent->GetAbove<RelativeBindingContainer>()) return nullptr;
    std::vector<DataKeySegment> segments = _relativeKey.Segments;
    if (segments.empty() || !_dataProviderService) return nullptr;
    if (segments.size() > 1) segments.pop_back();
    return _dataProviderService->TryGetModel(DataKeyRoot(segments).GetFullKey()).As<ArrayModel>();
}

void RelativeBindingContainer::SubscribeToArrayModel() {
    if (const Ref<ArrayModel> model = FindArrayModel())
        model->RegisterArrayDataKeyBinder(_relativeKey.Segments.back().InitialIndex, RefTo(this));
}

void RelativeKeys::Update(const SceneObject& element, const RelativeBindingContainer::ChangeHandler& changed) {
    UnsubscribeFromContainers();
    _changed = changed;
    for (const SceneObject* object = &element; object; object = object->Parent()) {
        auto* container = object->Get<RelativeBindingContainer>();
        if (!container) continue;
        _containers.emplace_back(container);
        if (!container->RelativeKeyPrefix().IsRelative) break;
    }
    std::vector<DataKeySegment> segments;
    for (const auto& container : _containers | std::views::reverse) {
        container->KeyChanged.Add(changed);
        const auto& own = container->RelativeKeyPrefix().Segments;
        segments.insert(segments.end(), own.begin(), own.end());
    }
    _prefix = DataKeyRoot(std::move(segments));
}

void RelativeKeys::UnsubscribeFromContainers() {
    for (const auto& container : _containers)
        if (container) container->KeyChanged.Remove(_changed);
    _containers.clear();
}

} // namespace Brackwen::Client
