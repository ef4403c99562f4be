#pragma once
// A meter that shows the amount collected for a bonus, which the host counts. When a spin adds to it, sparks fly from
// each bonus symbol to the meter, and the meter counts up.
//
//     "Pot": {"Type": "BonusAccumulatorStrategy", "Strategies": {"ReelSet": "Reels"}, "Tags": {"CreditAccumulator": "Pot"},
//             "MetaData": {"BonusSymbols": ["COIN"], "BundlePath": "fruit", "EffectFilePath": "Prefabs/FlyingCoin"}}
//     "call Pot InitializeAccumulator"              shows what is in it
//     "wait Pot CheckAccumulation"                  after each spin; takes a second while the sparks fly
//
// The effect consists of Particles and a ParticleFlow, which guides them. The meter has a RollUpTextField. If it has an
// Animator, the trigger "OpenCounter" opens it; if it also has a BaseButton, a touch opens it, too.
#include "slots/controls/BaseButton.h"
#include "slots/controls/meters/RollUpTextField.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class BonusAccumulatorStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BonusAccumulatorStrategy>& type);

private:
    void InitializeAccumulator();
    void ResetAccumulator() { Show(Decimal(0), true); }
    void ShowAccumulation(); // opens the meter
    Routine CheckAccumulation();

    void OpenButton(Ref<BaseButton>) { ShowAccumulation(); }
    const WeakAction<Ref<BaseButton>> _onPressed{this, &BonusAccumulatorStrategy::OpenButton};
    void Show(Decimal total, bool jumpsFromZero);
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
