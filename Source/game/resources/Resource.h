#pragma once
// The player's amount of one resource, from 0 up to the hard limit.
//
//     chips->Credit(50);
//     if (chips->CanSpend(price)) chips->Spend(price);               // throws if there isn't enough
//     chips->OnChange().Add({this, &Hud::OnChips}, _removalToken);   // void OnChips(int32_t amount)
//
// Powerups and loot containers are counted by this class, too. Their limits are optional.
//
// Refills stop at the soft limit, as do rewards that honour it, but the amount can be above it. Both limits are
// expressions in the content. The hard limit is evaluated at the start of each session, the soft limit also by
// EvaluateLimits().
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
    Resource() = default; // for loading
    Resource(SimObject& inventory, const Ref<Proto::ProtoResource>& proto, int32_t initialStackCount);
    static void Describe(DescriptionOf<Resource>& type);

    Ref<Proto::ProtoResource> Proto() const { return _protoRef.Proto(); }
    const ProtoRef<Proto::ProtoResource>& InventoryKey() const noexcept { return _protoRef; }
    int32_t GetProtoId() const override { return _protoRef.ProtoID(); }
    std::string GetName() const override; // without its category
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
    int32_t PrevStackSoftLimit() const noexcept { return _prevStackSoftLimit; } // before it was last evaluated
    int32_t StackHardLimit() const { return Evaluate(&Proto::ProtoResource::HardLimit); }
    bool IsAtSoftCap() const noexcept { return _stackCount >= _stackSoftLimit; }
    FixedPointNumber PercentFull() const; // 1 is full; 0 without a soft limit

    void StartSession(); // updates the limits from the content
    void EvaluateLimits();
    // Reports a changed amount to the telemetry, but not to quests. Loot, purchases and payments are reported
    // elsewhere: call this only for other changes.
    void ReportCorrection(int32_t before, std::string_view source) const;
    // Adds storage on top of the soft limit; 0 removes it again.
    void SetAdditionalStorage(const Ref<Object>& source, int32_t size);

    WeakEvent<const Ref<Resource>&>& OnChangeResource() { return _onChangeResource; }
    WeakEvent<int32_t>& OnChange() { return _onChange; }
    WeakEvent<int32_t>& OnSoftLimitChanged() { return _onSoftLimitChanged; }

    std::string ToString() const override;

private:
    int32_t Evaluate(Proto::ProtoResource::Limit Proto::ProtoResource::*limit) const;
    void EvaluateSoftLimit();
    void ReportChange();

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
