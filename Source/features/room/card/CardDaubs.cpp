// Implements the daubs on a card, and the messages for taps on spaces that can't be daubed.
#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "features/room/card/ZidorCard.h"
#include "features/room/scene/ZidorRoomPresentation.h"
#include "game/zidor/round/PowerupManager.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::PowerupManager;
using Movement = Vintrel::Sim::ZidorSim::PowerupKind::Movement;

static constexpr Color cXpColor{1, 1, 80 / 255.0f, 1};
static constexpr Color cPowerupColor{1, 220 / 255.0f, 1, 1};
static constexpr Color cMisdaubColor{1, 60 / 255.0f, 60 / 255.0f, 1};
static constexpr float cPowerupTextDelay = 0.28f, cSecondTextDelay = 0.5f; // seconds

static bool Moves(const Ref<ProtoPowerup>& powerup, Movement movement) {
    return powerup && PowerupManager::KindOf(powerup->Behavior).movement == movement;
}

void ZidorCard::ShowMessageAt(const SceneObject& origin, const std::string& message, Color color, float scale) {
    GenericFlyoff* flyoff = _flyoffs ? _flyoffs->GetFlyoff() : nullptr;
    if (!flyoff) return QzLogger::LogError("ZidorCard", "FlyoffManager returned a null Flyoff object.");
    flyoff->Set({.Text = message, .Color = color, .Scale = scale});
    flyoff->Init(origin, true);
}

void ZidorCard::OnMisdaub(const FailDaubParam& failed) {
    const ZidorSpace* space = failed.IsUserDaub && failed.CardIndex == CardIndex ? FindSpace(failed.Number) : nullptr;
    if (!space) return;
    ShowMessageAt(space->Middle(), failed.Message, cMisdaubColor, 0.8f);
    PlaySound(_misDaubAudioEvent);
}

void ZidorCard::OnDaub(const DaubedSpaceEvent& daub) {
    const auto sim = _zidorSimProvider->Sim();
    ZidorSpace* space = daub.CardIndex == CardIndex ? FindSpace(daub.Number) : nullptr;
    if (!sim || !space) return;

    const auto xp = std::ranges::find(daub.DaubLoot, LootType::PlayerExperience, &GeneratedLoot::Type);
    const FixedPointNumber amount =
        xp != daub.DaubLoot.end() ? xp->Amount * sim->UxDaubXpMultiplier() : FixedPointNumber();
    if (amount > 0) ShowMessageAt(space->Middle(), Translated("{0} XP", amount), cXpColor, 0.85f);

    for (const auto& player : {_daubPlacedDirector, _daubPowerballPlacedDirector})
        if (player) player->Stop();
    if (const auto& player = daub.IsPowerball ? _daubPowerballPlacedDirector : _daubPlacedDirector) player->Play();
    if (daub.IsPowerball) space->PlayPowerballDaub();
    PlaySound(daub.IsPowerball ? _daubPowerballAudioEvent : Room()->DaubSound);

    const auto source = daub.FromPowerup._powerupProto.Proto();
    if (Moves(source, Movement::Path)) PlaySound(source->DaubSound);
    const auto powerup = daub.Powerup.Proto();
    ShowPowerupOfDaub(*space, daub, powerup, cPowerupTextDelay);
    ShowPowerupOfDaub(*space, daub, daub.SubSymbolPowerup.Proto(), powerup ? cSecondTextDelay : cPowerupTextDelay);
    StartRoutine(PlaceDaub(GetOrCreateDaub(*space, daub), daub));
}

// Returns the daub on the space, and creates it if necessary.
Handle<ZidorDaub> ZidorCard::GetOrCreateDaub(const ZidorSpace& space, const DaubedSpaceEvent& daub) {
    Handle<ZidorDaub>& known = _daubs[&space];
    if (known) return known;
    const auto powerup = daub.Powerup.Proto(), source = daub.FromPowerup._powerupProto.Proto();
    std::string path = powerup ? powerup->DaubTemplate : "";
    if (source && (path.empty() || Moves(source, Movement::Path))) path = source->DaubTemplate;
    Ref<SceneObject> model = path.empty() ? nullptr : _zidorRoomPresentation->GetDaubTemplate(path);
    if (!model) model = _daubTemplate;
    const Ref<SceneObject> object = model->Instantiate(_daubParent.Get());
    object->Name = Format("{0}_{1}", model->Name, daub.Number);
    PlaceOnSpace(space, *object, _daubRotationRange);
    return known = object->Get<ZidorDaub>();
}

