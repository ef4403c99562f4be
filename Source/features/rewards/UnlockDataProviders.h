#pragma once
// Data for the dialogs that announce an unlocked casino, an unlocked slot minigame, or the clubs. The dialogs for
// casinos and slots also show the player's new level.
//
//     const auto unlocked = New<CasinoUnlockIntent>();
//     unlocked->PrevLevel = 2, unlocked->NewLevel = 3, unlocked->UnlockedAdventurePoints = {paris};
//     panels->ActivatePanel("CasinoUnlockDialog", UILayerId::LocalPopupLayer,
//                           {{&TypeOf<CasinoUnlockDataProvider>(), unlocked}});
//
// "casino_unlock_goto" takes the player to the casino, and "close_casino_unlock" only closes the dialog. Both trigger
// "casino_unlock_dialog_done" to notify the lobby. "slot_unlock_goto", "close_slot_unlock" and
// "slot_unlock_dialog_done" work the same way for slots.
#include "features/MetaDataProvider.h"
#include "screens/binding/Models.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class UnlockDataProvider : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<UnlockDataProvider>& type);
    void OnRemove() override;

protected:
    void Trigger(const char* action, const Value& param = {}) { _actionRegistry->TryTriggerAction(action, param); }

    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
};

class LevelUpData : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<LevelUpData>& type);

    Own<StringModel> PlayerName;
    Own<IntModel> PlayerLevel, PrevLevel;
    Own<BoundedNumberModel> PlayerLevelProgression{0, 0, 0};
    Own<ArrayModel> LevelUpLoot; // AwardItemModels

protected:
    LevelUpData(const MetaServices& services, int32_t previousLevel);
};

class CasinoUnlockData final : public LevelUpData {
public:
    CasinoUnlockData(const MetaServices& services, const CasinoUnlockIntent& intent);
    static void Describe(DescriptionOf<CasinoUnlockData>& type);

    const Ref<AdventurePoint> UnlockedAdventurePoint;

    Own<StringModel> UnlockedCasinoName;
    Own<SpriteModel> UnlockedCasinoImage;
    Own<IntModel> PrevMaxStamina, NewMaxStamina; // limits up to which chips refill automatically
    Own<BoolModel> StaminaIncreased;
};

class CasinoUnlockDataProvider final : public UnlockDataProvider {
public:
    static void Describe(DescriptionOf<CasinoUnlockDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;

    Ref<CasinoUnlockData> _casinoUnlockData;
};

class SlotUnlockData final : public LevelUpData {
public:
    SlotUnlockData(const MetaServices& services, const SlotUnlockIntent& intent);
    static void Describe(DescriptionOf<SlotUnlockData>& type);

    Own<StringModel> UnlockedSlotName, UnlockedSlotDescription;
    Own<SpriteModel> UnlockedSlotImage, UnlockedSlotBackgroundImage;
};

class SlotUnlockDataProvider final : public UnlockDataProvider {
public:
    static void Describe(DescriptionOf<SlotUnlockDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;

    Ref<SlotUnlockData> _slotUnlockData;
};

class ClubsUnlockDataProvider final : public UnlockDataProvider {
public:
    static void Describe(DescriptionOf<ClubsUnlockDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override {}
};

} // namespace Brackwen::Client
