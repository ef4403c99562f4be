#pragma once
// Binders that connect elements to effects: the pointing hand of tutorials, messages that fly off, and flying rewards.
//
//     {"type": "FTUETargetBinder", "DataKey": ".TutorialKey"}
//     {"type": "LootVomitSource", "DataKey": "Bonus.Reward"}      // the reward flies from this object
#include "screens/binding/SmartBinder.h"
#include "screens/binding/TutorialTarget.h"
#include "screens/binding/models/EffectModels.h"
#include "screens/binding/models/PrimitiveModel.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

// Lets tutorials find its object while it is active. The key is the model's value.
class FTUETargetBinder final : public TutorialTarget<SmartBinder<StringModel>> {
public:
    static void Describe(DescriptionOf<FTUETargetBinder>& type);

protected:
    void Apply() override { SetFTUEKey(DataContext()->Value()); }
};

// When the model receives a message, makes the message fly off the binder's object.
class FlyoffBinderSource final : public SmartBinder<FlyoffModel> {
public:
    static void Describe(DescriptionOf<FlyoffBinderSource>& type);
    bool _instant = false;       // if set, a message doesn't wait for the previous one
    bool _trackPosition = false; // true: the message stays where it started; false: it follows this object

protected:
    void Apply() override;

private:
    Ref<IFlyoffs> _flyoffs;
};

// Makes the model's rewards fly from the binder's object, when the model receives them or when the binder finds a model
// that already has some. Doesn't wait for the service's next Update(), because the model may have other rewards by
// then, or the screen may be closed.
class LootVomitSource final : public SmartBinder<LootVomitModel> {
public:
    static void Describe(DescriptionOf<LootVomitSource>& type);

protected:
    void OnDataContextSet() override;
    void PropertyChanged(const std::string&) override {}
    void RemoveEventFromDataContext(ModelBase& oldModel) override;

private:
    void TriggerLootVomit(ModelBase&, const std::string&);

    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
