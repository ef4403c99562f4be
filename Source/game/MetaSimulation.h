#pragma once
// MetaSimulation is the simulation of the meta game. It contains everything that a player owns and has achieved, and is
// the root object of the player's stored document. The client and the server each have their own copy. Only commands,
// timers and the start of a session change it.
//
//     auto sim = New<MetaSimulation>(dispatcher, protoResolver, timePolicy, MetaSimulation::Host{store, telemetry});
//     sim->SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(seed)));
//     sim->SetPlayer(New<Player>(qzID));                     // MetaSimulationState.h lists these objects
//     sim->Resources()->Chips()->Current();
//     store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
//
// Servers with several versions of the content must open players' states with the functions in ContentOfState.h.
#include "game/MetaSimulationState.h"
#include "game/SimContext.h"
#include "game/loot/GeneratedLoot.h"
#include "game/loot/OwnedContent.h"
#include "game/tutorial/TutorialSimulation.h"
#include "runtime/collections/HashSet.h"
#include "simulation/commands/SpendableAndAmount.h"
#include "simulation/persistency/PersistencyRef.h"

namespace DCC::Shared {
class ABMetaData;
}
namespace Qz::DeferredSim {
class TelemetryReceiver;
struct StartSessionOptions;
} // namespace Qz::DeferredSim

namespace Brackwen::Sim {
class AdMonetizationRewardedVideo;
class DailyRewards;
class LootAccumulator;
class TimeBonus;
} // namespace Brackwen::Sim

namespace Brackwen::Sim::Adventures {
class AdventureManager;
class AdventurePoint;
} // namespace Brackwen::Sim::Adventures
namespace Brackwen::Sim::Mail {
class Mailbox;
}
namespace Brackwen::Sim::Store {
class Shop;
}
namespace Brackwen::Sim::Proto {
class ProtoAdventurePoint;
class ProtoEventLootTable;
class ProtoGacha;
class ProtoMinigame;
class ProtoMiscellaneous;
class ProtoPlayerTitleOption;
class ProtoQuestFulfillment;
class ProtoPrizeBox;
class ProtoResource;
class ProtoRoomItem;
class ProtoSticker;
class ProtoZidorRoom;
class ProtoZidorRoundel;
} // namespace Brackwen::Sim::Proto
namespace Brackwen::Sim::Quests {
class QuestManager;
}

