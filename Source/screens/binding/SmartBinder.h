#pragma once
// A binder shows a model on an element of the screen. It defines the class of the model and how to apply it to the
// element:
//
//     // LabelBinder.h
//     class LabelBinder final : public SmartBinder<PrimitiveModel> {
//     public:
//         static void Describe(DescriptionOf<LabelBinder>& type);
//     protected:
//         void Apply() override { Owner().Get<Label>()->_text = DataContext()->AsString(); }
//     };
//     // LabelBinder.cpp; the class must also be added to the components of its Feature
//     QZ_COMPONENT(LabelBinder, SmartBinder<PrimitiveModel>)
//
//     {"type": "LabelBinder", "DataKey": "Hud.Coins"}          // in a template; keys such as ".Name" are relative
//
// Apply() is called when the binder finds its model, and then once in each frame in which the model has changed. The
// binder looks for its model as soon as it has started and the containers above it permit binding (BindingContainer.h),
// and again when its key changes. The data provider must exist by then. Elements that send actions are SmartControls.
#include "screens/binding/RelativeBindingContainer.h"

namespace Brackwen::Client {

// The base class of components that show a model and react to its changes.
class Bindable : public Component {
public:
    static void Describe(DescriptionOf<Bindable>& type);

    const Ref<ModelBase>& Model() const noexcept { return _model; }
    void SetDataSource(const Ref<ModelBase>& model); // null removes the current model

protected:
    virtual void Apply() {} // only called if there is a model

    // Override these functions if Apply() isn't enough, for instance to handle some properties separately. The property
    // name is empty if the model's own value has changed.
    virtual void OnDataContextSet() { Apply(); }
    virtual void PropertyChanged(const std::string& propertyName);
    // Removes the binder's event handlers from the previous model. Binders that have added other handlers remove them
    // here, too.
    virtual void RemoveEventFromDataContext(ModelBase& oldModel);

private:
    void OnModelChanged(ModelBase& model, const std::string& propertyName);

    Ref<ModelBase> _model;
};

// A dialog with its own data. The binders in the dialog search this data first, because several dialogs of the same
// kind may be open.
class IDataOwner {
public:
    virtual ~IDataOwner() = default;
    virtual Ref<ModelBase> FindOwnModel(DataKeyPath key, const Type& wanted) = 0; // may return null
};

// The base class of binders. Finds the binder's model by its key.
class SmartBinderBase : public Bindable {
public:
    static void Describe(DescriptionOf<SmartBinderBase>& type);

    DataKeyRoot DataKey; // call Reorient() and Rebind() after changing it

    bool IsBindingPermitted() const noexcept { return _isBindingPermitted; }
    void SetBindingPermitted(bool isPermitted);
    bool IsBindingEnabled() const noexcept { return _isBindingEnabled; }
    void SetBindingEnabled(bool isEnabled);
    void EnableBindings(); // lists call this function by name when a cell is ready

    virtual bool IsBound() const { return static_cast<bool>(Model()); }
    void Rebind();   // does nothing if the binder isn't bound
    void Reorient(); // searches for the containers above the binder again

    void Start() override;
    void Destroyed() override;

protected:
    virtual const Type& WantedModelType() const = 0;
    virtual std::vector<DataKeyRoot*> Keys() { return {&DataKey}; } // all keys that may be relative
    virtual void Bind();
    virtual void Unbind() { SetDataSource(nullptr); }
    void UpdateBinding();
    // Searches for a model in the dialog that contains the binder, and then in all providers. Returns null if there is
    // none.
    Ref<ModelBase> FindModel(const DataKeyRoot& key, const Type& wanted) const;

    Ref<IDataProvidingService> DataProviderService;

private:
    bool CanBind() const noexcept { return _isBindingEnabled && _isBindingPermitted; }
    void UnsubscribeFromContainers();
    void UpdateRelativeBindings();
    void OnBindingPermissionChanged(bool isPermitted);
    void OnRelativeKeyChanged(RelativeBindingContainer& container);

    bool _isBindingPermitted = true, _isBindingEnabled = true, _isOriented = false;
    std::vector<WeakRef<BindingContainer>> _containers; // starting with the nearest one
    RelativeKeys _relativeKeys;
    WeakRef<IDataOwner> _dataOwner; // the dialog that contains the binder; may be null
};

template<class T> class SmartBinder : public SmartBinderBase {
public:
    static void Describe(DescriptionOf<SmartBinder>& type) { type.template Base<SmartBinderBase>(); }
    Ref<T> DataContext() const { return Model().template Cast<T>(); }

protected:
    const Type& WantedModelType() const override { return TypeOf<T>(); }
};

} // namespace Brackwen::Client
