// Implements the celebrations of bingos and jackpots on a card. Bingos in the same frame share one celebration. If
// there is also a jackpot, the bingos are celebrated after the jackpot's banner has disappeared.
#include "core/logging/QzLogger.h"
#include "features/room/card/ZidorCard.h"

namespace Brackwen::Client {

static constexpr TimeSpan cLongestJackpot = TimeSpan::FromSeconds(5);
static constexpr TimeSpan cBetweenDaubs = TimeSpan::FromMilliseconds(50);
static constexpr int32_t cBlackout = 13; // number of bingos on a card that counts as a blackout

const ZidorCard::Celebration& ZidorCard::CelebrationOf(int32_t bingos) {
    static constexpr const char *cLevel2 = "Play_ui_loot_vomit_level_02", *cLevel3 = "Play_ui_loot_vomit_level_03",
                                *cLevel4 = "Play_ui_loot_vomit_level_04", *cCheer = "Play_ui_player_zidor",
                                *cDoubleCheer = "Play_ui_player_zidor_double";
    static const Celebration cFirst{"zidor", "Flyoffs/ZidorFlyoff", "zidor", cLevel2, cCheer};
    static const Celebration cDouble{"double", "Flyoffs/DoubleFlyoff", "double", cLevel2, cDoubleCheer, true};
    static const Celebration cTriple{"triple", "Flyoffs/TripleFlyoff", "triple", cLevel3, "", true};
    static const Celebration cQuadruple{"zidor", "Flyoffs/ZidorFlyoff", "quad", cLevel4, "", true};
    static const Celebration cOther{"zidor", "Flyoffs/ZidorFlyoff", "zidor", cLevel4, cCheer};
    static const Celebration cAll{"blackout", "Flyoffs/BlackoutFlyoff", "blackout", cLevel4, "", true};
    switch (bingos) {
    case 1: return cFirst;
    case 2: return cDouble;
    case 3: return cTriple;
    case 4: return cQuadruple;
    case cBlackout: return cAll;
    default: return cOther;
    }
}

void ZidorCard::OnZidor(const ZidorCallParam& param) {
    if (param.CardIndex != CardIndex) return;
    _bingosDue = param.NumberOfBingos;
    CelebrateSoon();
}

void ZidorCard::OnJackpot(const ZidorCallParam& param) {
    if (param.CardIndex != CardIndex) return;
    _isJackpotDue = true;
    CelebrateSoon();
}

void ZidorCard::CelebrateSoon() {
    if (!std::exchange(_isCelebrating, true)) StartRoutine(Celebrate());
}

Routine ZidorCard::Celebrate() {
    co_await NextFrame();
    while (Room() && (_isJackpotDue || _bingosDue)) {
        if (std::exchange(_isJackpotDue, false)) {
            static const Celebration cJackpot{.banner = "jackpot",
                                              .usualTemplate = "Flyoffs/JackpotFlyoff",
                                              .voiceCue = "jackpot",
                                              .sound = "Play_ui_loot_vomit_level_03",
                                              .lastSound = "Play_ui_jackpot",
                                              .isHeardEverywhere = true};
            _isJackpotShown = true;
            Play(cJackpot);
            const TimeSpan end = GetWorld().GameTime.Elapsed() + cLongestJackpot;
            while (_isJackpotShown && GetWorld().GameTime.Elapsed() < end) co_await NextFrame();
            if (std::exchange(_isJackpotShown, false)) _bingosDue.reset();
        } else {
            _bingos = *std::exchange(_bingosDue, std::nullopt);
            Play(CelebrationOf(_bingos));
            if (!CardIsOnScreen()) _actionRegistry->TryTriggerAction("hidden_card_has_bingo"); // nobody sees its banner
        }
        co_await NextFrame();
    }
    _isCelebrating = false;
}

void ZidorCard::Play(const Celebration& celebration) {
    Restart(_zidorDirector);
    if (!ShowBanner(celebration)) _isJackpotShown = false;
    const auto room = Room();
    // If the room shows its own effect for a bingo, that effect also plays the sounds.
    if (!IsBingoShownByRoom() || celebration.voiceCue != std::string_view("zidor")) {
        if (celebration.soundIsFirst) PlaySound(celebration.sound);
        if (const std::string* cue = room->VOAudioCues.Find(celebration.voiceCue)) PlaySound(*cue);
        if (!celebration.soundIsFirst) PlaySound(celebration.sound);
        if (celebration.isHeardEverywhere || CardIsOnScreen()) PlaySound(celebration.lastSound);
    }
    ShowLoot();
}

bool ZidorCard::IsBingoShownByRoom() const { return _card && _card->IsSingleCard->Value() && _card->IsLocked(); }

bool ZidorCard::ShowBanner(const Celebration& celebration) {
    const std::string* roomTemplate = Room()->ZidorFlyoffTemplates.Find(celebration.banner);
    const std::string name = roomTemplate && !roomTemplate->empty() ? *roomTemplate : celebration.usualTemplate;
    if (IsBingoShownByRoom() && name == "Flyoffs/ZidorFlyoff") return false;
    GenericFlyoff* banner = _flyoffs ? _flyoffs->GetFlyoff(name) : nullptr;
    if (banner)
        banner->Init(Owner(), true); // true: the banner moves with the card
    else
        QzLogger::LogError("ZidorCard", "FlyoffManager returned a null Flyoff object.");
    return banner;
}

void ZidorCard::Signal_Vibrate(float) {
    if (_vibrator && WantsVibrations(*_preferences, *_config)) _vibrator->Vibrate();
}

void ZidorCard::ShowLoot() {
    const LootVomitType type = _bingos < 3    ? LootVomitType::ChipsSplashSmall
                               : _bingos == 3 ? LootVomitType::ChipsFountainMedium
                                              : LootVomitType::ChipsFountainLarge;
    const auto burst = CreateBurst(Owner(), "zidor_doobers_target", "UI/ResourceIcons/icon_coin", 100, type);
    burst->ClaimedSound = "Play_ui_doober_chips";
    _actionRegistry->TriggerAction("loot_vomit", burst);
    _actionRegistry->TryTriggerAction("play_doobers_animation");
    PlaySound(_zidorBaseAudioEvent);
    StartRoutine(AnimateDaubs());
}

Routine ZidorCard::AnimateDaubs() {
    const auto sim = _zidorSimProvider->Sim();
    const Ref<ZidorCardData> data = sim->GetZidorCard(CardIndex);
    const bool isSingle = sim->RoomType() == ProtoZidorRoom::ERoomType::Single;
    std::vector<Handle<ZidorDaub>> daubs; // collected first, because more daubs may be placed in the meantime
    for (const Ref<SpaceData>& space : data->Spaces()) {
        const auto found = _daubs.find(FindSpace(space->Value()));
        if (found == _daubs.end() || !found->second) continue;
        ZidorDaub& daub = *found->second;
        if (isSingle) daub.SetSingle();
        if (!isSingle && space->IsPartOfZidor()) daub.SetIsPartOfZidor(true);
        if (!isSingle && space->IsPartOfJackpot()) daub.SetIsPartOfJackpot(true);
        daubs.push_back(found->second);
    }
    for (const Handle<ZidorDaub>& daub : daubs) {
        co_await cBetweenDaubs;
        if (daub) daub->PlayZidorAnimation();
    }
}

} // namespace Brackwen::Client
