#pragma once
// Models that forward the actions they receive as named UI actions, with their value as the parameter. This way,
// buttons in list rows need no code of their own:
//
//     class RowModel final : public NamedModelCollection {
//         Own<IdActionHandlingModel> Id;        // New<IdActionHandlingModel>(41, registry)
//
// A button with the key ".Id" and the action "pick" triggers the UI action "pick" with the id as an int64_t, because
// player ids need 64 bits.
#include "screens/binding/models/PrimitiveModel.h"
#include "screens/binding/models/ValueModels.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

// Sends a value of any type T as the action's parameter.
template<class T> class ActionHandlingModel : public ModelBase {
public:
    explicit ActionHandlingModel(Ref<UIActionRegistry> registry = {}, T value = {})
        : UIActionRegistry(std::move(registry)), _value(std::move(value)) {}
    static void Describe(DescriptionOf<ActionHandlingModel>& type) { type.template Base<ModelBase>(); }

    const T& Value() const noexcept { return _value; }
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override {
        return ModelBase::TryDefaultActionHandling(actionName, params) ||
               (UIActionRegistry && UIActionRegistry->TryTriggerAction(actionName, _value));
    }

    const Ref<UIActionRegistry> UIActionRegistry;

protected:
    T _value;
};

class IdActionHandlingModel : public LongModel {
public:
    explicit IdActionHandlingModel(int64_t id = 0, Ref<UIActionRegistry> registry = {})
        : LongModel(id), UIActionRegistry(std::move(registry)) {}
    static void Describe(DescriptionOf<IdActionHandlingModel>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    const Ref<UIActionRegistry> UIActionRegistry;
};

class SimIdActionHandlingModel : public SimIdModel {
public:
    SimIdActionHandlingModel(SimInstanceID id, Ref<UIActionRegistry> registry)
        : SimIdModel(std::move(id)), UIActionRegistry(std::move(registry)) {}
    static void Describe(DescriptionOf<SimIdActionHandlingModel>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    const Ref<UIActionRegistry> UIActionRegistry;
};

} // namespace Brackwen::Client
