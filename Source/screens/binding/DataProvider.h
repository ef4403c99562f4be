#pragma once
// A data provider supplies the data of a screen as models. The elements of the screen find these models by name. This
// is how to write a provider for a feature:
//
//     // OfferDataProvider.h
//     #include "screens/binding/Models.h"
//
//     class OfferModel final : public NamedModelCollection {      // a model that contains other models
//     public:
//         static void Describe(DescriptionOf<OfferModel>& type);
//         Own<StringModel> Title{"Chips"};
//         Own<IntModel> Price{100};
//     };
//     class OfferDataProvider final : public BrackwenDataProviderBase {
//     public:
//         static void Describe(DescriptionOf<OfferDataProvider>& type);
//         void Initialize(const Ref<IIntent>& intent) override { Offers->Add(New<OfferModel>()); }
//
//         Own<ArrayModel> Offers;
//         Own<BoolModel> IsOpen{true};
//     };
//
//     // OfferDataProvider.cpp
//     QZ_SCREEN_DATA(OfferModel, NamedModelCollection, Title, Price)
//     QZ_SCREEN_DATA(OfferDataProvider, BrackwenDataProviderBase, Offers, IsOpen)
//
// The screen refers to the text as "Offers[0].Title". A button with the key "IsOpen" and the action "Set" changes that
// model. `IsOpen->Set(false)` updates the screen in the same frame.
//
// Screens can only find the models that are listed in QZ_SCREEN_DATA. For models whose names are only known at run
// time, use AddModel().
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Describe.h"
#include "screens/binding/DataKey.h"
#include "screens/binding/IIntent.h"
#include "screens/ui/actions/ActionContext.h"

namespace Brackwen::Client {

class IDataProvidingService;
class ModelBase;

// The parameters of an action. Data keys in the list are replaced by the models that they refer to.
using ActionParams = std::vector<Value>;

// Returns the first parameter, or null if there is none or it isn't a T.
template<class T> const T* FirstParam(const ActionParams& params) {
    return !params.empty() && params.front().Is<T>() ? &params.front().As<T>() : nullptr;
}

class IDataProvider {
public:
    virtual ~IDataProvider() = default;

    virtual Ref<IDataProvidingService> OwningService() const = 0;
    virtual void SetOwningService(const Ref<IDataProvidingService>& service) = 0;

    // Returns null if there is no such model, or if it isn't a T.
    template<class T = ModelBase> Ref<T> TryGetModel(DataKeyPath key) {
        return FindModel(key, TypeOf<T>()).template As<T>();
    }
    virtual Ref<ModelBase> FindModel(DataKeyPath key, const Type& wanted) = 0;

    // Returns false if the action wasn't handled.
    virtual bool HandleDataAction(DataKeyPath key, const std::string& actionName, const ActionParams& params) = 0;
    virtual Ref<ActionContext> TryGetActionContext(DataKeyPath key, const std::string& actionName) = 0;
    virtual void DispatchDeferredChangeEvents() = 0;
    virtual std::vector<Ref<ModelBase>> GetAllModels() = 0;
};

// Returns `params`, with data keys replaced by the provider's models that they refer to.
ActionParams ReplaceKeys(IDataProvider& provider, const ActionParams& params);

// Returns whether the model is an instance of the class or interface `wanted`.
bool IsOfType(const ModelBase& model, const Type& wanted);

class DataProviderBase : public Object, public IDataProvider {
public:
    using PropertyChangeHandler = Delegate<void(ModelBase&, const std::string&)>;

    DataProviderBase() = default;
    DataProviderBase(const DataProviderBase&) = delete; // two providers can't own the same models
    static void Describe(DescriptionOf<DataProviderBase>& type);

    Ref<IDataProvidingService> OwningService() const override;
    void SetOwningService(const Ref<IDataProvidingService>& service) override;

    Ref<ModelBase> FindModel(DataKeyPath key, const Type& wanted) override;
    bool HandleDataAction(DataKeyPath key, const std::string& actionName, const ActionParams& params) override;
    Ref<ActionContext> TryGetActionContext(DataKeyPath key, const std::string& actionName) override;
    void DispatchDeferredChangeEvents() override {}
    std::vector<Ref<ModelBase>> GetAllModels() override;

