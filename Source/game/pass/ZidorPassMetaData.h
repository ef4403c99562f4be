#pragma once
// The current season pass and the player's progress. Each season starts and ends with a live event. Rewards earned in
// the previous season can still be claimed.
//
//     const Ref<ProtoZidorPass> pass = sim->ZidorPass()->ActivePass();           // null between seasons
//     pass->LevelAt(sim->ZidorPass()->PassPoints()).NextLevelGoal
#include "game/MetaSimObject.h"
#include "game/pass/ProtoZidorPass.h"

namespace Brackwen::Sim::Meta {

namespace Commands {
struct PurchaseShopItemCompletedEvent;
}
struct PlayerLevelUpEvent;
struct ResourceGrantedEvent;

// Details about the pass for telemetry events.
struct ZidorPassTelemetryEventData {
    std::string PassSeason, PassUserSegment, PassPurchaseTimestamp;
    bool IsPremium = false, IsExtraMilestone = false;
    int32_t CurrentPassLevel = 0, NextLevelGoal = 0, CurrentProgress = 0;
};

// Reports the player's points in the current pass to the backend.
struct PassPointsEarnedEvent {
    int32_t PassPoints = 0; // the new total
    int64_t QzID = 0;
    std::string ZidorPassEventId;
    ProtoRef<Proto::ProtoZidorPass> ZidorPass;
    std::string PassUserSegment;
    int32_t Premium = 0; // 1 if the player has the golden pass, otherwise 0
    std::string PurchaseTimeStamp;
    static void Describe(DescriptionOf<PassPointsEarnedEvent>& type);
};

// A player's progress in a season.
struct PassSeason {
    std::string EventId; // the live event's id
    ProtoRef<Proto::ProtoZidorPass> Pass;
    int32_t PassPoints = 0;
    bool IsPremium = false;
    static void Describe(DescriptionOf<PassSeason>& type);
};

class ZidorPassMetaData final : public MetaSimObject {
public:
    static constexpr const char* ZIDOR_PASS_LOG_CHANNEL = "zidor_pass";

    static void Describe(DescriptionOf<ZidorPassMetaData>& type);

    Ref<Proto::ProtoZidorPass> ActivePass() const { return Current(_currentActiveZidorPass); }
    bool Activated() const { return ActivePass() != nullptr; }
    const std::string& EventId() const noexcept { return _eventID; } // the live event's id
    int32_t PassPoints() const;
    bool IsPremium() const; // whether the player has the golden pass
    bool IsGoldenPassOffer(const std::string& shopItem) const;
    int32_t UnlockedLevel() const;                // player level that unlocks the pass
    bool UnlockedFeature() const;                 // stays true once the player has reached that level
    std::optional<PassSeason> LastSeason() const; // last completed season in which the player earned points
    std::optional<PassSeason> SeasonOf(const std::string& eventID) const; // empty unless current or last season
    bool IsPremiumIn(const std::string& eventID) const;
    bool IsOfferOfLastSeason(const std::string& offerID) const; // whether the offer sold last season's golden pass
    const std::optional<DateTime>& PurchaseGoldenTimestamp() const noexcept { return _purchaseGoldenTimestamp; }
    int32_t PassPurchaseQuantity() const noexcept { return _passPurchaseQuantity; } // total of all seasons
    std::optional<ZidorPassTelemetryEventData> GetTelemetryEventData(const std::string& eventID) const;
    std::optional<ZidorPassTelemetryEventData> GetTelemetryEventData() const { // empty between seasons
        return Activated() ? GetTelemetryEventData(_eventID) : std::nullopt;
    }

    void ReportPoints(); // the backend needs the points to validate claims
    void OnActivate(const ProtoRef<Proto::ProtoZidorPass>& pass, const std::string& eventID);
    void OnDeactivate();
    // Replaces the pass during a season, after a content update. The player's progress and purchases carry over to the
    // new pass.
    void ReplacePass(const ProtoRef<Proto::ProtoZidorPass>& pass) { _currentActiveZidorPass = pass; }
    // Whether another active event has taken over the pass. If so, the end of `eventID` must not end the pass.
    bool IsTakenOverFrom(const std::string& eventID) const;

protected:
    void Listen(SimSubscriber& events) override;

private:
    int32_t AmountOf(const ProtoRef<Proto::ProtoResource>& resource) const;
    void OnPurchase(const PurchaseShopItemCompletedEvent& purchase);
    void OnResourceGranted(const ResourceGrantedEvent& grant);
    void MoveGoldenPassToLastSeason();

    ProtoRef<Proto::ProtoZidorPass> _currentActiveZidorPass;
    std::string _eventID;
    std::optional<PassSeason> _lastSeason;
    bool _unlockedFeature = false;
    std::optional<DateTime> _purchaseGoldenTimestamp; // when the player bought the golden pass in this season
    int32_t _passPurchaseQuantity = 0;
};

} // namespace Brackwen::Sim::Meta
