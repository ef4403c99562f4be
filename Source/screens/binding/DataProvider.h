#pragma once
// A data provider publishes what a screen shows, as models that the elements of the screen find by name. A feature's
// provider is written like this:
//
//     // OfferDataProvider.h
//     #include "screens/binding/Models.h"
//
//     class OfferModel final : public NamedModelCollection {      // a model with models of its own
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
// That is all. The screen finds the text as "Offers[0].Title", a button with the key "IsOpen" and the action "Set"
// changes that model, and `IsOpen->Set(false)` shows on the screen in the same frame.
//
// A model that QZ_SCREEN_DATA leaves out can't be found from the screen. Models that are known by name only at run time
// are added with AddModel().
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Describe.h"
#include "screens/binding/DataKey.h"
#include "screens/binding/IIntent.h"
#include "screens/ui/actions/ActionContext.h"

namespace Brackwen::Client {

class IDataProvidingService;
class ModelBase;

// The parameters of an action, in order. Keys among them are replaced by the models to which they lead.
using ActionParams = std::vector<Value>;

// The first parameter if it is a T, else null.
template<class T> const T* FirstParam(const ActionParams& params) {
    return !params.empty() && params.front().Is<T>() ? &params.front().As<T>() : nullptr;
}

class IDataProvider {
public:
    virtual ~IDataProvider() = default;

    virtual Ref<IDataProvidingService> OwningService() const = 0;
    virtual void SetOwningService(const Ref<IDataProvidingService>& service) = 0;

    // Null if the key leads nowhere, or to a model of another class.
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

// Returns the parameters, with each key that leads to one of the provider's models replaced by that model.
ActionParams ReplaceKeys(IDataProvider& provider, const ActionParams& params);

// Whether the model is a `wanted`, which may be a class or an interface.
bool IsSeenAs(const ModelBase& model, const Type& wanted);

class DataProviderBase : public Object, public IDataProvider {
public:
    using PropertyChangeHandler = Delegate<void(ModelBase&, const std::string&)>;

    DataProviderBase() = default;
    DataProviderBase(const DataProviderBase&) = delete; // two can't own the same models
    static void Describe(DescriptionOf<DataProviderBase>& type);

    Ref<IDataProvidingService> OwningService() const override;
    void SetOwningService(const Ref<IDataProvidingService>& service) override;

    Ref<ModelBase> FindModel(DataKeyPath key, const Type& wanted) override;
    bool HandleDataAction(DataKeyPath key, const std::string& actionName, const ActionParams& params) override;
    Ref<ActionContext> TryGetActionContext(DataKeyPath key, const std::string& actionName) override;
    void DispatchDeferredChangeEvents() override {}
    std::vector<Ref<ModelBase>> GetAllModels() override;

    // Adds the models that the described members hold. A member of a derived class hides one with the same name in its
    // base. Called automatically before the models are first needed. Call it again after you assign other models to
    // members, but never in a constructor: the members of derived classes don't exist yet.
    void AddModelData();
    // If two models have the same name, the first one counts.
    void AddModel(const std::string& nameKey, const Ref<ModelBase>& model);
    void RemoveModel(const std::string& name); // ArgumentException if there is none
    bool ContainsModel(const std::string& name) { return Models().Contains(name); }

    // These return whether the key leads to a model.
    bool AttachPropertyChangeHandler(DataKeyPath key, const PropertyChangeHandler& handler);
    bool RemovePropertyChangeHandler(DataKeyPath key, const PropertyChangeHandler& handler);

    // OnAdd is called when the object is added to the service, a provider or a list; OnRemove when the object, or what
    // contains it, is removed.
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

// The base of each feature's provider. The code that opens a screen creates its providers and initialises them with its
// intent.
class BrackwenDataProviderBase : public DataProviderBase {
public:
    static void Describe(DescriptionOf<BrackwenDataProviderBase>& type);
    virtual void Initialize(const Ref<IIntent>& intent) = 0; // `intent` may be null
};

// A provider that a screen needs: its class, and what it should show. A screen has only one of each class.
struct TypeAndIntent {
    const Type* type = nullptr;
    Ref<IIntent> intent;

    bool operator==(const TypeAndIntent& other) const { return type == other.type; }
};

// A Ref that creates its model together with its owner, from the arguments in the braces. Otherwise a Ref like any
// other.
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

// Describes a provider, or a model with models of its own, in its .cpp file: its class, the class that it derives from,
// and the members that the screen finds by name.
#define QZ_SCREEN_DATA(TYPE, BASE, ...)                                                                                \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        static_assert(std::derived_from<TYPE, BASE> && !std::same_as<TYPE, BASE>);                                     \
        type.Base<BASE>();                                                                                             \
        if constexpr (std::derived_from<TYPE, ::Brackwen::Client::IDataProvider> && std::default_initializable<TYPE>)  \
            type.Constructor<>();                                                                                      \
        QZ_EXPAND(QZ_EXPAND(QZ_EACH(QZ_RECORD_FIELD, __VA_ARGS__)))                                                    \
    }
