#include "features/rewards/UnlockDataProviders.h"

#include "features/hud/PlayerLevels.h"
#include "features/settings/GlobalDataProviders.h"
#include "game/adventures/AdventurePoint.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/minigames/Minigames.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(LevelUpData, NamedModelCollection, PlayerName, PlayerLevel, PrevLevel, PlayerLevelProgression,
               LevelUpLoot)
QZ_SCREEN_DATA(CasinoUnlockData, LevelUpData, UnlockedCasinoName, UnlockedCasinoImage, PrevMaxStamina, NewMaxStamina,
               StaminaIncreased)
QZ_SCREEN_DATA(SlotUnlockData, LevelUpData, UnlockedSlotName, UnlockedSlotDescription, UnlockedSlotImage,
               UnlockedSlotBackgroundImage)

void UnlockDataProvider::Describe(DescriptionOf<UnlockDataProvider>& type) {
    type.Base<MetaDataProvider>();
    type.Injects(&UnlockDataProvider::_actionRegistry);
}

void UnlockDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

LevelUpData::LevelUpData(const MetaServices& services, int32_t previousLevel) : PrevLevel(previousLevel) {
    const Sim::Meta::Player& player = *services.Player->Player();
    PlayerName->Set(player.Name());
    PlayerLevel->Set(player.Level());
    ShowLevelProgress(*PlayerLevelProgression, player);
    for (const Sim::PotentialLoot& loot : LootOfLevel(services, player.Level()))
        LevelUpLoot->Add(AwardItemOf(loot, std::max(loot.LowerRange, loot.UpperRange), services));
}

CasinoUnlockData::CasinoUnlockData(const MetaServices& services, const CasinoUnlockIntent& intent)
    : LevelUpData(services, intent.PrevLevel), UnlockedAdventurePoint(intent.UnlockedAdventurePoints.back()) {
    UnlockedCasinoName->Set(Translated(UnlockedAdventurePoint->Proto()->FriendlyName));
    UnlockedCasinoImage->Set(UnlockedAdventurePoint->Proto()->Background);
    const auto& chips = services.Player->Resources()->Chips();
    PrevMaxStamina->Set(chips->PrevStackSoftLimit());
    NewMaxStamina->Set(chips->StackSoftLimit());
    StaminaIncreased->Set(PrevMaxStamina->Value() < NewMaxStamina->Value());
}

QZ_SCREEN_DATA(CasinoUnlockDataProvider, UnlockDataProvider, _casinoUnlockData)

void CasinoUnlockDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto unlocked = intent.As<CasinoUnlockIntent>();
    // The content may open the dialog even if nothing was unlocked.
    if (!unlocked || unlocked->UnlockedAdventurePoints.empty()) return;
    _casinoUnlockData = New<CasinoUnlockData>(MetaServices(*_container.Lock()), *unlocked);
}

void CasinoUnlockDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = CasinoUnlockDataProvider;
    _actions.On(_actionRegistry, "close_casino_unlock", this,
                [](Self& self) { self.Trigger("casino_unlock_dialog_done"); });
    _actions.On(_actionRegistry, "casino_unlock_goto", this, [](Self& self) {
        self.Trigger("cancel_all_popup_queues");
        const Ref<CasinoUnlockData>& shown = self._casinoUnlockData;
        self.Trigger("casino_unlock_dialog_done", shown ? Value(shown->UnlockedAdventurePoint) : Value());
    });
}

SlotUnlockData::SlotUnlockData(const MetaServices& services, const SlotUnlockIntent& intent)
    : LevelUpData(services, intent.PrevLevel) {
    const Ref<ProtoMinigame>& slot = intent.UnlockedSlots.back();
    UnlockedSlotName->Set(Translated(slot->FriendlyName));
    UnlockedSlotDescription->Set(Translated(slot->Description));
    UnlockedSlotImage->Set(slot->Image);
    UnlockedSlotBackgroundImage->Set(slot->Background);
}

QZ_SCREEN_DATA(SlotUnlockDataProvider, UnlockDataProvider, _slotUnlockData)

void SlotUnlockDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto unlocked = intent.As<SlotUnlockIntent>(); unlocked && !unlocked->UnlockedSlots.empty())
        _slotUnlockData = New<SlotUnlockData>(Services(), *unlocked);
}

void SlotUnlockDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = SlotUnlockDataProvider;
    _actions.On(_actionRegistry, "close_slot_unlock", this,
                [](Self& self) { self.Trigger("slot_unlock_dialog_done", false); });
    _actions.On(_actionRegistry, "slot_unlock_goto", this, [](Self& self) {
        self.Trigger("cancel_all_popup_queues"); // no popup may open over the slot game
        self.Trigger("slot_unlock_dialog_done", true);
    });
}

void ClubsUnlockDataProvider::Describe(DescriptionOf<ClubsUnlockDataProvider>& type) {
    type.Base<UnlockDataProvider>();
    type.Constructor<>();
}

} // namespace Brackwen::Client
