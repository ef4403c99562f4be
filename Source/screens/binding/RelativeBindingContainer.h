#pragma once
// Provides the prefix for the relative keys of all elements below it, so that all elements of a list can use the same
// template.
//
//     row->Get<RelativeBindingContainer>()->SetRelativeKeyPrefix(DataKeyRoot::Parse("Rows[2]"));
//     // a binder below it with the key ".Name" shows "Rows[2].Name"
//
// If a container's own key is relative, it is appended to the key of the next container above it. When the elements of
// a list move, the list updates the indexes in their containers.
#include "screens/EngineNames.h"
#include "screens/binding/BindingContainer.h"
#include "screens/binding/IDataProvidingService.h"
#include "screens/binding/models/ArrayModel.h"

namespace Brackwen::Client {

class RelativeBindingContainer final : public Component, public BindingContainer, public IArrayElementContainer {
public:
    using ChangeHandler = Delegate<void(RelativeBindingContainer&)>;

    RelativeBindingContainer() : BindingContainer(true) {}
    static void Describe(DescriptionOf<RelativeBindingContainer>& type);

    const DataKeyRoot& RelativeKeyPrefix() const noexcept { return _relativeKey; }
    void SetRelativeKeyPrefix(DataKeyRoot key);
    // For lists, which reuse their objects: shows the element with this key. Taps that were meant for the previous
    // element don't affect it.
    void ShowElement(const Ref<ModelBase>& element, DataKeyRoot key);
    EventList<RelativeBindingContainer&> KeyChanged;

    void UpdateIndex(int32_t newIndex) override;
    void EnableBindings() { SetBindingPermitted(true); } // lists call this function by name when a cell is ready

    void Start() override;
    void Destroyed() override;

protected:
    void OnBindingPermitted() override { SubscribeToArrayModel(); }

private:
    Ref<ArrayModel> FindArrayModel() const;
    void SubscribeToArrayModel();

    WeakRef<ModelBase> _element; // the list element that is shown; null outside of lists
    DataKeyRoot _relativeKey;
    Ref<IDataProvidingService> _dataProviderService;
};

// Completes an element's relative keys with the keys of the containers above it, up to the nearest container whose own
// key isn't relative.
//
//     _relativeKeys.Update(Owner(), WeakDelegate(this, &Label::OnRelativeKeyChanged));   // call again in the handler
//     _relativeKeys.Complete(_titleKey);
class RelativeKeys {
public:
    void Update(const SceneObject& element, const RelativeBindingContainer::ChangeHandler& changed);
    void Complete(DataKeyRoot& key) const { key.SetRelativeKeyPrefix(key.IsRelative ? &_prefix : nullptr); }
    void UnsubscribeFromContainers();

private:
    std::vector<Handle<RelativeBindingContainer>> _containers;
    RelativeBindingContainer::ChangeHandler _changed;
    DataKeyRoot _prefix;
};

} // namespace Brackwen::Client
