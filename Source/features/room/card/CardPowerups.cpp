// Powerups on the card: how they appear, act and disappear.
#include "features/room/card/ZidorCard.h"
#include "features/room/hud/ZidorRoomPanel.h"
#include "features/room/scene/ZidorRoomPresentation.h"

namespace Brackwen::Client {

// Waits until the card has been laid out, because its spaces have no positions before that.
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
    PutOn(*space, *object, powerup->_rotationRange);
    const PowerupDaubSourceParam source{{CardIndex, spawned.Number, spawned.Powerup}};
    const auto tells = [actions = _actionRegistry, source](const char* action) {
        return [actions, source, action](int32_t) { actions->TryTriggerAction(action, source); };
    };
    powerup->OnPlaceNextDaubSignal.Add(tells("powerup_place_next_daub"));
    powerup->OnPlaceDaubsSignal.Add(tells("powerup_place_daubs"));
    powerups[space] = powerup;
    powerup->StartRoutine(powerup->PlayPlaceAnimation());
}

void ZidorCard::ActivateBoardPowerup(const ActivatePowerupParam& activated) {
    const ZidorSpace* space = FindSpace(activated.Number);
    if (!space) return;
    Land(activated.Number);
    bool hasActed = false;
    for (auto* powerups : {&_powerups, &_subSymbolPowerups}) {
        const Handle<ZidorPowerup> powerup = std::exchange((*powerups)[space], {});
        if (!powerup) continue;
        hasActed = true;
        StartRoutine(ActAndVanish(powerup));
    }
    if (hasActed || !_card) return;
    // The powerup isn't shown on the card, so nothing else signals that its daubs are to be placed.
    const Ref<SpaceData> data = _card->CardData->GetSpaceByNumber(activated.Number);
    if (data && data->Powerup())
        _actionRegistry->TryTriggerAction("powerup_place_daubs",
                                          PowerupDaubSourceParam{{CardIndex, activated.Number, data->Powerup()}});
}

Routine ZidorCard::ActAndVanish(Handle<ZidorPowerup> powerup) {
    co_await powerup->PlayActivateAnimation();
    if (powerup) GetWorld().Destroy(powerup->Owner());
}

// Removes the space's powerup, even if it is still flying there. A sub-symbol, the second powerup of a space, stays.
void ZidorCard::RemoveBoardPowerup(const SpawnPowerupParam& removed) {
    const ZidorSpace* space = FindSpace(removed.Number);
    if (!space) return;
    if (const auto flying = _landing.find(removed.Number);
        flying != _landing.end() && !flying->second.Powerup->IsSubSymbol)
        _landing.erase(flying);
    if (const Handle<ZidorPowerup> powerup = std::exchange(_powerups[space], {})) GetWorld().Destroy(powerup->Owner());
}

Ref<LootVomitData> ZidorCard::BurstFrom(const SceneObject& origin, const std::string& target, const std::string& icon,
                                        int32_t quantity, LootVomitType type, Vec2 scale) const {
    const auto burst = LootVomitProvider::GenerateGenericLootVomitData(target, icon, quantity, type, scale.x, scale.y);
    burst->OriginScreenPosition = ScreenPointOf(origin, WorldCamera.Get());
    return burst;
}

// Shows energy flying from a daub to the button that it charges.
void ZidorCard::OnShowPowerupEnergy(const CardSpaceParam& charged) {
    const ZidorSpace* space = charged.CardIndex == CardIndex ? FindSpace(charged.Number) : nullptr;
    if (!space) return;
    _actionRegistry->TriggerAction(
        "loot_vomit", BurstFrom(space->Middle(), "powerup_energy", "", 16, LootVomitType::PowerupEnergy, {0.8f, 1.2f}));
    Post(_powerupDoobersStartAudioEvent);
}

static LootVomitType FlightOf(const ProtoPowerup& powerup) {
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

// Shows a powerup flying from the button to its space, where it appears once the first spark has arrived.
void ZidorCard::OnFlyPowerupToSpace(const SpawnPowerupParam& flying) {
    const ZidorSpace* space = flying.CardIndex == CardIndex ? FindSpace(flying.Number) : nullptr;
    if (!space || !flying.Powerup) return;
    const ProtoPowerup& powerup = *flying.Powerup;
    _landing[flying.Number] = flying;
    const SceneObject* button = ZidorRoomPanel::PowerupButton(GetWorld());
    if (!button || !_lootVomitProvider) return Land(flying.Number);

    const auto burst = BurstFrom(*button, "Powerup." + powerup.ProtoPath().substr(powerup.ProtoPath().rfind('.') + 1),
                                 "", powerup.VomitAmount, FlightOf(powerup), {0.9f, 1.1f});
    burst->TargetScreenPosition = ScreenPointOf(space->Middle(), WorldCamera.Get());
    burst->ShowStartVfxOnCard = powerup.MaxCardVfxAppear <= 0 || flying.OrderIndex < powerup.MaxCardVfxAppear;
    const Handle<ZidorCard> self = this;
    burst->OnStartFly.Add([self, sound = powerup.FlyInSound] {
        if (self) self->Post(sound);
    });
    burst->OnFirstReachDestination.Add([self, number = flying.Number] {
        if (self) self->Land(number);
    });
    _lootVomitProvider->QueueLoot(burst);
    Post(powerup.ActiveCardSound);
}

void ZidorCard::Land(int32_t number) {
    const auto flying = _landing.find(number);
    if (flying == _landing.end()) return;
    const SpawnPowerupParam landed = flying->second;
    _landing.erase(flying);
    _actionRegistry->TriggerAction("spawn_board_powerup", landed);
}

} // namespace Brackwen::Client
