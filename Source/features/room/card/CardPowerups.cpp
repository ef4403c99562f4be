// Implements the powerups on a card: how they appear, are activated and disappear.
#include "features/room/card/ZidorCard.h"
#include "features/room/hud/ZidorRoomPanel.h"
#include "features/room/scene/ZidorRoomPresentation.h"

namespace Brackwen::Client {

// Places the card's initial powerups. Waits for the layout of the card first, because the spaces have no positions
// before that.
Routine ZidorCard::PlaceFirstPowerups() {
    while (!_zidorSpaceParent->IsActive()) co_await NextFrame();
    co_await EndOfFrame();
    int32_t order = 0;
    for (const Ref<ModelBase>& each : _card->Spaces->Items()) {
        const auto space = each.Cast<CardSpaceModel>();
        for (const auto& powerup : {space->Powerup, space->SubSymbolPowerup})
            if (powerup) SpawnBoardPowerup({CardIndex, space->Value->Value(), powerup, order++});
    }
}

void ZidorCard::SpawnBoardPowerup(const SpawnPowerupParam& spawned) {
    const ZidorSpace* space = FindSpace(spawned.Number);
    if (!space || !spawned.Powerup) return;
    auto& powerups = spawned.Powerup->IsSubSymbol ? _subSymbolPowerups : _powerups;
    if (powerups[space]) return;
    const Ref<SceneObject> model = _zidorRoomPresentation->GetPowerupTemplate(spawned.Powerup->Template);
    if (!model || !model->Get<ZidorPowerup>()) return;
    const Ref<SceneObject> object = model->Instantiate(_daubParent.Get());
    object->Name = Format("{0}_{1}", model->Name, spawned.Number);
    auto* powerup = object->Get<ZidorPowerup>();
    powerup->CardIndex = CardIndex;
    powerup->Number = spawned.Number;
    const ProtoPowerup& proto = *spawned.Powerup;
    if (powerup->_icon) powerup->_icon->_picture = proto.OnBoardIcon.empty() ? proto.Icon : proto.OnBoardIcon;
    if (powerup->_number) powerup->_number->_text = std::to_string(spawned.Number);
    PlaceOnSpace(*space, *object, powerup->_rotationRange);
    const PowerupDaubSourceParam source{{CardIndex, spawned.Number, spawned.Powerup}};
    const auto makeTrigger = [actions = _actionRegistry, source](const char* action) {
        return [actions, source, action](int32_t) { actions->TryTriggerAction(action, source); };
    };
    powerup->OnPlaceNextDaubSignal.Add(makeTrigger("powerup_place_next_daub"));
    powerup->OnPlaceDaubsSignal.Add(makeTrigger("powerup_place_daubs"));
    powerups[space] = powerup;
    powerup->StartRoutine(powerup->PlayPlaceAnimation());
}

void ZidorCard::ActivateBoardPowerup(const ActivatePowerupParam& activated) {
    const ZidorSpace* space = FindSpace(activated.Number);
    if (!space) return;
    PlaceFlyingPowerup(activated.Number);
    bool hasActed = false;
    for (auto* powerups : {&_powerups, &_subSymbolPowerups}) {
        const Handle<ZidorPowerup> powerup = std::exchange((*powerups)[space], {});
        if (!powerup) continue;
        hasActed = true;
        StartRoutine(ActivateAndDestroy(powerup));
    }
    if (hasActed || !_card) return;
    // The powerup isn't shown on the card, so it can't signal when to place its daubs. They are placed immediately.
    const Ref<SpaceData> data = _card->CardData->GetSpaceByNumber(activated.Number);
    if (data && data->Powerup())
        _actionRegistry->TryTriggerAction("powerup_place_daubs",
                                          PowerupDaubSourceParam{{CardIndex, activated.Number, data->Powerup()}});
}

Routine ZidorCard::ActivateAndDestroy(Handle<ZidorPowerup> powerup) {
    co_await powerup->PlayActivateAnimation();
    if (powerup) GetWorld().Destroy(powerup->Owner());
}

// Removes the powerup from its space, even if it is still flying there. The space's sub-symbol, a second powerup,
// stays.
void ZidorCard::RemoveBoardPowerup(const SpawnPowerupParam& removed) {
    const ZidorSpace* space = FindSpace(removed.Number);
    if (!space) return;
    if (const auto flying = _flyingPowerups.find(removed.Number);
        flying != _flyingPowerups.end() && !flying->second.Powerup->IsSubSymbol)
        _flyingPowerups.erase(flying);
    if (const Handle<ZidorPowerup> powerup = std::exchange(_powerups[space], {})) GetWorld().Destroy(powerup->Owner());
}

Ref<LootVomitData> ZidorCard::CreateBurst(const SceneObject& origin, const std::string& target, const std::string& icon,
                                          int32_t quantity, LootVomitType type, Vec2 scale) const {
    const auto burst = LootVomitProvider::GenerateGenericLootVomitData(target, icon, quantity, type, scale.x, scale.y);
    burst->OriginScreenPosition = ScreenPointOf(origin, WorldCamera.Get());
    return burst;
}

// Shows energy flying from a daub to the powerup button.
void ZidorCard::OnShowPowerupEnergy(const CardSpaceParam& charged) {
    const ZidorSpace* space = charged.CardIndex == CardIndex ? FindSpace(charged.Number) : nullptr;
    if (!space) return;
    _actionRegistry->TriggerAction("loot_vomit", CreateBurst(space->Middle(), "powerup_energy", "", 16,
                                                             LootVomitType::PowerupEnergy, {0.8f, 1.2f}));
    PlaySound(_powerupDoobersStartAudioEvent);
}

static LootVomitType FlightEffectOf(const ProtoPowerup& powerup) {
    switch (powerup.AddToCardVfx) {
    case PowerupAddToCardVfx::Beam: return LootVomitType::PowerupEnergy_Beam;
    case PowerupAddToCardVfx::GongOrbTrail: return LootVomitType::PowerupEnergy_GongOrb;
    case PowerupAddToCardVfx::SweetHeartTrail: return LootVomitType::PowerupEnergy_SweetHeart;
    case PowerupAddToCardVfx::FastFireTrail: return LootVomitType::PowerupEnergy_FastFire;
    case PowerupAddToCardVfx::RoyalCharmTrail: return LootVomitType::PowerupEnergy_RoyalCharm;
    case PowerupAddToCardVfx::YetiChaseTrail: return LootVomitType::PowerupEnergy_YetiChase;
    default: return LootVomitType::PowerupEnergy;
    }
}

// Shows a powerup flying from the button to its space. The powerup appears there when the first particle arrives.
void ZidorCard::OnFlyPowerupToSpace(const SpawnPowerupParam& flying) {
    const ZidorSpace* space = flying.CardIndex == CardIndex ? FindSpace(flying.Number) : nullptr;
    if (!space || !flying.Powerup) return;
    const ProtoPowerup& powerup = *flying.Powerup;
    _flyingPowerups[flying.Number] = flying;
    const SceneObject* button = ZidorRoomPanel::PowerupButton(GetWorld());
    if (!button || !_lootVomitProvider) return PlaceFlyingPowerup(flying.Number);

    const auto burst = CreateBurst(*button, "Powerup." + powerup.ProtoPath().substr(powerup.ProtoPath().rfind('.') + 1),
                                   "", powerup.VomitAmount, FlightEffectOf(powerup), {0.9f, 1.1f});
    burst->TargetScreenPosition = ScreenPointOf(space->Middle(), WorldCamera.Get());
    burst->ShowStartVfxOnCard = powerup.MaxCardVfxAppear <= 0 || flying.OrderIndex < powerup.MaxCardVfxAppear;
    const Handle<ZidorCard> self = this;
    burst->OnStartFly.Add([self, sound = powerup.FlyInSound] {
        if (self) self->PlaySound(sound);
    });
    burst->OnFirstReachDestination.Add([self, number = flying.Number] {
        if (self) self->PlaceFlyingPowerup(number);
    });
    _lootVomitProvider->QueueLoot(burst);
    PlaySound(powerup.ActiveCardSound);
}

void ZidorCard::PlaceFlyingPowerup(int32_t number) {
    const auto flying = _flyingPowerups.find(number);
    if (flying == _flyingPowerups.end()) return;
    const SpawnPowerupParam landed = flying->second;
    _flyingPowerups.erase(flying);
    _actionRegistry->TriggerAction("spawn_board_powerup", landed);
}

} // namespace Brackwen::Client
