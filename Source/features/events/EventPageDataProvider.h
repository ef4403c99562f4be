#pragma once
// The page of a live event: the player's progress, the stickers of the current level, and the reward for them. In a
// bonus round, the reward includes the chips that the player's bets have saved.
//
//     actions->TriggerAction("event_show_main_page", EventPopupParam{event, "roundel"});
//
//     {"type": "ButtonControl", "DataKey": "EventStickers", "Result": "DataAction", "ActionName": "Collect"}
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "go_to_last_casino_for_event"}
//
// When the player turns in a collection, its stickers fly to the marker on the track. The marker moves on to the next
// level, and the player gets the reward (EventTurnIn.cpp).
#include "features/MetaDataProvider.h"
#include "features/events/EventTrack.h"
#include "features/rewards/PotentialLootItemData.h"
#include "features/stickers/StickerCollectionModel.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct EventPageIntent final : IntentRecord {
    static constexpr const char* cPostGame = "post_game"; // the last round has completed the collection

    Ref<Sim::Meta::ScheduledEvent> Event;
    std::string EntryType; // where the page was opened: cPostGame, "roundel", "carousel" …
};

// The name of the panel with the event's page; empty if the event has no page.
std::string PageOf(const Ref<Sim::Meta::ScheduledEvent>& event);

class EventPageDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<EventPageDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // an EventPageIntent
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
    Own<ArrayModel> BonusRoundPiggyLootItem; // one PotentialLootItemData: all the chips
    Own<ArrayModel> BonusRoundLootItems;     // all other rewards

    // The event.
    Ref<TimerModel> EventTimer;
    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<DictionaryModel<ColorModel>> ColorFields;
    Own<BoolModel> PostGameMode, Boosted, ShowBoostInfoPage;

    // Which parts of the page have already appeared (EventPageDialog.h).
    Own<BoolModel> HowToPlayEnabled, PlayEnabled, TimerEnabled, TurnInEnabled, TurnInSequenceRunning;
    Own<IntModel> BonusRoundPlayTurnInSequence{-1}; // -1 during the intro, then 1 if all stickers are complete, or 0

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

    // A collection is turned in (EventTurnIn.cpp).
    void OnCollectionTurnedIn(const Loot& loot);
    Task<> TurnIn(Loot loot);
    Task<> FlyStickers();
    Task<> MoveMarker(float from); // moves it to the next level
    Task<> TurnInBonusRound(Loot loot);
    Task<> FlyBonusLoot(Loot loot);

    Ref<Sim::Meta::ScheduledEvent> _event;
    EventTrack _track;
    int32_t _stickerPercent = 0;
    bool _isOpen = false;
    bool _isOpeningBox = false; // the rewards dialog that is open belongs to a prize box, not to the level
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
