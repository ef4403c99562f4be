#include "screens/ui/effects/LootVomitProvider.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loot/GeneratedLoot.h"
#include "game/player/PortraitItems.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Client {

QZ_RECORD(LootVomitProvider::Effect, Types, Template, PoolSize)
QZ_COMPONENT(LootVomitProvider, Component, _effects, SpawnCurve)

static constexpr TimeSpan cInterval = TimeSpan::FromMilliseconds(150);

void LootVomitProvider::Created() {
    _pool.emplace(Owner());
    for (const Effect& effect : _effects) _pool->Preload(effect.Template, effect.PoolSize);
}

void LootVomitProvider::Update() {
    const TimeSpan now = GetWorld().GameTime.Elapsed();
    if (_isPaused || _queue.empty() || now - _lastStart <= cInterval) return;
    _lastStart = now;
    const Ref<LootVomitData> next = _queue.front();
    _queue.pop_front();
    Spawn(next);
}

void LootVomitProvider::Spawn(const Ref<LootVomitData>& data) {
    const auto plays = [&](const Effect& effect) {
        return std::ranges::find(effect.Types, data->Type) != effect.Types.end();
    };
    const auto found = std::ranges::find_if(_effects, plays);
    SceneObject* object = found != _effects.end() ? &_pool->Spawn(found->Template, {}) : nullptr;
    auto* effect = object ? object->Get<LootVomitEffectBase>() : nullptr;
    if (!effect) {
        // Reports an arrival anyway, because something may be waiting for it, such as a powerup on its way to a card.
        QzLogger::LogError("LootVomitProvider", "No effect shows bursts of type {0}", data->Type);
        data->StartFly();
        data->ReachedDestination();
        return;
    }
    object->Place.scale = {1, 1};
    ++_playing;
    effect->Init(*this, data, [this](LootVomitEffectBase& ended) {
        _pool->Despawn(ended.Owner());
        --_playing;
    });
}

Ref<LootVomitData> LootVomitProvider::GenerateGenericLootVomitData(std::string targetId, std::string icon,
                                                                   int32_t quantity, LootVomitType type, float scaleMin,
                                                                   float scaleMax) {
    const auto data = New<LootVomitData>();
    data->Type = type;
    data->SpriteId = std::move(icon);
    data->TargetId = std::move(targetId);
    data->Quantity = quantity;
    data->ScaleMinMax = {scaleMin, scaleMax};
    return data;
}

Ref<LootVomitData> LootVomitProvider::GenerateLootVomitData(const GeneratedLoot& loot) {
    const int32_t amount = loot.HasAmount() ? loot.WholeAmount() : 1;
    if (loot.Type == LootType::PlayerExperience)
        return GenerateGenericLootVomitData(PLAYER_XP_LOOT_VOMIT_ID, PLAYER_XP_ICON_SPRITE, amount,
                                            LootVomitType::ResourceSplashSmall, 1, 1);
    if (const auto resource = loot.ProtoAs<ProtoResource>(); resource && loot.Type == LootType::Resource) {
        const std::string path = resource->ProtoPath();
        const std::string target = resource->IsMaterial ? "Material" : "Resource" + path.substr(path.rfind('.'));
        const auto data =
            GenerateGenericLootVomitData(target, resource->Icon, amount, LootVomitType::ResourceSplashSmall, 1, 1);
        data->ClaimedSound = resource->ClaimedSound;
        return data;
    }
    if (const auto powerup = loot.ProtoAs<ProtoGlobalPowerup>(); powerup && loot.Type == LootType::GlobalPowerup)
        return GenerateGenericLootVomitData(TARGET_BUY_BUTTON_ID, powerup->Icon, 100,
                                            LootVomitType::LootShowerDaubHints, 1, 1);
    if (const auto option = loot.ProtoAs<ProtoPortraitOption>(); option && loot.Type == LootType::PortraitItem)
        return GenerateGenericLootVomitData("stars", option->Image, 1, LootVomitType::ResourceSingleItem, 1, 1);
    return New<LootVomitData>();
}

Ref<LootVomitData> LootVomitProvider::GenerateLootVomitDataBonusBank(const GeneratedLoot& loot) {
    const auto data = GenerateLootVomitData(loot);
    const auto resource = loot.ProtoAs<ProtoResource>();
    if (loot.Type != LootType::Resource || !resource) return data;
    using namespace Sim::Proto::HardCodedProtoIDs;
    data->Type = LootVomitType::BonusBankReward;
    data->TargetId = TARGET_BUY_BUTTON_ID;
    if (resource->ProtoID() == Resources::Chips) data->SpriteId = "UI/ResourceIcons/icon_chip_spin";
    if (resource->ProtoID() == Resources::Diamonds)
        data->SpriteId = "UI/ZidorPass/ZidorPassDev/Texture/Diamond_Icon_vfx";
    return data;
}

} // namespace Brackwen::Client
