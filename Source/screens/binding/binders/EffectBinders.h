#pragma once
// Tie elements to effects that others show: the pointing hand of a tutorial, messages that fly off, flying rewards.
//
//     {"type": "FTUETargetBinder", "DataKey": ".TutorialKey"}
//     {"type": "LootVomitSource", "DataKey": "Bonus.Reward"}      // the reward flies from here
#include "screens/binding/SmartBinder.h"
#include "screens/binding/TutorialTarget.h"
#include "screens/binding/models/EffectModels.h"
#include "screens/binding/models/PrimitiveModel.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

// Tutorials find its object under the key that the model holds, while it is there.
class FTUETargetBinder final : public TutorialTarget<SmartBinder<StringModel>> {
public:
    static void Describe(DescriptionOf<FTUETargetBinder>& type);

protected:
    void Apply() override { SetFTUEKey(DataContext()->Value()); }
};

// Each time that the model gets a message, that flies off from here.
class FlyoffBinderSource final : public SmartBinder<FlyoffModel> {
public:
    static void Describe(DescriptionOf<FlyoffBinderSource>& type);
    bool _instant = false;       // doesn't wait for the one before
    bool _trackPosition = false; // starts from where this object is now, and stays behind when it moves

protected:
    void Apply() override;

private:
    Ref<IFlyoffs> _flyoffs;
};

// Each time that the model gets a burst of rewards, and each time that it is bound to one, that flies from here. It
// flies at once: by the service's next pass the model may have another one, or the screen may be closed.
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
