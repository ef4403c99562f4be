#include "features/rewards/StarUpDataProvider.h"

#include "features/prebingo/RoomSelectionModel.h"
#include "features/rewards/CombinedLoot.h"
#include "features/rewards/GeneratedLootItemData.h"
#include "features/rewards/RewardFlights.h"
#include "game/zidor/content/RoomContexts.h"
#include "screens/ui/effects/LootVomitProvider.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(StarData, NamedModelCollection, IsFilled, ShowFX)
QZ_SCREEN_DATA(StarUpData, NamedModelCollection, Stars, Rewards, UnlockedRooms, StarLootVomit)

StarUpData::StarUpData(const Ref<Container>& services, const StarUpIntent& intent)
    : Casino(intent.AdventurePoint), _services(*services), _previousStars(intent.PreviousStars),
      _newStars(Casino->Stars) {
    for (int32_t star = 0; star < Casino->Proto()->MaxStars(); ++star) Stars->Add(New<StarData>(star < _previousStars));
    for (const GeneratedLoot& loot : CombineLoot(intent.Rewards))
        if (const auto item = GeneratedLootItemData::Create(loot, _services.Actions)) Rewards->Add(item);
    AnnounceRooms();
}

// Announces each new room once. If the casino has only one open room, the player already knows it.
void StarUpData::AnnounceRooms() {
    const auto context = New<UnlockableRoomContext>(Casino);
    const auto isMet = [&](const auto& requirement) { return !requirement || requirement->CheckRequirements(context); };
    std::vector<Ref<ProtoZidorRoom>> open;
    for (const auto& each : Casino->Proto()->ProtoRooms)
        if (const auto room = each.Proto(); isMet(room->UnlockRequirement) && isMet(room->VisibilityRequirement))
            open.push_back(room);
    if (open.size() < 2) return;

    const RoomSelectionModel::Services roomServices{_services.Player, _services.Actions};
    for (const Ref<ProtoZidorRoom>& room : open) {
        const auto* state = Casino->ActiveZidorRooms.Find(room);
        if (!state || (*state)->HasSeenStarUpRoomUnlock) continue;
        if (!room->SuppressUnlockCelebration) // rooms without a celebration have been open from the start
            UnlockedRooms->Add(New<RoomSelectionModel>(room, Casino, std::nullopt, roomServices));
        const auto seen = New<SeenRoomUnlockCmd>();
        seen->AdventurePointRef = Casino;
        seen->ZidorRoom = room;
        seen->HasSeenStarUpRoomUnlock = true;
        _services.Commands->Dispatch(seen);
    }
}

void StarUpData::ShowNewStars() {
    for (int32_t i = 0; i < std::min(_newStars, Stars->Count()); ++i)
        if (const auto star = Stars->At<StarData>(i); star->IsFilled->Set(true)) star->ShowFX->Set(true);
}

void StarUpData::ShowStarLootVomit() {
    if (_previousStars >= _newStars) return;
    const auto flight = LootVomitProvider::GenerateGenericLootVomitData(StarUpDataProvider::STAR_DOOBER_ID, "", 1,
                                                                        LootVomitType::CasinoStarUp, 1, 1);
    flight->WhenArrived([actions = _services.Actions] { actions->TryTriggerAction("HUD_update_stars"); });
    StarLootVomit->Set(flight);
}

void StarUpData::ClaimRewards() {
    for (const Ref<ModelBase>& each : *Rewards) {
        const auto item = each.Cast<GeneratedLootItemData>();
        if (!item->Loot.ProtoAs<ProtoResource>()) continue;
        _services.Audio->PostEvent("Play_ui_loot_vomit_level_01");
        item->LootVomitModel->Set(FlightToHUD(item->Loot, _services.Actions));
    }
}

void StarUpDataProvider::Describe(DescriptionOf<StarUpDataProvider>& type) {
    using Self = StarUpDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    type.Field("_starUpData", &Self::_starUpData);
    type.Injects(&Self::_actionRegistry);
}

void StarUpDataProvider::Initialize(const Ref<IIntent>& intent) {
    _starUpData = New<StarUpData>(_container.Lock(), *intent.Cast<StarUpIntent>());
}

void StarUpDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = StarUpDataProvider;
    _actions.On(_actionRegistry, "star_up_show_stars", this, [](Self& self) { self._starUpData->ShowNewStars(); });
    _actions.On(_actionRegistry, "star_up_show_star_doobers", this,
                [](Self& self) { self._starUpData->ShowStarLootVomit(); });
    _actions.On(_actionRegistry, "star_up_finished", this, [](Self& self) {
        self._isFinished = true;
        self._starUpData->ClaimRewards();
        const Ref<Container> services = self._container.Lock();
        if (services->Has<IUITelemetry>())
            services->Resolve<IUITelemetry>()->EmitUIInteractionEvent("Claimed_Star_Up",
                                                                      self._starUpData->Casino->Proto()->FriendlyName);
    });
}

void StarUpDataProvider::OnRemove() {
    _actionRegistry->TryTriggerAction("HUD_update_stars"); // even if the star hasn't reached the HUD yet
    if (!_isFinished) _actionRegistry->TryTriggerAction("update_hud_resources_instant"); // no reward flies to the HUD
    if (Services().Reviews) Services().Reviews->ShowRateUsPopupImmediately();
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

} // namespace Brackwen::Client
