#pragma once
// Tie elements to effects that others show: the pointing hand of a tutorial, messages that fly off, flying rewards.
//
//     {"type": "FTUETargetBinder", "DataKey": ".TutorialKey"}
//     {"type": "LootVomitSource", "DataKey": "Bonus.Reward"}      // the reward flies from here
#include "client/binding/BinderServices.h"
#include "client/binding/SmartBinder.h"
#include "client/binding/models/EffectModels.h"
#include "client/binding/models/PrimitiveModel.h"
#include "client/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

// Tutorials find its object under the key that the model holds, while it is there.
class FTUETargetBinder final : public SmartBinder<StringModel>, public DeferredClient::IUXObject {
public:
    static void Describe(DescriptionOf<FTUETargetBinder>& type);

    const std::string& FTUEKey() const noexcept { return _ftueKey; }
    void SetFTUEKey(const std::string& key);

    void Enabled() override;
    void Disabled() override;
    Ref<Object> SceneObject() const override { return RefTo(&Owner()); }
    void Shutdown() override {}

protected:
    void Apply() override { SetFTUEKey(DataContext()->Value()); }

private:
    Ref<ITutorialTargets> _ftueManager;
    std::string _ftueKey;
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

// Each time that the model gets a burst of rewards, and each time that it is bound to one, that flies from here.
class LootVomitSource final : public SmartBinder<LootVomitModel> {
public:
    static void Describe(DescriptionOf<LootVomitSource>& type);

protected:
    void Apply() override;

private:
    Ref<IUIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
