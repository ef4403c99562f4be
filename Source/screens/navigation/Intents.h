#pragma once
// Intents tell states and screens what to show. The code that opens a screen fills in its intent:
//
//     const auto intent = New<PreZidorIntent>();
//     intent->ZidorRoomProto = room;
//     state->DoTransition("enter_metagame", intent);
//
// Intents that use types known to only one screen are declared with that screen.
#include "content/ProtoRef.h"
#include "core/vectors/Vector3.h"
#include "engine/scene/SceneObject.h"
#include "game/loot/GeneratedLoot.h"
#include "game/loot/LootEvents.h"
#include "game/zidor/Names.h"
#include "runtime/tasks/Task.h"
#include "screens/binding/IIntent.h"
#include "screens/navigation/ILoadingScreen.h"
#include "screens/ui/layers/UILayerId.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Brackwen::Sim::Adventures {
class AdventurePoint;
}
namespace Brackwen::Sim::Meta {
class MetaSimulation;
class PowerupsBundle;
class RewardsReport;
} // namespace Brackwen::Sim::Meta
namespace Brackwen::Sim::Proto {
class ProtoMinigame;
class ProtoPrizeBox;
class ProtoSticker;
class ProtoZidorBetLevel;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Client {

using Sim::Adventures::AdventurePoint;
using Sim::Proto::ProtoZidorRoom;

struct IntentRecord : public Object, public IIntent {};

// For screens that need no more than a few named values.
struct Intent final : IntentRecord {
    void AddExtra(const Value& key, Value value) { extras[key] = std::move(value); }
    bool HasExtra(const Value& key) const { return extras.Contains(key); }
    Value GetExtra(const Value& key, Value defaultValue = {}) const {
        const Value* found = extras.Find(key);
        return found ? *found : defaultValue;
    }
    Dictionary<Value, Value> extras;
};

// Screens before the lobby.
struct LoadingStateIntent : IntentRecord {
    Ref<ILoadingState> LoadingState;
};
struct TermsOfServiceIntent : LoadingStateIntent {
    int32_t CurrentAgreementsVersion = 0;
    bool HasPreviouslyAgreed = false;
};
struct AgeVerificationIntent final : TermsOfServiceIntent {
    int32_t CurrentAge = 0, AgeRequirement = 0;
};

// The lobby.
enum class MetaGameSubState : int32_t { Territory, Quests, Guild, Gacha };
void Describe(DescriptionOf<MetaGameSubState>& type);
struct MetaGameIntent final : IntentRecord {
    MetaGameSubState ShowSubstate = MetaGameSubState::Territory;
};
struct MetaHudIntent final : IntentRecord {
    std::string Title;
    std::vector<int32_t> ResourceProtoIds;
    bool ShowCog = false, ShowBack = false;
};
struct MetaSimIntent final : IntentRecord {
    Ref<MetaSimulation> MetaSim;
};
struct QuestsIntent final : IntentRecord {};
struct GuildIntent final : IntentRecord {};
struct DailyRewardIntent final : IntentRecord {};
struct FeedbackIntent final : IntentRecord {};
struct MOTDIntent final : IntentRecord {};
struct ThankYouPurchaseIntent final : IntentRecord {};
struct ChatIntent final : IntentRecord {
    enum class eChannel : int32_t { Primary };
    eChannel StartingView = eChannel::Primary;
};
struct InitSocialIntent final : IntentRecord {
    bool IsAuthenticationOnly = false, NameExpired = false;
    std::string Name; // the name that the player has entered so far
};
struct ProfileIntent final : IntentRecord {};
struct SettingsIntent final : IntentRecord {
    bool isGameplayState = false; // whether the settings were opened during a round
};
struct SocialProfileIntent final : IntentRecord {
    int64_t qzid = 0;
};

// Announcements of newly unlocked content.
struct CasinoUnlockIntent final : IntentRecord {
    int32_t NewLevel = 0, PrevLevel = 0;
    std::vector<Ref<AdventurePoint>> UnlockedAdventurePoints;
};
struct RoomUnlockIntent final : IntentRecord {
    Ref<ProtoZidorRoom> UnlockedZidorRoom;
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
};
struct SlotUnlockIntent final : IntentRecord {
    int32_t NewLevel = 0, PrevLevel = 0;
    std::vector<Ref<ProtoMinigame>> UnlockedSlots;
};
struct ClubsUnlockIntent final : IntentRecord {};

// A round, and its results.
enum class ShowPreZidorPlacement : int32_t { Normal, Quest, AfterZidorGame };
struct PreZidorIntent final : IntentRecord {
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
    Ref<ProtoZidorRoom> ZidorRoomProto;
    ShowPreZidorPlacement Placement = ShowPreZidorPlacement::Normal;
};
struct PayTableIntent final : IntentRecord {
    Ref<ProtoZidorRoom> ZidorRoom;
};
struct PowerupRollIntent final : IntentRecord {
    Ref<ProtoZidorRoom> ZidorRoom;
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
    int32_t NumCards = 0;
    Ref<ProtoZidorBetLevel> BetLevel;
    int32_t CardValue = 0;
    std::vector<SpendableAndAmount> CostToPlay;
    Ref<Sim::Meta::PowerupsBundle> Bundle; // the bundle that the player has selected; null selects the latest
    Task<bool> Roll;                       // the latest roll for another bundle; may still be running
};
struct AwardsIntent final : IntentRecord {
    Ref<ProtoZidorRoom> ProtoRoom;
    std::vector<Ref<Sim::ZidorCardData>> ZidorCards;
    Ref<Sim::Meta::RewardsReport> Report;
    Ref<ProtoZidorBetLevel> BetLevel;
};
struct PostGameStickerBookIntent final : IntentRecord {
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
    std::vector<GeneratedLoot> Stickers, AlsoFound; // stickers and other loot from the round's chests
    std::vector<ExcessLootGrantedEvent> ExcessLootGrants;
    Dictionary<Ref<ProtoSticker>, int32_t> StickerStartAmounts;
};
struct ReconnectIntent final : IntentRecord {
    std::vector<GeneratedLoot> Loot;
    bool FailedToStartMatch = false;
};

// Rewards.
struct SimpleRewardsIntent final : IntentRecord {
    std::vector<GeneratedLoot> Loot;
    int32_t PrizeBoxNumber = -1, PrizeBoxTotal = -1, MilestoneIndex = -1; // -1 if there is no prize box or milestone
    std::string EconSource;
};
struct PrizeBoxRewardsIntent final : IntentRecord {
    Ref<Sim::Proto::ProtoPrizeBox> ProtoPrizeBox;
    std::vector<GeneratedLoot> Loot;
    int32_t MilestoneIndex = 0;
    std::string EconSource;
};
struct StarUpIntent final : IntentRecord {
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
    int32_t PreviousStars = 0;
    std::vector<GeneratedLoot> Rewards;
};
struct MinigameIntent final : IntentRecord {
    ProtoRef<ProtoMinigame> Proto;
    Ref<MetaSimulation> MetaSim;
    int64_t Bet = 0; // the slot machine's current bet; 0 until the machine has started
};
struct LootContainerOvenIntent final : IntentRecord {};
struct LootContainerIntent final : IntentRecord {
    std::vector<std::vector<GeneratedLoot>> LootContainers;
};
struct LootVomitIntent final : IntentRecord { // rewards that fly across the screen
    enum class DooberType : int32_t { Mystery, Resource, Gear, MetaCharacter };
    DooberType Type = DooberType::Mystery;
    UILayerId Layer = UILayerId::LocalPopupLayer;
    int32_t Quantity = 1;
    Engine::Handle<Engine::SceneObject> SourceObject;
    Vector3<float> Origin;
};

struct ScoreboardIntent final : IntentRecord {
    struct Tab {
        std::string TabName, ScoreboardName;
        int32_t NumItems = 0;
    };
    std::string Title, Subtitle;
    std::vector<Tab> Scoreboards;
};

} // namespace Brackwen::Client
