#pragma once
// The games that players can play besides bingo. All of them are slot machines (SlotsManager.h).
//
//     "minigames": {"chips": {"type": "Slots", "slots_game_data": "brisvanechips", "stat_id": "stats.slots",
//                             "cost_per_play": [{"spendable": "Sim.Resources.Chips", "amount": "BetAmount"}]}}
#include "core/localization/LocalizedString.h"
#include "game/MetaSimContext.h"
#include "game/resources/ProtoCosts.h"
#include "game/resources/ProtoResource.h"
#include "game/stats/ProtoStat.h"

namespace Brackwen::Sim::Proto {

class ProtoSlotsGame;

class IMinigameCostContext : public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<IMinigameCostContext>& type);
    virtual int32_t GetBetAmount() const = 0;
};

enum class eMinigameType : int32_t { Basic, Slots };
void Describe(DescriptionOf<eMinigameType>& type);

class ProtoMinigame final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoMinigame>& type);

    Ref<ProtoRequirement<MetaSimContext>> FeatureUnlockRequirement;
    bool Enabled = true;
    ProtoRef<ProtoStat> StatId; // counts how often the minigame is played
    std::string TelemetryName, FriendlyName, ShortName, Description, Background;
    std::string Image, CurrencyIcon, RewardPileImage;
    eMinigameType MinigameType = eMinigameType::Basic;
    ProtoRef<ProtoSlotsGame> SlotsGameData;
    Ref<ProtoCosts<IMinigameCostContext>> CostPerPlay;
};

// The settings common to all slot machines. SlotsGame_BrisvaneChips.h and SlotsGame_BrisvaneDiamonds.h add the settings
// specific to each machine. All amounts are multiplied by GlobalMultiplier.
class ProtoSlotsGame : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSlotsGame>& type);

    std::string GameId() const { return std::string(ProtoName()); }

    Array<std::string> SymbolNames; // symbols are indices into this list
    int32_t BaseBetAmount = 0;
    int32_t GlobalMultiplier = 1;
    ProtoRef<ProtoResource> ResourceIn, ResourceOutPrimary, ResourceOutSecondary;
    Array<int32_t> PayoutMultipliers; // indexed by bet level
    int32_t PaylineCount = 0;
    Array<int32_t> JackpotValues; // by jackpot level, starting at 1
    Array<int32_t> CelebrationLevelThresholds;
    Array<std::string> CelebrationLevels; // for wins below the first threshold, the second, …
    std::string OutOfCurrencyBehavior;
    Ref<LocalizedString> OutOfCurrencyTitle, OutOfCurrencyMessage, OutOfCurrencyButtonLabel;
};

} // namespace Brackwen::Sim::Proto
