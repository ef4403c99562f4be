#include "game/telemetry/RoundTelemetry.h"

#include "game/adventures/ProtoAdventurePoint.h"
#include "game/quests/Stickers.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/round/PowerupManager.h"
#include "game/zidor/round/RoundEvents.h"

namespace Brackwen::Sim {

using namespace Vintrel::Sim::ZidorSim;

JsonObject PowerupFields(const Ref<Proto::ProtoPowerup>& powerup) {
    return {{"powerup_type", powerup ? TextOf(powerup->Behavior) : ""},
            {"powerup_rarity", powerup && powerup->Rarity ? powerup->Rarity->ProtoName() : ""},
            {"powerup_name", powerup ? powerup->ProtoName() : ""}};
}

// Whether the space is part of a called bingo, or of a called jackpot if `isJackpot` is true. If the room is on another
// machine, complete patterns count as called, because the room's response arrives later.
static bool IsInCalledPattern(const ZidorSim& round, const SpaceData& space, bool isJackpot) {
    if (isJackpot ? space.IsPartOfJackpot() : space.IsPartOfZidor()) return true;
    if (!round.LocalClient()) return false;
    const Ref<ZidorCardData> card = space.Card();
    for (int32_t i = 0; i < card->UncalledZidorCount(); ++i)
        if (const auto& pattern = card->GetUncalledZidor(i);
            pattern->IsJackpotPattern == isJackpot && pattern->Covers(space.Index()))
            return true;
    return false;
}

// In rooms with hidden items, the player's cards have no bingo patterns. The only bingo of a card locks the card, and
// includes all of its daubed spaces.
static bool IsInZidor(const ZidorSim& round, const SpaceData& space) {
    return round.RoomType() == ProtoZidorRoom::ERoomType::Single
               ? space.IsDaubed() && space.SpaceState() == ZidorCardData::ECardState::Locked
               : IsInCalledPattern(round, space, false);
}

void RoundTelemetry::EmitTurn(const SpaceData& space, const Ref<Proto::ProtoPowerup>& powerup) const {
    JsonObject turn = PowerupFields(powerup);
    turn.Set("room_id", _round->RoomSim()->SessionID());
    turn.Set("card_number", space.CardIndex());
    turn.Set("turn_number", _round->RoomSim()->GetBallsCalled(_round->Now()));
    turn.Set("ball_number", space.Value());
    turn.Set("zidor_achieved", IsInZidor(*_round, space));
    turn.Set("jackpot_achieved", IsInCalledPattern(*_round, space, true));
    turn.Set("is_scripted_game", _round->IsScriptedGame());
    BrackwenTelemetry::Emit(_receiver, TelemetryType::GameplayLevelTurn, std::move(turn), _round->Now());
}

RoundTelemetry::RoundTelemetry(Ref<ZidorSim> round, Ref<TelemetryReceiver> receiver)
    : _round(std::move(round)), _receiver(std::move(receiver)) {
    // A turn is a daub by the player, even on a locked card. It is reported after the bingos that it completes have
    // been called.
    _subscriber.SubscribeGlobal(_round->EventDispatcher(), [this](const TurnTakenEvent& turn) {
        EmitTurn(*_round->GetZidorCard(turn.CardIndex)->GetSpace(turn.SpaceIndex), turn.Powerup.Proto());
    });
    // Daubs by a powerup only count as turns if the player activated the powerup. If these daubs trigger other
    // powerups, the daubs of those count as well.
    _subscriber.SubscribeGlobal(_round->EventDispatcher(), [this](const DaubedSpaceEvent& daub) {
        const Ref<ProtoPowerup> powerup = daub.FromPowerup._powerupProto.Proto();
        if (!_daubedByPowerup.empty() ||
            (powerup && !daub.FromPowerup.IsFromDaub() && PowerupManager::KindOf(powerup->Behavior).countsAsTurn))
            _daubedByPowerup.push_back(_round->GetZidorCard(daub.CardIndex)->GetSpaceByNumber(daub.Number));
    });
    _subscriber.SubscribeGlobal(_round->EventDispatcher(), [this](const PowerupActivatedEvent& activation) {
        for (const Ref<SpaceData>& space : std::exchange(_daubedByPowerup, {}))
            EmitTurn(*space, activation.PowerupUsed);
    });
    _subscriber.SubscribeGlobal(_round->EventDispatcher(), [this](const LocalPlayerCalledJackpotEvent& jackpot) {
        BrackwenTelemetry::Emit(_receiver, TelemetryType::Jackpot,
                                {{"room", jackpot.ZidorRoom->ProtoName()},
                                 {"casino_name", jackpot.AdventurePoint->FriendlyName},
                                 {"bet_level_tier", jackpot.BetLevel->BetTier},
                                 {"jackpot", jackpot.Pattern->ProtoName()}});
    });
}

static int32_t WholeSeconds(TimeSpan span) { return static_cast<int32_t>(span.ticks / TimeSpan::cTicksPerSecond); }

void RoundTelemetry::End(const GameEndEventParam& end) const {
    const auto& cards = _round->GetZidorCards();
    int32_t bingos = 0, cardsWithBingos = 0, jackpots = 0, cardsWithJackpots = 0;
    int32_t daubs = 0, userDaubs = 0, freeSpaces = 0;
    for (const Ref<ZidorCardData>& card : cards) {
        const bool isLocked = card->CardState() == ZidorCardData::ECardState::Locked; // locked by its only bingo
        const int32_t called = card->CalledZidorCount() > 0 ? card->CalledZidorCount() : isLocked;
        bingos += called;
        cardsWithBingos += called > 0;
        jackpots += card->CalledJackpotCount();
        cardsWithJackpots += card->CalledJackpotCount() > 0;
        for (int32_t index = 0; index < card->Proto()->Count(); ++index) {
            daubs += card->IsDaubed(index);
            userDaubs += card->IsUserDaub(index);
            freeSpaces += card->IsFreeSpace(index);
        }
    }
    const bool hasWon = cardsWithBingos == _round->ZidorCardCount();
    const bool isReveal = _round->RoomType() == ProtoZidorRoom::ERoomType::Single;
    BrackwenTelemetry::Emit(_receiver, TelemetryType::ZidorGameEnd,
                            {{"outcome", end.IsUserQuit ? "quit"
                                         : hasWon       ? "win"
                                                        : "lose"},
                             {"bingos_called", bingos},
                             {"number_of_balls_called", end.NumberOfBallsCalled},
                             {"number_of_daubs", daubs},
                             {"number_of_user_daubs", userDaubs},
                             {"number_of_free_spaces", freeSpaces},
                             {"powerups_used", end.PowerUpsUsed},
                             {"cards_bingoed", cardsWithBingos},
                             {"powerups_placed", end.PowerUpsPlaced},
                             {"casino_powerups_daubed", end.CasinoPowerUpsDaubed},
                             {"jackpots_called", jackpots},
                             {"cards_with_jackpots", cardsWithJackpots},
                             {"boost_active", end.BoostActive},
                             {"event_boost", WholeSeconds(end.BoostTime)},
                             {"auto_hint", WholeSeconds(end.DaubHintsTime)},
                             {"almost_out_of_chips", end.AlmostOutOfChip},
                             {"bet_amount", end.BetAmount},
                             {"cards_played", _round->ZidorCardCount()},
                             {"room_type", isReveal ? "reveal" : "default"},
                             {"room_skin", end.RoomSkin},
                             {"casino_name", end.CasinoName},
                             {"casino_room", end.CasinoRoom},
                             {"pass_point_boost_active", end.PassPointBoostActive},
                             {"pass_point_boost", end.PassPointBoostTime.TotalSeconds()}},
                            _round->Now(), BrackwenTelemetry::Clocks::Always);
}

} // namespace Brackwen::Sim