    // Adds the models in the described members. A member of a derived class hides a member of the same name in its base
    // class. Called automatically when the models are first needed. Call it again after assigning other models to
    // members, but never from a constructor, because the members of derived classes don't exist yet.
    void AddModelData();
    // Does nothing if there is already a model with this name.
    void AddModel(const std::string& nameKey, const Ref<ModelBase>& model);
    void RemoveModel(const std::string& name); // throws ArgumentException if there is no such model
    bool ContainsModel(const std::string& name) { return Models().Contains(name); }

    // Both functions return whether the key refers to a model.
    bool AttachPropertyChangeHandler(DataKeyPath key, const PropertyChangeHandler& handler);
    bool RemovePropertyChangeHandler(DataKeyPath key, const PropertyChangeHandler& handler);

    // OnAdd() is called when the object is added to the service, a provider or a list. OnRemove() is called when the
    // object, or the provider or list that contains it, is removed.
    virtual void OnAdd() {}
    virtual void OnRemove();
    virtual void Dispose();

protected:
    virtual void OnOwningServiceChanged(const Ref<IDataProvidingService>& oldService,
                                        const Ref<IDataProvidingService>& newService);
    // Handles an action that was sent to one of the provider's models.
    virtual bool HandleOwnModelDataAction(DataKeyPath key, ModelBase& model, const std::string& actionName,
                                          const ActionParams& params);

    Dictionary<std::string, Ref<ModelBase>>& Models();

private:
    void ReplaceModel(const std::string& name, const Ref<ModelBase>& model);

    WeakRef<IDataProvidingService> _owningService;
    Dictionary<std::string, Ref<ModelBase>> _namedModels;
    bool _hasModelData = false;
};

// The base class of the features' providers. The code that opens a screen creates the screen's providers, and
// initialises them with its intent.
class BrackwenDataProviderBase : public DataProviderBase {
public:
    static void Describe(DescriptionOf<BrackwenDataProviderBase>& type);
    virtual void Initialize(const Ref<IIntent>& intent) = 0; // `intent` may be null
};

// The class and intent of a provider that a screen needs. A screen has at most one provider of each class.
struct TypeAndIntent {
    const Type* type = nullptr;
    Ref<IIntent> intent;

    bool operator==(const TypeAndIntent& other) const { return type == other.type; }
};

// A Ref that creates its own model, from the arguments in braces. Otherwise, it behaves like any other Ref.
template<class T> class Own : public Ref<T> {
public:
    template<class... Args>
        requires(!std::derived_from<std::remove_cvref_t<Args>, Ref<T>> && ...) && std::constructible_from<T, Args...>
    Own(Args&&... args) : Ref<T>(New<T>(std::forward<Args>(args)...)) {}
    Own(const Ref<T>& model) : Ref<T>(model) {}
};

} // namespace Brackwen::Client

// Type descriptions treat an Own as a plain Ref.
namespace Qz::Detail {
template<class T> struct Bare<Brackwen::Client::Own<T>> : Bare<Ref<T>> {};
template<class T> inline constexpr Hold cHold<Brackwen::Client::Own<T>> = Hold::ByRef;
template<class T> struct AlikeOf<Brackwen::Client::Own<T>> : AlikeOf<Ref<T>> {};
} // namespace Qz::Detail

// Describes a provider, or a model that contains other models, in its .cpp file. The arguments are its class, its base
// class, and the members that screens can find by name.
#define QZ_SCREEN_DATA(TYPE, BASE, ...)                                                                                \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        static_assert(std::derived_from<TYPE, BASE> && !std::same_as<TYPE, BASE>);                                     \
        type.Base<BASE>();                                                                                             \
        if constexpr (std::derived_from<TYPE, ::Brackwen::Client::IDataProvider> && std::default_initializable<TYPE>)  \
            type.Constructor<>();                                                                                      \
        QZ_EXPAND(QZ_EXPAND(QZ_EACH(QZ_RECORD_FIELD, __VA_ARGS__)))                                                    \
    }
