#pragma once
// A round badge at the edge of the screen that the player can press. Derived classes decide what a press does:
//
//     class ChestRoundel final : public BaseRoundelStrategy { void HandleRoundelPressed() override { … } };
//     "Chest": {"Type": "ChestRoundel", "Strategies": {"AttachToAnchorStrategy": "Side"},
//               "MetaData": {"BundleName": "fruit", "RoundelAssetPath": "Prefabs/Badge", "RoundelIconPath": "Prefabs/Chest"}}
//     "wait Chest Init", …, "wait Chest Clear"
#include "slots/controls/AttachToAnchorStrategy.h"
#include "slots/controls/BaseButton.h"

namespace ZodaDerira2::Strategies {

class BaseRoundelStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BaseRoundelStrategy>& type);

    Routine Init();
    Routine Clear(); // destroys the badge and everything on it
    void Lock() { _isLocked = true; }
    void Unlock() { _isLocked = false; }
    virtual Routine ResetAccumulator() { co_await NextFrame(); }

protected:
    virtual void HandleRoundelPressed() {} // not called while the badge is locked

private:
    void OnPressed(Ref<BaseButton>) {
        if (!_isLocked) HandleRoundelPressed();
    }

    std::string BundleName = "main", RoundelAssetPath, RoundelIconPath, RoundelEffectPath;
    Vec3 RoundelIconOffSet;
    Handle<Strategies::AttachToAnchorStrategy> AttachToAnchorStrategy;
    Handle<SceneObject> _roundel;
    bool _isLocked = false;
};

} // namespace ZodaDerira2::Strategies
