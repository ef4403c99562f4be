#pragma once
// A meter that shows the amount collected for a bonus, as reported by the host. When a spin increases the amount,
// sparks fly from each bonus symbol to the meter, and the meter counts up.
//
//     "Pot": {"Type": "BonusAccumulatorStrategy", "Strategies": {"ReelSet": "Reels"}, "Tags": {"CreditAccumulator": "Pot"},
//             "MetaData": {"BonusSymbols": ["COIN"], "BundlePath": "fruit", "EffectFilePath": "Prefabs/FlyingCoin"}}
//     "call Pot InitializeAccumulator"              shows the amount
//     "wait Pot CheckAccumulation"                  after each spin; takes a second while the sparks fly
//
// The effect consists of Particles and a ParticleFlow that guides them to the meter. The meter needs a RollUpTextField.
// If the meter has an Animator, the trigger "OpenCounter" opens it. If it also has a BaseButton, the player can open it
// with a tap.
#include "slots/controls/BaseButton.h"
#include "slots/controls/meters/RollUpTextField.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class BonusAccumulatorStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BonusAccumulatorStrategy>& type);

private:
    void InitializeAccumulator();
    void ResetAccumulator() { ShowTotal(Decimal(0), true); }
    void ShowAccumulation(); // opens the meter
    Routine CheckAccumulation();

    void OpenButton(Ref<BaseButton>) { ShowAccumulation(); }
    const WeakAction<Ref<BaseButton>> _onPressed{this, &BonusAccumulatorStrategy::OpenButton};
    void ShowTotal(Decimal total, bool jumpsFromZero);
    bool IsBonus(const SlotSymbolStrategy& symbol) const;
    Routine LoadDoober(Vec3 position);

    Handle<SceneObject> CreditAccumulator, DooberParent;
    Handle<ReelSetStrategy> ReelSet;
    std::string BonusSymbol; // used if BonusSymbols is empty
    Words BonusSymbols;
    std::string SoundFX, EffectFilePath, BundlePath;

    Decimal _total;
    Handle<RollUpTextField> _text;
};

} // namespace ZodaDerira2::Strategies
