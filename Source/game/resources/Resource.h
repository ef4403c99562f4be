#pragma once
// The player's amount of one resource, from 0 up to the hard limit.
//
//     chips->Credit(50);
//     if (chips->CanSpend(price)) chips->Spend(price);               // throws if the amount is too low
//     chips->OnChange().Add({this, &Hud::OnChips}, _removalToken);   // void OnChips(int32_t amount)
//
// Powerups and loot containers also use this class. Their limits are optional.
//
// Refills and some rewards stop at the soft limit, but the amount can exceed it. Both limits are expressions in the
// content. They are evaluated at the start of each session. EvaluateLimits() only re-evaluates the soft limit.
#include "content/ProtoRef.h"
#include "core/numbers/FixedPointNumber.h"
#include "core/stats/IValueAccessorClamped.h"
#include "core/utilities/ISpendable.h"
#include "core/weak/WeakEvent.h"
#include "game/resources/ProtoResource.h"
#include "simulation/SimObject.h"

namespace Brackwen::Sim::Meta {

class Resource final : public Object, public ISpendable, public ICreditable, public IValueAccessorClamped<int32_t> {
public:
    Resource() = default; // for deserialization
    Resource(SimObject& inventory, const Ref<Proto::ProtoResource>& proto, int32_t initialStackCount);
    static void Describe(DescriptionOf<Resource>& type);

    Ref<Proto::ProtoResource> Proto() const { return _protoRef.Proto(); }
    const ProtoRef<Proto::ProtoResource>& InventoryKey() const noexcept { return _protoRef; }
    int32_t GetProtoId() const override { return _protoRef.ProtoID(); }
    std::string GetName() const override; // the content's name without its category
    int32_t Quality() const { return _protoRef->GetQuality(); }
    int32_t SpriteIndex() const { return _protoRef->SpriteIndex; }
    std::string FriendlyName() const { return TextOf(_protoRef->FriendlyName); }
    std::string FriendlyDescription() const { return TextOf(_protoRef->FriendlyDescription); }

    int32_t StackCount() const noexcept { return _stackCount; }
    void SetStackCount(int32_t count);
    int32_t Min() const override { return 0; }
    int32_t Max() const override { return _maximum; }
    int32_t Current() const override { return _stackCount; }

    int32_t GetAmount() const override { return _stackCount; }
    bool CanSpend(int32_t amount) const override { return _stackCount >= amount; }
    void Spend(int32_t amount) override;
    void Credit(int32_t amount) override; // anything above the hard limit is lost

    int32_t StackSoftLimit() const noexcept { return _stackSoftLimit; }
    int32_t PrevStackSoftLimit() const noexcept { return _prevStackSoftLimit; } // before the last evaluation
    int32_t StackHardLimit() const { return Evaluate(&Proto::ProtoResource::HardLimit); }
    bool IsAtSoftCap() const noexcept { return _stackCount >= _stackSoftLimit; }
    FixedPointNumber PercentFull() const; // 1 when full; 0 if the soft limit is 0

    void StartSession(); // updates the limits from the content
    void EvaluateLimits();
    // Reports a changed amount to telemetry, but not to quests. Must not be called for loot, purchases or payments
    // because they are reported elsewhere.
    void ReportCorrection(int32_t before, std::string_view source) const;
    // Raises the soft limit by `size`. A later call with the same source replaces the source's size; 0 removes it.
    void SetAdditionalStorage(const Ref<Object>& source, int32_t size);

    WeakEvent<const Ref<Resource>&>& OnChangeResource() { return _onChangeResource; }
    WeakEvent<int32_t>& OnChange() { return _onChange; }
    WeakEvent<int32_t>& OnSoftLimitChanged() { return _onSoftLimitChanged; }

    std::string ToString() const override;

private:
    int32_t Evaluate(Proto::ProtoResource::Limit Proto::ProtoResource::*limit) const;
    void EvaluateSoftLimit();
    void InvokeChangeEvents();

    ProtoRef<Proto::ProtoResource> _protoRef;
    int32_t _stackCount = 0;
    int32_t _maximum = 0;
    int32_t _stackSoftLimit = 0;
    int32_t _prevStackSoftLimit = 0;
    Dictionary<Ref<Object>, int32_t> _additionalStorage;
    WeakRef<SimObject> _owningInventory;

    WeakEvent<const Ref<Resource>&> _onChangeResource;
    WeakEvent<int32_t> _onChange;
    WeakEvent<int32_t> _onSoftLimitChanged;
};

} // namespace Brackwen::Sim::Meta
