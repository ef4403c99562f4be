#pragma once
// The player's account with the loyalty backend: the VIP status, and the loyalty points (LP), some of which are earned
// by playing.
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"
#include "game/loyalty/CorvathViews.h"
#include "game/time/CalendarEvents.h"

namespace Brackwen::Sim::Proto {
class ProtoMiscellaneous;
class ProtoResource;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

struct FetchedCorvathLoyaltyPointsEvent {
    uint32_t Amount = 0;
};
struct FetchedCorvathPlayerStateEvent {
    Ref<CorvathVIPCheckForEndOfStatusView> View;
};
// The server reports these events to the backend.
struct UpdateCorvathPlayerLoyaltyEvent {
    uint32_t Amount = 0;
    int32_t Reason = 0;
};
struct UpdateCorvathVIPPointsEvent {
    int32_t Amount = 0;
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta {

class WyCorvathPersistence final : public MetaSimObject {
public:
    enum class BalanceUpdateReason : int32_t { Unknown, InitialMigration, GlpConversion };

    static void Describe(DescriptionOf<WyCorvathPersistence>& type);

    bool IsAnonymousAccount() const noexcept { return _anonymousAccount; }
    void ConvertAnonymousAccount() { _anonymousAccount = false; }
    int32_t VIPLevel() const noexcept { return _vipLevel; }
    bool IsLPCappedForDay() const;
    bool IsLPDue() const; // whether the next loyalty points for playing are due
    int32_t NextLPGain() const;
    void GrantVIPPoints(int32_t vipPoints); // adds the points and reports them to the backend

protected:
    void Listen(SimSubscriber& events) override;

private:
    Ref<ProtoMiscellaneous> ProtoMisc() const;
    void OnNewDay(const NewDayEvent&);
    void OnFetchedCorvathPlayerState(const FetchedCorvathPlayerStateEvent& fetched);

    bool _anonymousAccount = true;
    int32_t _vipLevel = 0;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class FetchCorvathPlayerStateContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<FetchCorvathPlayerStateContext>& type);

    Ref<CorvathPlayerLoyaltyExternalView> LoyaltyView;
    Ref<CorvathVIPCheckForEndOfStatusView> EndOfStatusView;
};
// Fetches the player's points and VIP status from the backend. The server therefore applies this command before the
// client does.
class FetchCorvathPlayerStateCmd final : public ContextualMetaCommand<FetchCorvathPlayerStateContext> {
public:
    static void Describe(DescriptionOf<FetchCorvathPlayerStateCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void Apply(Context& context) const override;
};

class GrantScheduledLPContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<GrantScheduledLPContext>& type);

    Ref<Proto::ProtoResource> ProtoResourceLP;
};
class GrantScheduledLPCmd final : public ContextualMetaCommand<GrantScheduledLPContext> {
public:
    explicit GrantScheduledLPCmd(bool anonymousUser = false) : AnonymousUser(anonymousUser) {}
    static void Describe(DescriptionOf<GrantScheduledLPCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;

    bool AnonymousUser; // whether the player is signed in as a guest

private:
    static void ReportToBackend(MetaSimulation& sim, int32_t amount);
};

class SeenLPStoreCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SeenLPStoreCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