namespace Brackwen::Sim::Meta {

struct ZidorGameSession;

// Buttons of the navigation bar that players have to unlock.
enum class NavBarIds : int32_t { Unknown, Clubs };
void Describe(DescriptionOf<NavBarIds>& type);

class MetaSimulation final : public TutorialSimulation,
                             public IPersistencyIdentifiable,
                             public ISimContext<MetaSimulation>,
                             public IRandomContext {
public:
    static constexpr std::string_view cLogChannel = "MetaSimulation";
    static constexpr int32_t CurrentVersion = 7; // the version of the stored data
    static const DeferredSim::SimID& SimID();
    static const DeferredSim::PersistenceID& PID() { return SimID().PersistenceID(); }
    const DeferredSim::PersistenceID& PersistenceID() const override { return PID(); }

    // Services provided by the program that hosts the simulation. They aren't stored with it.
    struct Host {
        WeakRef<IPersistencyStore> PersistencyStore; // the store that holds the simulation
        Ref<DeferredSim::TelemetryReceiver> TelemetryReceiver;
    };

    MetaSimulation(Ref<DirectEventDispatcher> eventDispatcher, Ref<IProtoResolver> protoResolver,
                   Ref<ISimTimePolicy> simTimePolicy, Host host = {});
    ~MetaSimulation() override;
    static void Describe(DescriptionOf<MetaSimulation>& type);

    int32_t Version() const noexcept { return _version; }
    void SetVersion(int32_t version) { _version = std::max(_version, version); }

#define OBJECT(TYPE, FIELD, NAME)                                                                                      \
    const Ref<TYPE>& NAME() const noexcept { return FIELD; }                                                           \
    void Set##NAME(const Ref<TYPE>& value);
    QZ_META_SIM_OBJECTS(OBJECT)
#undef OBJECT

    // The content version that the state requires, and the segments that the player is in.
    std::string StaticDataHash;
    std::string DynamicDataHash;
    std::string SegmentedInfo;

    // Sessions.
    DateTime InitialSessionDate;
    DateTime LatestSessionDate;
    int32_t TotalDaysPlayed = 0;
    int32_t TotalSessionsPlayed = 0;
    std::string ClientVersion;
    std::string ServerVersion;
    DateTime FirstSessionTime;
    DateTime FirstInstallTime;
    DateTime FirstFBConnectTime;

    // Data from the server.
    std::string CorvathSupportCode;
    float AverageIap2Week = 0;
    int32_t ChipSpent = 0;
    int32_t DailyCard = 0;
    int32_t UnreadMailCount = 0;

    // Rewards.
    bool HasClaimedNotificationPermissionReward = false;
    bool HasClaimedFacebookReward = false;
    bool HasClaimedTimeBonus = false;
    bool HasClaimedAdMonetizationRewardedVideo = false;
    int32_t TotalLPIntervalsGranted = 0;
    DateTime LastLPIntervalGranted;
    DateTime ClubZidorScheduledResetTime;
    DateTime LastStickerRequestTime; // when the player last requested stickers from the club

    HashSet<ProtoRef<ProtoPlayerTitleOption>> Titles;              // the titles that the player owns
    std::vector<std::vector<GeneratedLoot>> PendingLootContainers; // already granted, but not yet shown to the player
    Dictionary<ProtoRef<ProtoPrizeBox>, int32_t> UnopenedPrizeBoxes;
    Dictionary<ProtoRef<ProtoPrizeBox>, std::vector<std::string>> PrizeBoxSources; // the EconSource of each closed box
    Dictionary<ProtoRef<Proto::ProtoGacha>, int32_t> GachaRollCounts;
    std::vector<ProtoRef<ProtoQuestFulfillment>> ClaimedFulfillmentQuests; // only contains quests without a category

    // Loot tables and roundels that active live events add to bingo rooms.
    OwnedContent<ProtoEventLootTable> EventLootTables;
    OwnedContent<ProtoZidorRoundel> ZidorRoundels;

    ProtoRef<ProtoZidorRoom> LastSelectedRoom;

    // Features that the player has seen.
    Dictionary<int32_t, ProtoRef<ProtoMinigame>> SeenSlotUnlocks; // by minigame id
    bool HasSeenTown = false;
    bool HasSeenLPStore = false;
    bool HasSeenPVPAvailable = false;
    bool HasSeenBossBashAvailable = false;

    bool IsProcessingAdminInteraction = false; // true while the server applies an administrator's changes; not stored
    // True while a round's awards are paid. Level rewards are suppressed during this time, because GameAwards grants
    // them at the end. Not stored.
    bool IsPayingAwards = false;

    Ref<IPersistencyStore> PersistencyStore() const { return _host.PersistencyStore.Lock(); }
    const Ref<DeferredSim::TelemetryReceiver>& TelemetryReceiver() const noexcept { return _host.TelemetryReceiver; }
    Mail::Mailbox& Mailbox() const { return *_mailSystem; }

    Ref<MetaSimulation> Sim() const override { return RefTo(const_cast<MetaSimulation*>(this)); }
    Ref<IRandomNumberGenerator> Random() const override { return Simulation::Random(); }
    SharedKeyExternalIDs SharedExternalIDs() const override;

    std::string ExpectedDataHash() const; // StaticDataHash and DynamicDataHash, combined

    // When a session starts, PreStartSession is called before the time is updated, and StartSession afterwards.
    void PreStartSession(DateTime soonToBeNow);
    void StartSession(const StartSessionOptions& options);
    TimeSpan TimeSinceInstall() const;
    int32_t DaysSinceInstall() const; // whole days from the first to the latest session

    // Bingo rounds (zidor/meta/ZidorGameSession.h).
    int64_t NewTicket() { return ++_lastTicket; }
    // Must be called when the player's state is replaced. Results of earlier rounds may still arrive, so new rounds
    // must not reuse their tickets.
    void SkipTickets(DateTime now) { _lastTicket = std::max(_lastTicket, now.ToUnixMilliseconds()); }
    // Kept when the player's state is replaced: the rounds with pending results, and the tickets of settled rounds.
    struct RoundRecords {
        std::vector<ZidorGameSession> Paid;
        std::vector<int64_t> Settled;
    };
    RoundRecords Rounds() const;
    void SetRounds(RoundRecords rounds);
    void StartGameSession(ZidorGameSession session, const std::vector<SpendableAndAmount>& costs);
    bool HasPaidFor(int64_t ticket) const;
    int64_t TicketOf(std::string_view sessionID) const; // returns 0 if the player hasn't paid for this round
    bool IsSettled(int64_t ticket) const;               // whether the round's result has arrived
    // Settles the round, so that its ticket can't be used again. Returns false if the player hadn't paid for the round.
    bool EndGameSession(int64_t ticket, bool refundCosts);
    void RemoveOldGameSessions(SimTime threshold); // removes rounds that were created at `threshold` or earlier
    int32_t GameSessionsCount() const;
    // Whether the player used rolled powerups in a round whose result is still pending. If the round was never played,
    // the player gets the powerups back.
    bool HasPowerupsInUnsettledRound(const ProtoRef<Proto::ProtoZidorRoom>& room, int32_t numCards,
                                     bool isSplitByCard) const;
    Ref<Adventures::AdventurePoint> LastAdventurePointPlayed() const; // null if there is none, or if it was removed
    void SetLastAdventurePointPlayed(const Ref<Adventures::AdventurePoint>& point);

    // For resources that the player receives over time (loot/providers). Both functions return 0 if the player doesn't
    // receive the resource. TimeTillResourceRefill also returns 0 if the soft limit has been reached.
    SimTimeSpan TimeTillResourceRefill(const Ref<Proto::ProtoResource>& resource) const; // time to reach the soft limit
    SimTimeSpan TimeTillNextResource(const Ref<Proto::ProtoResource>& resource) const;
    // For notifications.
    SimTimeSpan TimeTillNextNewPlayerNotification(float hours) const; // due `hours` after the installation
    SimTimeSpan TimeTillNextDaubHintExpireNotification() const;       // MaxValue if no daub hints are active
    bool DaubHintAboutToExpire(int32_t minuteThreshold) const;

    // For expressions in the content. C++ code should use the managers of offers, events and the pass directly.
    bool RollingOfferActivated() const;
    bool RollingOfferEventActivated() const;
    bool BonusRoundActivated() const;
    bool ZidorPassActivated() const;
    Ref<class TacticalOffer> GetActiveTacticalOffer(const std::string& offerName) const; // null if it isn't active
    bool IsOfferActive(const std::string& offerName) const;
    Ref<class TacticalOffer> GetActiveTacticalOfferFromShopItem(const std::string& protoShopItemName) const;
    bool IsGoldenPassOffer(const std::string& protoShopItemName) const;

    // Miscellaneous queries (MetaSimulationQueries.cpp).
    int32_t EligibleConsolationOfferAmount() const; // chips missing for the smallest bet; 0 after the daily limit
    int32_t GetAVGPurchaseFormula() const;
    bool HasUnlockedAnySlots() const;
    bool HasUnlockedAnyHighRollerRoom() const;
    // Whether the last selected room has loot for `item`.
    bool CheckLastRoomSelectedBonusLoot(const Ref<ProtoRoomItem>& item) const;
    bool IsNavBarButtonUnlocked(NavBarIds key) const { return _unlockedNavBarButtons.Contains(key); }
    void UnlockNavBar(NavBarIds key) { _unlockedNavBarButtons.Add(key); }
    bool ShouldShowClubUnlock() const;
    bool ShouldShowNotificationPrompt() const;
    bool HasTitle(const Ref<ProtoPlayerTitleOption>& title) const;
    int32_t GetGachaRollCount(const Ref<Proto::ProtoGacha>& gacha) const;
    DateTime StickerRequestCooldownEnd() const;
    // Returns INT32_MAX if the adventure point's current collection doesn't contain the sticker.
    int32_t GetStickerResourceLimit(const Ref<ProtoSticker>& protoSticker,
                                    const Ref<ProtoAdventurePoint>& protoPoint) const;
    // Returns the player's level at the time when the collection was completed, or an empty optional if it isn't
    // complete.
    std::optional<struct StickyDataOfCollection> GetStickyDataOfStickerCollection(int32_t stickersId) const;
    bool IsAdventurePointVisible(const Ref<ProtoAdventurePoint>& protoPoint) const;
    const Dictionary<std::string, Ref<class LeagueEvent>>& LeagueEvents() const; // by event id
    Dictionary<std::string, std::string> GetHelpshiftMetaData() const;           // for customer support
    bool HasCloseAppReviewCloseAttempts() const;
    bool CanAccessAppReview() const;

    // The hash only covers the chips, the diamonds, and the hash of the base class.
    int32_t GetStateHash() const override;
    int32_t GetStateHashDebug(std::string_view commandName, bool isClientSim, bool isStateBeforeHash,
                              std::string& trace) const override;

private:
    static void DescribeRounds(DescriptionOf<MetaSimulation>& type);
    static void DescribeQueries(DescriptionOf<MetaSimulation>& type);
    Ref<ProtoMiscellaneous> Misc() const; // null if the content doesn't define it
    void ReplaceInSim(const Ref<Object>& old, const Ref<Object>& value);
    int32_t AmountOf(int32_t resourceID) const;
    int32_t Hash(int32_t simulationHash) const;

    int32_t _version = 0;
#define FIELD_OF(TYPE, FIELD, NAME) Ref<TYPE> FIELD;
    QZ_META_SIM_OBJECTS(FIELD_OF)
#undef FIELD_OF
    std::vector<ZidorGameSession> _gameSessions; // rounds without a result, in order of payment
    std::vector<int64_t> _settledTickets;        // the most recent ones, to detect results that arrive twice
    int64_t _lastTicket = 0;
    SimInstanceID _lastAdventurePointPlayed; // the adventure point may have been removed since
    HashSet<NavBarIds> _unlockedNavBarButtons;

    Host _host;
    std::unique_ptr<class TelemetryEventListener> _telemetryListener; // null if there is no TelemetryReceiver
    Ref<Mail::Mailbox> _mailSystem;                                   // stores the mail in _host.PersistencyStore
};

} // namespace Brackwen::Sim::Meta
