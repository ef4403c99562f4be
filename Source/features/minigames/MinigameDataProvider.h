#pragma once
// The screen data of an open minigame's dialog. It also sends the commands that play the minigame.
//
//     panels->ActivatePanel("SlotsMinigameDialog", UILayerId::LocalPopupLayer3,
//                           {{&TypeOf<SlotsMinigameDataProvider>(), minigameIntent}});
//     registry->TriggerAction("play_slots");      // triggers "minigame_play_animation", with or without loot
#include "core/events/Subscriber.h"
#include "core/random/LCGRandom.h"
#include "game/MetaSimulation.h"
#include "game/loot/LootEvents.h"
#include "game/zidor/minigames/Minigames.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/binding/Models.h"
#include "screens/binding/models/ResourceModels.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/root/UIManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using MinigameCostModel = CostModel<IMinigameCostContext>;

// Returns the context for calculating the cost of a play.
Ref<IMinigameCostContext> MinigameCostContext(const Ref<MetaSimulation>& sim, const Ref<ProtoMinigame>& minigame,
                                              int32_t bet = 1);

class MinigameDataProvider : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<MinigameDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // without a MinigameIntent, does nothing

    const Ref<ProtoMinigame>& Minigame() const noexcept { return _minigame; }

    Own<StringModel> FriendlyName, Description;
    Own<SpriteModel> Background;
    Ref<MinigameCostModel> CostToPlay; // cost with the minimum bet
    Own<BoolModel> CanAfford;

protected:
    virtual int32_t Bet() const { return 1; }
    void UpdateCanAfford();

    Ref<UIActionRegistry> _actionRegistry;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;

private:
    Ref<IProtoResolver> _protoResolver;
    Ref<ProtoMinigame> _minigame;
};

class SlotsMinigameDataProvider final : public MinigameDataProvider {
public:
    static void Describe(DescriptionOf<SlotsMinigameDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;
    void OnRemove() override;

    // Returns true until the player's simulation has started the machine. The command may have to wait for an earlier
    // one.
    bool IsStarting() const { return _start && !_start.HasEnded(); }
    bool HasSpun() const noexcept { return _hasSpun; } // false if the last requested spin wasn't possible

    Own<IntModel> BetLevel{1};
    Ref<MinigameIntent> Intent; // stays the same while the store covers the machine

protected:
    int32_t Bet() const override { return BetLevel->Value(); }

private:
    void OnSpin();
    void SetBetLevel(int32_t betLevel);
    void OnLoot(const LootGeneratedEvent& event) { _loot = event.Loots; }
    Task<> Spin();

    Ref<DeferredClient::CommandDispatcher> _commandDispatcher;
    Ref<QzAudioManager> _audio;
    WeakRef<UIManager> _ui; // tells the player why they can't play
    std::vector<GeneratedLoot> _loot;
    Task<> _start;
    bool _hasSpun = false;
    bool _hasPlayerLeft = false; // true even while the dialog is still closing
    Subscriber _spinSubscriber;
    ActionSubscriber _actions;
};

// The dice minigame.
class BasicMinigameDataProvider final : public MinigameDataProvider {
public:
    static void Describe(DescriptionOf<BasicMinigameDataProvider>& type);
    void OnAdd() override;
    void OnRemove() override;

    // Rolls the dice, then shows the rewards of a paid play. Currently, only tests call this function.
    void PostMinigame(std::vector<GeneratedLoot> loot);

    Own<BoolModel> SceneReady; // true if the player can play

private:
    void OnAnimationFinished();
    void OnReady() { SceneReady->Set(true); }
    void OnSceneClosed() { SceneReady->Set(false); }

    WeakRef<Container> _container;
    std::vector<GeneratedLoot> _loot;
    LCGRandom _random; // only for the numbers shown on the dice
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