// Triggers "daub_place_complete" even if the animation fails, because bingos wait for it.
Routine ZidorCard::PlaceDaub(Handle<ZidorDaub> mark, DaubedSpaceEvent daub) {
    const auto powerup = daub.Powerup.Proto(), source = daub.FromPowerup._powerupProto.Proto();
    const auto anyMoves = [&](Movement movement) { return Moves(powerup, movement) || Moves(source, movement); };
    const TimeSpan delay = powerup ? powerup->InitialDaubDelay : TimeSpan::Zero;
    const AnimData animation = daub.AnimationData.value_or(AnimData());
    std::exception_ptr failure;
    try {
        if (!mark)
            QzLogger::LogError("ZidorCard", "The daub on {0} has no ZidorDaub.", daub.Number);
        else if (anyMoves(Movement::Path))
            co_await mark->PlayOmetPlaceAnimation(daub.IsUserDaub, delay, animation);
        else if (anyMoves(Movement::Around))
            co_await mark->PlayGongPlaceAnimation(daub.IsUserDaub, delay, animation);
        else
            co_await mark->PlayPlaceAnimation(daub.IsUserDaub, delay, false, false);
    } catch (...) {
        failure = std::current_exception();
    }
    _actionRegistry->TriggerAction("daub_place_complete", daub);
    if (failure) std::rethrow_exception(failure);
}

static LootVomitType LootEffectOf(const ProtoPowerup& powerup, int32_t quantity) {
    if (powerup.IsSubSymbol) return LootVomitType::PassPoint;
    if (powerup.Category == PowerupCategory::EventMemorabilia)
        return quantity < 2 ? LootVomitType::ResourceSingleItem : LootVomitType::MemorabiliaSingleItem;
    if (powerup.Behavior == PowerupBehavior::Chips) return LootVomitType::ChipsSplashSmall;
    return powerup.Behavior == PowerupBehavior::OtherCurrency && quantity > 1 ? LootVomitType::ResourceSplashSmall
                                                                              : LootVomitType::ResourceSingleItem;
}

void ZidorCard::ShowPowerupOfDaub(const ZidorSpace& space, const DaubedSpaceEvent& daub,
                                  const Ref<ProtoPowerup>& powerup, float textDelay) {
    if (!powerup) return;
    if (CardIsOnScreen()) {
        if (!powerup->IsSubSymbol) PlaySound(_powerupDaubAudioEvent);
        PlaySound(powerup->DaubSound);
    }
    if (const std::string text = powerup->DaubFlyoff ? TextOf(powerup->DaubFlyoff) : std::string(); !text.empty())
        GetWorld().Animations.CallLater(this, textDelay, [this, text, origin = Handle<SceneObject>(&space.Middle())] {
            if (origin) ShowMessageAt(*origin, text, cPowerupColor, 1);
        });

    if (!PowerupManager::KindOf(powerup->Behavior).givesLoot || daub.PowerupLoot.empty()) return;
    int32_t quantity = 0;
    for (const GeneratedLoot& loot : daub.PowerupLoot) quantity = std::max(quantity, loot.WholeAmount());
    const auto burst = CreateBurst(space.Middle(), "zidor_doobers_target",
                                   powerup->IsSubSymbol ? powerup->Icon + "-vfx" : powerup->Icon, quantity,
                                   LootEffectOf(*powerup, quantity));
    burst->ClaimedSound = powerup->ClaimedSound;
    _actionRegistry->TriggerAction("loot_vomit", burst);
    _actionRegistry->TryTriggerAction("play_daub_reward_animation", burst);
    if (!powerup->IsSubSymbol) return;
    if (const auto model = _card ? _card->FindSpace(daub.Number) : nullptr) model->SetSubSymbolPowerup(nullptr);
    if (const Handle<ZidorPowerup> seen = std::exchange(_subSymbolPowerups[&space], {}))
        GetWorld().Destroy(seen->Owner());
}

} // namespace Brackwen::Client
