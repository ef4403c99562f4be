#pragma once
// Data from the loyalty backend: the player's points and VIP status, and the configuration of the VIP tiers.
//
//     New<CorvathFetchRequest>(MetaSharedKeys::CorvathVIPConfig)            // requests a CorvathVIPConfigView
#include "game/shared/FetchRequest.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim {

class SharedValueViewResolver;

class CorvathFetchRequest final : public FetchRequest {
public:
    explicit CorvathFetchRequest(const ISharedKey& key) : _key(key) {}
    const ISharedKey& SharedKey() const override { return _key; }
    std::optional<JsonValue> ToJson() const override { return JsonObject(); }

private:
    const ISharedKey& _key;
};

class CorvathPlayerLoyaltyExternalView final : public Object {
public:
    explicit CorvathPlayerLoyaltyExternalView(const JsonValue& json = {});
    static void Describe(DescriptionOf<CorvathPlayerLoyaltyExternalView>& type);
    int32_t LoyaltyPoints = 0;
    bool IsKnown; // false if the backend didn't send the number of points
};

class CorvathVIPCurrentStatusView final : public Object {
public:
    explicit CorvathVIPCurrentStatusView(const JsonValue& json = {});
    static void Describe(DescriptionOf<CorvathVIPCurrentStatusView>& type);
    int32_t Tier = 0, InternalTier = 0, DurationDays = 0;
    DateTime StartTime, EndTime; // unset if the backend doesn't send them
    // The points needed to keep the tier, the points needed for the next tier, and the player's current points.
    float RetainAmount = 0, TierUpAmount = 0, CurrentAmount = 0;
};

class CorvathVIPCheckForEndOfStatusView final : public Object {
public:
    explicit CorvathVIPCheckForEndOfStatusView(const JsonValue& json = {});
    static void Describe(DescriptionOf<CorvathVIPCheckForEndOfStatusView>& type);
    std::string EventType;
    Ref<CorvathVIPCurrentStatusView> CurrentStatusView; // may be null
};

class CorvathVIPConfigView final : public Object {
public:
    struct TierEntry {
        int32_t Tier = 0, DurationDays = 0;
        double RetainAmount = 0, TierUpAmount = 0;
        bool IsHosted = false, HasPersonalHost = false;
    };

    explicit CorvathVIPConfigView(const JsonValue& json = {});
    std::vector<TierEntry> TierEntries;
};

void RegisterCorvathViews(SharedValueViewResolver& views);

} // namespace Brackwen::Sim
