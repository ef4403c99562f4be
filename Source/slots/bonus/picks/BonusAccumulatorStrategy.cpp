#include "slots/bonus/picks/BonusAccumulatorStrategy.h"

#include "slots/effects/ParticleSteering.h"
#include "slots/model/BetModels.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BonusAccumulatorStrategy, AViewStrategy,
            (CreditAccumulator, DooberParent, ReelSet, BonusSymbol, BonusSymbols, SoundFX, EffectFilePath, BundlePath),
            (InitializeAccumulator, ResetAccumulator, ShowAccumulation, CheckAccumulation))

void BonusAccumulatorStrategy::InitializeAccumulator() {
    if (!CreditAccumulator) return;
    _text = CreditAccumulator->GetBelow<RollUpTextField>();
    const auto model = Model<BonusAccumulatorModelStrategy>();
    ShowTotal(model && model->BonusAccumulator ? *model->BonusAccumulator : _total, true);
    if (auto* button = CreditAccumulator->Get<BaseButton>()) {
        button->ButtonPressedEvent.Remove(_onPressed);
        button->ButtonPressedEvent.Add(_onPressed);
    }
}

void BonusAccumulatorStrategy::ShowTotal(Decimal total, bool jumpsFromZero) {
    _total = total;
    if (const auto model = Model<BonusAccumulatorModelStrategy>()) model->BonusAccumulator = total; // for later stages
    if (_text) _text->SetRollUpTarget(total, jumpsFromZero);
}

void BonusAccumulatorStrategy::ShowAccumulation() {
    auto* animator = CreditAccumulator ? CreditAccumulator->Get<Animator>() : nullptr;
    if (animator) animator->SetTrigger("OpenCounter");
}

bool BonusAccumulatorStrategy::IsBonus(const SlotSymbolStrategy& symbol) const {
    const std::string& name = symbol.CurrentSymbolName;
    if (BonusSymbols.empty()) return !name.empty() && name == BonusSymbol;
    return std::ranges::find(BonusSymbols, name) != BonusSymbols.end();
}

Routine BonusAccumulatorStrategy::CheckAccumulation() {
    const auto update = Model<BonusAccumulatorOnUpdateModelStrategy>();
    if (!update || update->BonusAccumulatorOnUpdate.empty()) co_return;
    const Decimal total = std::exchange(update->BonusAccumulatorOnUpdate, {}).front(); // shown only once
    PlaySound(SoundFX);
    if (CreditAccumulator && ReelSet && !BundlePath.empty() && !EffectFilePath.empty())
        for (const auto& reel : ReelSet->SlotReelStrategies)
            for (const SlotSymbolStrategy* symbol : reel->VisibleSymbols())
                if (IsBonus(*symbol)) {
                    StartRoutine(LoadDoober(symbol->WorldPosition()));
                    ShowAccumulation();
                }
    ShowTotal(total, false);
    co_await TimeSpan::FromSeconds(1);
}

Routine BonusAccumulatorStrategy::LoadDoober(Vec3 position) {
    Ref<SceneObject> built;
    co_await BuildSceneObject(*this, BundlePath, EffectFilePath, built, {.parent = DooberParent.Get()});
    if (!built) co_return;
    const Handle<SceneObject> doober = std::exchange(built, {}).Get();
    doober->SetWorldPosition(position);
    for (ParticleFlow* flow : doober->GetAllBelow<ParticleFlow>())
        flow->targetPosition = CreditAccumulator->WorldPosition();
    co_await TimeSpan::FromSeconds(5);
    if (doober) GetWorld().Destroy(*doober);
}

} // namespace ZodaDerira2::Strategies
