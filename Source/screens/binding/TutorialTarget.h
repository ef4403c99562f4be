#pragma once
// Lets tutorials find an object by key while it is active.
//
//     class FTUETarget : public TutorialTarget<Component> { … };         // calls DescribeTarget() in Describe()
//
//     {"type": "FTUETarget", "_ftueKey": "play_button"}                    // in the content: GetTarget('play_button')
#include "core/injection/Container.h"
#include "screens/binding/BinderServices.h"

namespace Brackwen::Client {

template<class Base> class TutorialTarget : public Base, public DeferredClient::IUXObject {
public:
    const std::string& FTUEKey() const noexcept { return _ftueKey; }
    void SetFTUEKey(const std::string& key) {
        if (key == _ftueKey) return;
        Unregister();
        _ftueKey = key;
        if (this->IsActive()) Register();
    }

    void Enabled() override { Register(); }
    void Disabled() override { Unregister(); }
    Ref<Object> SceneObject() const override { return RefTo(&this->Owner()); }
    void Shutdown() override {}

protected:
    // The derived class must call this function in Describe().
    static void DescribeTarget(TypeDescription& type) {
        type.Field("_ftueKey", &TutorialTarget::_ftueKey);
        type.InjectsIfThere(&TutorialTarget::_ftueManager);
    }

private:
    void Register() {
        if (_ftueManager && !_ftueKey.empty()) _ftueManager->AddTarget(_ftueKey, RefTo(this));
    }
    void Unregister() {
        if (_ftueManager && !_ftueKey.empty()) _ftueManager->RemoveTarget(_ftueKey, RefTo(this));
    }

    Ref<ITutorialTargets> _ftueManager;
    std::string _ftueKey;
};

} // namespace Brackwen::Client
