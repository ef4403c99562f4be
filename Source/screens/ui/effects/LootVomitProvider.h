#pragma once
// Plays queued bursts of flying rewards, each with the effect for its type. The provider is registered as a service.
// Its object is drawn in front of the screens.
//
//     const Ref<LootVomitData> burst = LootVomitProvider::GenerateLootVomitData(loot);
//     burst->OriginScreenPosition = ScreenPointOf(*chest, nullptr);
//     registry->TriggerAction("loot_vomit", burst);            // the LootVomitTarget with burst->TargetId takes it
//     provider->QueueLoot(burst);                              // or directly, to burst->TargetScreenPosition
//
//     {"type": "LootVomitProvider", "_effects": [
//         {"Types": ["ChipsSplashSmall", "ChipsSplashLarge"], "Template": "Effects/Chips", "PoolSize": 2}, …]}
#include "core/random/LCGRandom.h"
#include "screens/ui/effects/LootVomitEffects.h"
#include "screens/ui/pools/ObjectPool.h"

#include <deque>

namespace Brackwen::Sim {
struct GeneratedLoot;
}

namespace Brackwen::Client {

class LootVomitProvider final : public Component {
public:
    static constexpr const char* RESOURCES_DIAMONDS_ID = "Resources.gold";
    static constexpr const char* RESOURCES_CHIPS_ID = "Resources.stamina";
    static constexpr const char* RESOURCES_CHIPS_GROW_ID = "Resources.stamina_grow";
    static constexpr const char* RESOURCES_LOYALTY_POINTS_ID = "Resources.lp";
    static constexpr const char* RESOURCES_ZIDOR_MONTH_SWEEPSTAKE = "Resource.zidor_month_entrysweepstake";
    static constexpr const char* PLAYER_XP_LOOT_VOMIT_ID = "PlayerXP";
    static constexpr const char* PLAYER_XP_ICON_SPRITE = "UI/ResourceIcons/icon_xp";
    static constexpr const char* TARGET_BUY_BUTTON_ID = "BuyButton";
    static constexpr const char* TARGET_ZIDOR_MONTH_ID = "ZidorMonth";

    struct Effect {
        static void Describe(DescriptionOf<Effect>& type);
        std::vector<LootVomitType> Types;
        Ref<SceneObject> Template; // must have a LootVomitEffectBase
        int32_t PoolSize = 1;      // number of effects created in advance
    };

    static void Describe(DescriptionOf<LootVomitProvider>& type);
    std::vector<Effect> _effects;
    Curve SpawnCurve{{0, 1}, {1, 1}}; // maps the amount of the reward to the number of pieces

    void QueueLoot(const Ref<LootVomitData>& data) { _queue.push_back(data); }
    void Pause() { _isPaused = true; } // bursts that are already flying continue
    void Resume() { _isPaused = false; }
    bool IsLootVomitActive() const noexcept { return !_queue.empty() || _playing > 0; }

    // The returned bursts have no starting point yet. For loot that can't fly, `GenerateLootVomitData` returns a burst
    // without a target.
    static Ref<LootVomitData> GenerateGenericLootVomitData(std::string targetId, std::string icon, int32_t quantity,
                                                           LootVomitType type, float scaleMin, float scaleMax);
    static Ref<LootVomitData> GenerateLootVomitData(const GeneratedLoot& loot);
    static Ref<LootVomitData> GenerateLootVomitDataBonusBank(const GeneratedLoot& loot);

    ObjectPool& Pool() { return *_pool; }
    float RandomBetween(float low, float high) { return low + (high - low) * _random.Float(); }

    void Created() override;
    void Update() override;

private:
    void Spawn(const Ref<LootVomitData>& data);

    std::optional<ObjectPool> _pool;
    std::deque<Ref<LootVomitData>> _queue;
    TimeSpan _lastStart = TimeSpan::FromSeconds(-1);
    int32_t _playing = 0;
    bool _isPaused = false;
    LCGRandom _random{1}; // used for visuals only
};

} // namespace Brackwen::Client
