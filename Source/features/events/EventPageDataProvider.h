#pragma once
// The data of a live event's page: the player's progress, the stickers of the current level, and the reward for
// completing them. In a bonus round, the reward includes chips that were saved from the player's bets.
//
//     actions->TriggerAction("event_show_main_page", EventPopupParam{event, "roundel"});
//
//     {"type": "ButtonControl", "DataKey": "EventStickers", "Result": "DataAction", "ActionName": "Collect"}
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "go_to_last_casino_for_event"}
//
// When the player turns in a collection, its stickers fly to the marker on the track. The marker then moves to the next
// level, and the player receives the reward (EventTurnIn.cpp).
#include "features/MetaDataProvider.h"
#include "features/events/EventTrack.h"
#include "features/rewards/PotentialLootItemData.h"
#include "features/stickers/StickerCollectionModel.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct EventPageIntent final : IntentRecord {
    static constexpr const char* cPostGame = "post_game"; // opened after a round that completed the collection

    Ref<Sim::Meta::ScheduledEvent> Event;
    std::string EntryType; // where the page was opened from: cPostGame, "roundel", "carousel" …
};

// Returns the name of the panel with the event's page, or an empty string if the event has no page.
std::string PageOf(const Ref<Sim::Meta::ScheduledEvent>& event);

class EventPageDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<EventPageDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects an EventPageIntent
    void OnAdd() override;
    void OnRemove() override;

    bool IsBonusRoundEvent() const { return _event && _event->IsBonusRoundEvent(); }
    void SetBonusRoundStickerProgress(); // updates TotalStickerProgress, unless all stickers are complete

    // The track with the levels.
    Own<ArrayModel> ProgressGroups;                          // ProgressGroupModels
    Own<BoundedNumberModel> EventProgress{0.0f, 1.0f, 0.0f}; // index of the last completed level
    Own<FloatModel> ProgressMarkerPlacementPercent;          // 0 to 1
    Own<ColorModel> LeftPaddingColor{Color{1, 1, 1, 1}}, RightPaddingColor{Color{1, 1, 1, 1}};
    Own<BoolModel> InRepeatableEndStage;

    // The current level.
    Ref<StickerCollectionModel> EventStickers;
    Own<BoundedNumberModel> TotalStickerProgress{0, 1, 0};
    Own<StringModel> TotalStickerProgressValue; // "80%"
    Own<BoolModel> IsFullStickerProgress;
    Own<SpriteModel> ProgressBarTexture, ProgressionImageModel, CurrentProgressImage;
    Own<BoolModel> ShowImageProgress;
    Own<ArrayModel> BonusRoundPiggyLootItem; // a single PotentialLootItemData for all chips
    Own<ArrayModel> BonusRoundLootItems;     // PotentialLootItemDatas for all other rewards

    // The event.
    Ref<TimerModel> EventTimer;
    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<DictionaryModel<ColorModel>> ColorFields;
    Own<BoolModel> PostGameMode, Boosted, ShowBoostInfoPage;

    // The state of the page's animations (EventPageDialog.h). Each "…Enabled" model becomes true when its element
    // appears.
    Own<BoolModel> HowToPlayEnabled, PlayEnabled, TimerEnabled, TurnInEnabled, TurnInSequenceRunning;
    Own<IntModel> BonusRoundPlayTurnInSequence{-1}; // -1 during the intro; then 1 if all stickers are complete, else 0

private:
    using Loot = std::vector<GeneratedLoot>;

    void ShowEvent(const EventPageIntent& page);
    void UpdateEventProgress(bool isFirst);
    void ShowTrack();
    void ShowStickerProgress(const Sim::Proto::ProtoStickerCollection& collection);
    void ShowBonusRound(const Sim::Proto::ProtoStickerCollection& collection);
    void ShowProgressImage();
    void RefreshStickers();
    bool IsBoosted() const;
    void Trigger(const char* action, const Value& param = {}) const;

    void OnSimpleRewardsClosed();
    void CloseBonusRoundMainScreen();
    void OnBonusRoundPiggyRewardClick();
    void OnBoostButtonClicked();
    void OnPlayButtonTapped();

    // Turning in a collection (EventTurnIn.cpp).
    void OnCollectionTurnedIn(const Loot& loot);
    Task<> TurnIn(Loot loot);
    Task<> FlyStickers();
    Task<> MoveMarker(float from); // moves the marker to the next level
    Task<> TurnInBonusRound(Loot loot);
    Task<> FlyBonusLoot(Loot loot);

    Ref<Sim::Meta::ScheduledEvent> _event;
    EventTrack _track;
    int32_t _stickerPercent = 0;
    bool _isOpen = false;
    bool _isOpeningBox = false; // true while the open rewards dialog belongs to a prize box, not to the level
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
