#pragma once
// The screen data of the dialog in which the player picks a minigame. Locked minigames explain how to unlock them.
//
//     panels->Open<MinigameSelectDataProvider>();
//
// The list's buttons trigger "play_minigame" and "download_minigame", with their option as the parameter.
#include "features/minigames/MinigameDataProvider.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class MinigameOptionModel final : public NamedModelCollection {
public:
    enum class eMiniGameStatus : int32_t { NotReady, Downloading, ReadyToPlay };

    MinigameOptionModel(const Ref<ProtoMinigame>& minigame, const Ref<MetaSimulation>& sim,
                        const Ref<IProtoResolver>& resolver);
    static void Describe(DescriptionOf<MinigameOptionModel>& type);

    void SetStatus(eMiniGameStatus status) { Status->Set(static_cast<int32_t>(status)); }

    const Ref<ProtoMinigame> Proto;

    Own<StringModel> Name;
    Own<SpriteModel> Image, _currencyIcon, _rewardPileImage;
    Own<MinigameCostModel> CostToPlay;
    Own<BoolModel> ShouldPip; // true if the player can afford the minigame
    Own<IntModel> Status;
    Own<BoolModel> IsUnlocked;
    Own<StringModel> LockedReason;
};

class FriendModel final : public NamedModelCollection {
public:
    explicit FriendModel(std::string portrait) : Portrait(std::move(portrait)) {}
    static void Describe(DescriptionOf<FriendModel>& type);

    Own<SpriteModel> Portrait;
};

class MinigameSelectDataProvider final : public BrackwenDataProviderBase,
                                         public IBackHandler,
                                         public IPerFrameDataModelUpdate {
public:
    static constexpr DialogPlace cDialog{"MinigameSelectDialog", UILayerId::LocalPopupLayer2};
    static void Describe(DescriptionOf<MinigameSelectDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // ignores the intent
    void OnAdd() override;
    void OnRemove() override;
    void Update() override;
    void OnBackButtonPressed() override;
    bool IsMinigameOpen() const; // returns whether a minigame is open above the list

    Own<ArrayModel> MinigameOptions, Friends;
    Own<IntModel> NumVouchers;
    Own<IntModel> CurrentShownMinigamePanel{-1}; // ID of the last dialog that was opened
    Own<BoolModel> IsListShown{true};            // false while a machine is open above the list

private:
    void OnEnterMinigame(const Value& param);
    void OnDownloadMinigame(const Value& param);
    void OnExitMinigame();
    void UpdateVouchers();
    Task<> Download(Ref<MinigameOptionModel> option);

    Ref<UIActionRegistry> _actionRegistry;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<IProtoResolver> _protoResolver;
    Ref<IClock> _clock;
    Ref<QzAudioManager> _audio;
    WeakRef<UIManager> _ui;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
