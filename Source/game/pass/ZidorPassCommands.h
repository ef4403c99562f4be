#pragma once
// Commands that claim rewards of the season pass, and effects that start and end seasons as part of live events. The
// server keeps track of claimed rewards, and responds with the reward to grant.
#include "game/commands/SimCommand.h"
#include "game/effects/ProtoScheduledEventEffect.h"
#include "game/pass/ProtoZidorPass.h"
#include "game/shared/FetchRequest.h"

namespace Brackwen::Sim::Meta {

// The server reports these events to the backend.
struct ZidorPassActivateEvent {
    std::string EventId;
    int64_t EndTime = 0; // ticks since the year 1
    ProtoRef<Proto::ProtoZidorPass> ProtoZidorPass;
};
struct ZidorPassDeactivateEvent {
    ProtoRef<Proto::ProtoZidorPass> ProtoZidorPass;
};
struct ClaimZidorPassMileStoneRewardEvent {
    std::string EventId;
    int32_t TierIndex = 0;
    bool IsGolden = false;
};
struct ClaimBonusBankRewardEvent {
    std::string EventId;
    int32_t TierBonusBankIndex = 0;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class ZidorPassFetchRequest final : public FetchRequest {
public:
    ZidorPassFetchRequest(const ISharedKey& key, JsonObject claim) : _key(key), _claim(std::move(claim)) {}
    const ISharedKey& SharedKey() const override { return _key; }
    std::optional<JsonValue> ToJson() const override { return _claim; }

private:
    const ISharedKey& _key;
    JsonObject _claim;
};

// The content path of the claimed reward. Empty if the server didn't grant a reward.
class ZidorPassRewardView final : public Object {
public:
    explicit ZidorPassRewardView(const JsonValue& json = {})
        : Reward(json.Is<std::string>() ? json.As<std::string>() : "") {}
    const std::string Reward;
};

class ClaimZidorPassContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<ClaimZidorPassContext>& type);

    std::string RewardPath;
};

class ClaimZidorPassMileStoneRewardCmd final : public ContextualMetaCommand<ClaimZidorPassContext> {
public:
    static void Describe(DescriptionOf<ClaimZidorPassMileStoneRewardCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    std::string EventID;
    int32_t TierIndex = 0; // the milestone's index
    bool IsGolden = false; // whether to claim the golden pass's reward
};

class ClaimBonusBankRewardCmd final : public ContextualMetaCommand<ClaimZidorPassContext> {
public:
    static void Describe(DescriptionOf<ClaimBonusBankRewardCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    std::string EventID;
    int32_t TierBonusBankIndex = 0;
};

} // namespace Brackwen::Sim::Meta::Commands

namespace Brackwen::Sim::Proto {

class ActivateZidorPassEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<ActivateZidorPassEffect>& type);
    Task<> Execute(IContext& context) override;
    const ProtoRef<ProtoZidorPass>& Pass() const noexcept { return _proto; }

private:
    ProtoRef<ProtoZidorPass> _proto;
};

class DeactivateZidorPassEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<DeactivateZidorPassEffect>& type);
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoZidorPass> _proto;
};

} // namespace Brackwen::Sim::Proto
