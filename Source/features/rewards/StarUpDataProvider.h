#pragma once
// Data for the dialog that celebrates a casino's new star. The dialog fills in the star, makes the rewards fly to the
// HUD, and announces new rooms.
//
//     const auto star = New<StarUpIntent>();
//     star->AdventurePoint = casino, star->PreviousStars = 1, star->Rewards = loot;
//     panels->Open<StarUpDataProvider>(star);
//
// The dialog triggers "star_up_show_stars" and "star_up_show_star_doobers" during its animation, and "star_up_finished"
// at the end.
#include "features/MetaDataProvider.h"
#include "screens/binding/Models.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class StarData final : public NamedModelCollection {
public:
    explicit StarData(bool isFilled) : IsFilled(isFilled) {}
    static void Describe(DescriptionOf<StarData>& type);

    Own<BoolModel> IsFilled, ShowFX;
};

class StarUpData final : public NamedModelCollection {
public:
    StarUpData(const Ref<Container>& services, const StarUpIntent& intent);
    static void Describe(DescriptionOf<StarUpData>& type);

    void ShowNewStars();
    void ShowStarLootVomit();
    void ClaimRewards();

    const Ref<AdventurePoint> Casino;

    Own<ArrayModel> Stars;         // StarData objects
    Own<ArrayModel> Rewards;       // GeneratedLootItemData objects
    Own<ArrayModel> UnlockedRooms; // RoomSelectionModels
    Own<LootVomitModel> StarLootVomit;

private:
    void AnnounceRooms();

    const MetaServices _services;
    const int32_t _previousStars, _newStars;
};

class StarUpDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"StarUpDialog", UILayerId::LocalPopupLayer5};
    static constexpr const char* STAR_DOOBER_ID = "stars";

    static void Describe(DescriptionOf<StarUpDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // throws InvalidCastException unless it's a StarUpIntent
    void OnAdd() override;
    void OnRemove() override;

    Ref<StarUpData> _starUpData;

private:
    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
    bool _isFinished = false; // the player has collected the rewards
};

} // namespace Brackwen::Client
