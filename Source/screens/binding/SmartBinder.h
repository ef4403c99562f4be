#pragma once
// Shows a model on an element of the screen. A binder says which class of model it wants and what it does with it:
//
//     // LabelBinder.h
//     class LabelBinder final : public SmartBinder<PrimitiveModel> {
//     public:
//         static void Describe(DescriptionOf<LabelBinder>& type);
//     protected:
//         void Apply() override { Owner().Get<Label>()->_text = DataContext()->AsString(); }
//     };
//     // LabelBinder.cpp, and its type in the list that registers them
//     QZ_COMPONENT(LabelBinder, SmartBinder<PrimitiveModel>)
//
//     {"type": "LabelBinder", "DataKey": "Hud.Coins"}          // in a template; ".Name" is relative to the element
//
// Apply() runs when the binder finds its model, and after that once in each frame in which the model changed. The
// binder looks for the model when it starts, if the containers above permit it (BindingContainer.h), and again when
// they permit it later or the key changes; so the data provider must be there first. Elements that send actions are
// SmartControls.
#include "screens/binding/RelativeBindingContainer.h"

namespace Brackwen::Client {

// The base of components that show a model and react to its changes.
class Bindable : public Component {
public:
    static void Describe(DescriptionOf<Bindable>& type);

    const Ref<ModelBase>& Model() const noexcept { return _model; }
    void SetDataSource(const Ref<ModelBase>& model); // null: none

protected:
    virtual void Apply() {} // called when there is a model

    // For binders that need more than Apply(), or treat some properties separately. The name is empty if the model's
    // own value has changed.
    virtual void OnDataContextSet() { Apply(); }
    virtual void PropertyChanged(const std::string& propertyName);
    // Unsubscribes from the model. Binders with further subscriptions end them here, too.
    virtual void RemoveEventFromDataContext(ModelBase& left);

private:
    void OnModelChanged(ModelBase& model, const std::string& propertyName);

    Ref<ModelBase> _model;
};

// A dialog with data of its own. The binders on it look there first, because two dialogs of the same kind may be open.
class IDataOwner {
public:
    virtual ~IDataOwner() = default;
    virtual Ref<ModelBase> FindOwnModel(DataKeyPath key, const Type& wanted) = 0; // null if it isn't among them
};

// Finds the model by its key.
class SmartBinderBase : public Bindable {
public:
    static void Describe(DescriptionOf<SmartBinderBase>& type);

    DataKeyRoot DataKey; // after a change call Reorient() and Rebind()

    bool IsBindingPermitted() const noexcept { return _isBindingPermitted; }
    void SetBindingPermitted(bool isPermitted);
    bool IsBindingEnabled() const noexcept { return _isBindingEnabled; }
    void SetBindingEnabled(bool isEnabled);
    void EnableBindings(); // lists call it by name when a cell is ready

    virtual bool IsBound() const { return static_cast<bool>(Model()); }
    void Rebind();   // does nothing unless it is bound
    void Reorient(); // finds its containers again

    void Start() override;
    void Destroyed() override;

protected:
    virtual const Type& WantedModel() const = 0;
    virtual std::vector<DataKeyRoot*> Keys() { return {&DataKey}; } // all keys that may be relative
    virtual void Bind();
    virtual void Unbind() { SetDataSource(nullptr); }
    void UpdateBinding();
    // Finds another model: in the dialog that the binder is on, or else in any provider. Null if the key leads nowhere.
    Ref<ModelBase> FindModel(const DataKeyRoot& key, const Type& wanted) const;

    Ref<IDataProvidingService> DataProviderService;

private:
    bool MayBind() const noexcept { return _isBindingEnabled && _isBindingPermitted; }
    void LeaveContainers();
    void UpdateRelativeBindings();
    void OnBindingPermissionChanged(bool isPermitted);
    void OnRelativeKeyChanged(RelativeBindingContainer& container);

    bool _isBindingPermitted = true, _isBindingEnabled = true, _isOriented = false;
    std::vector<WeakRef<BindingContainer>> _containers; // the nearest first
    RelativeKeys _relativeKeys;
    WeakRef<IDataOwner> _dataOwner; // the nearest one above; may be null
};

template<class T> class SmartBinder : public SmartBinderBase {
public:
    static void Describe(DescriptionOf<SmartBinder>& type) { type.template Base<SmartBinderBase>(); }
    Ref<T> DataContext() const { return Model().template Cast<T>(); }

protected:
    const Type& WantedModel() const override { return TypeOf<T>(); }
};

} // namespace Brackwen::Client
