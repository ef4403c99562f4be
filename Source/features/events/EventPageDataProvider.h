#pragma once
// The page of a live event: the player's progress, the stickers of the current level, and the reward for them. If that
// is a bonus round, also what the player has saved for it.
//
//     actions->TriggerAction("event_show_main_page", EventPopupParam{event, "roundel"});
//
//     {"type": "ButtonControl", "DataKey": "EventStickers", "Result": "DataAction", "ActionName": "Collect"}
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "go_to_last_casino_for_event"}
//
// A collection that is turned in flies to the marker, which moves on to the next level, where the reward waits
// (EventTurnIn.cpp).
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
    std::string EntryType; // cPostGame, or how else the player has come
};

// The panel with the event's page; empty if it has none.
std::string PageOf(const Ref<Sim::Meta::ScheduledEvent>& event);

class EventPageDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<EventPageDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // an EventPageIntent
    void OnAdd() override;
    void OnRemove() override;

    bool IsBonusRoundEvent() const { return _event && _event->IsBonusRoundEvent(); }
    void SetBonusRoundStickerProgress(); // after the page has counted up to it

    // The way through the levels.
    Own<ArrayModel> ProgressGroups;                          // ProgressGroupModels
    Own<BoundedNumberModel> EventProgress{0.0f, 1.0f, 0.0f}; // the last completed level, of those that are shown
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

    // The parts of the page that are shown by now (EventPageDialog.h).
    Own<BoolModel> HowToPlayEnabled, PlayEnabled, TimerEnabled, TurnInEnabled, TurnInSequenceRunning;
    Own<IntModel> BonusRoundPlayTurnInSequence{-1}; // 1: the last sticker has come; 0: one more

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
    bool _isOpeningBox = false; // the box's dialog isn't that of the level
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
