#pragma once
// Shows the growing amount of a jackpot on a label.
//
//     auto& counter = label.Owner().Add<ProgressivePoolCounterView>();
//     counter.SetPool(pool);
//     counter.BetTier = 2;                       // shows the jackpot's value for this bet
//     counter.Disable(Decimal(70000));           // shows this amount instead; without an argument, shows nothing
//     counter.Enable();
//
//     {"type": "PrefabProgressiveDisplay", "progressivePoolId": "gold_1"}     // finds its pool by id
#include "engine/ui/Label.h"
#include "slots/bonus/jackpots/IProgressivesMetaModel.h"

namespace ZodaDerira2 {

class ProgressivePoolCounterView : public Component {
public:
    static void Describe(DescriptionOf<ProgressivePoolCounterView>& type);
    void Update() override { Refresh(); }

    void SetPool(Ref<IProgressivePool> pool);
    void OffsetMinTimeToUpdate(float seconds) { _interval = seconds + cMinTimeToUpdate; }
    void Enable();
    void Disable(std::optional<Decimal> overrideAmount = {});

    std::optional<int32_t> BetTier; // empty: the pool's amount regardless of the bet
    Handle<Label> Text;             // null: the label on this component's object

protected:
    std::string progressivePoolId;

private:
    static constexpr float cMinTimeToUpdate = 0.07f;
    void Refresh();

    Ref<IProgressivePool> _pool;
    bool _isEnabled = true;
    std::optional<Decimal> _override;
    float _interval = cMinTimeToUpdate;
    float _sinceUpdate = 1; // so that the first update happens immediately
};

class PrefabProgressiveDisplay final : public ProgressivePoolCounterView {
public:
    static void Describe(DescriptionOf<PrefabProgressiveDisplay>& type);
    void Enabled() override;
};

} // namespace ZodaDerira2
