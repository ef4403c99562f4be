#pragma once
// Binders that connect elements to effects shown elsewhere: the pointing hand of a tutorial, messages that fly off,
// flying rewards.
//
//     {"type": "FTUETargetBinder", "DataKey": ".TutorialKey"}
//     {"type": "LootVomitSource", "DataKey": "Bonus.Reward"}      // the reward flies from here
#include "screens/binding/SmartBinder.h"
#include "screens/binding/TutorialTarget.h"
#include "screens/binding/models/EffectModels.h"
#include "screens/binding/models/PrimitiveModel.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

// Tutorials find its object by the key that the model holds, as long as the object is active.
class FTUETargetBinder final : public TutorialTarget<SmartBinder<StringModel>> {
public:
    static void Describe(DescriptionOf<FTUETargetBinder>& type);

protected:
    void Apply() override { SetFTUEKey(DataContext()->Value()); }
};

// Each time that the model is given a message, the message flies off from here.
class FlyoffBinderSource final : public SmartBinder<FlyoffModel> {
public:
    static void Describe(DescriptionOf<FlyoffBinderSource>& type);
    bool _instant = false;       // doesn't wait for the previous message
    bool _trackPosition = false; // true: the message stays where it started; false: it follows this object

protected:
    void Apply() override;

private:
    Ref<IFlyoffs> _flyoffs;
};

// Each time that the model is given a burst of rewards, or the binder finds a model that has one, the rewards fly from
// here. They fly immediately: by the service's next Update() the model may have others, or the screen may be closed.
class LootVomitSource final : public SmartBinder<LootVomitModel> {
public:
    static void Describe(DescriptionOf<LootVomitSource>& type);

protected:
    void OnDataContextSet() override;
    void PropertyChanged(const std::string&) override {}
    void RemoveEventFromDataContext(ModelBase& left) override;

private:
    void Fly(ModelBase&, const std::string&);

    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
