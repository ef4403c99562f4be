#include "features/rewards/LootContainerDataProvider.h"

#include "features/rewards/RewardFlights.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loot/LootContainers.h"
#include "game/loot/PrizeBoxes.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(LootContainerModel, NamedModelCollection, IsShowing, ShowDoobers, LootVomit)

LootContainerModel::LootContainerModel(std::vector<GeneratedLoot> loot) : ContainerLoot(std::move(loot)) {
    for (const GeneratedLoot& each : ContainerLoot)
        if (each.Type == LootType::Resource || each.Type == LootType::PlayerExperience) {
            const auto flight = New<LootVomitModel>();
            flight->Set(LootVomitProvider::GenerateLootVomitData(each));
            LootVomit->Add(flight);
        }
}

void LootContainerDataProvider::Describe(DescriptionOf<LootContainerDataProvider>& type) {
    using Self = LootContainerDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ShowContinueButton, LootContainers, LootContainerItems, ShowLootContainerItems)
}

void LootContainerDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto chests = intent.As<LootContainerIntent>();
    if (!chests) return;
    for (const std::vector<GeneratedLoot>& loot : chests->LootContainers)
        LootContainers->Add(New<LootContainerModel>(loot));
}

void LootContainerDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    Services().Audio->SetMusic(Services().Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->MusicLobby);
    const Ref<UIActionRegistry>& registry = Services().Actions;
    _actions.On(registry, "loot_container_next_chest", this, &LootContainerDataProvider::NextChest);
    _actions.On(registry, "loot_container_chest_doobers", this, &LootContainerDataProvider::ShowChestDoobers);
    _actions.On(registry, "claim_colectible_prize_box", this, &LootContainerDataProvider::OnClaimReward);
}

void LootContainerDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void LootContainerDataProvider::NextChest() {
    const auto show = [&](bool isShown) {
        if (_current >= 0 && _current < LootContainers->Count())
            LootContainers->At<LootContainerModel>(_current)->IsShowing->Set(isShown);
    };
    show(false);
    ++_current;
    show(true);
    if (_current >= LootContainers->Count()) ShowContinueButton->Set(true);
}

void LootContainerDataProvider::ShowChestDoobers() {
    if (_current < 0 || _current >= LootContainers->Count()) return;
    const auto chest = LootContainers->At<LootContainerModel>(_current);
    if (!chest->ShowDoobers->Set(true)) return; // the chest is already open
    LootContainerItems->Clear();
    for (const GeneratedLoot& loot : chest->ContainerLoot)
        if (const auto item = CreateAwardItemModel(loot)) LootContainerItems->Add(item);
    ShowLootContainerItems->Set(true);
    DeferredClient::ForgetTask(ShowItems(_current == LootContainers->Count() - 1));
}

Task<> LootContainerDataProvider::ShowItems(bool isLast) {
    DeferredClient::ISequencer& sequencer = *Services().Sequencer;
    for (const Ref<ModelBase>& each : ArrayModel::Elements(LootContainerItems->Items())) {
        const auto item = each.Cast<AwardItemModel>();
        item->IsShowing->Set(true);
        co_await sequencer.ScaledDelay(300);
        item->Fly(LootVomitType::ResourceSplashSmall,
                  [actions = Services().Actions, proto = item->Proto, amount = item->Quantity->Value()] {
                      CreditHUD(*actions, proto, HUDCountSeconds(amount));
                  });
    }
    co_await sequencer.ScaledDelay(800);
    if (!isLast) {
        ShowLootContainerItems->Set(false);
        co_await sequencer.ScaledDelay(200);
        LootContainerItems->Clear();
    }
    NextChest();
}

Ref<AwardItemModel> LootContainerDataProvider::CreateAwardItemModel(const GeneratedLoot& loot) {
    const auto box = loot.ProtoAs<Sim::Proto::ProtoPrizeBox>();
    if (box) _boxes[box] += loot.WholeAmount();
    if (!box && loot.Type != LootType::Resource && loot.Type != LootType::PlayerExperience) return nullptr;
    const auto item = New<AwardItemModel>(loot.ProtoAs<ProtoResource>(), loot.WholeAmount(), Services());
    item->UpdateDisplayQuantity(0);
    return item;
}

void LootContainerDataProvider::OnClaimReward() {
    if (_boxes.IsEmpty()) return;
    DeferredClient::ForgetTask(OpenPrizeBoxes(Services(), std::exchange(_boxes, {}), 0, ""));
    Services().Commands->Dispatch(New<ClearPendingLootContainersCmd>());
}

} // namespace Brackwen::Client
