#include "features/minigames/MinigameSelectDataProvider.h"

#include "core/injection/Container.h"
#include "features/ModelParam.h"
#include "features/lobby/MetaGameDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

static constexpr TimeSpan cDownloadTime = TimeSpan::FromMilliseconds(500);

QZ_SCREEN_DATA(FriendModel, NamedModelCollection, Portrait)
QZ_SCREEN_DATA(MinigameOptionModel, NamedModelCollection, Name, Image, _currencyIcon, _rewardPileImage, CostToPlay,
               ShouldPip, Status, IsUnlocked, LockedReason)

// Returns the unmet requirements, one per line.
static std::string ReasonText(const Sim::Proto::Report& report) {
    std::string text;
    for (const auto& status : report.VisibleRequirementStatuses)
        if (!status.WasMet) text += TextOf(status.UserMessage) + "\n";
    return text;
}

MinigameOptionModel::MinigameOptionModel(const Ref<ProtoMinigame>& minigame, const Ref<MetaSimulation>& sim,
                                         const Ref<IProtoResolver>& resolver)
    : Proto(minigame), Name(Translated(minigame->ShortName)), Image(minigame->Image),
      _currencyIcon(minigame->CurrencyIcon), _rewardPileImage(minigame->RewardPileImage),
      CostToPlay(minigame->CostPerPlay, MinigameCostContext(sim, minigame), resolver),
      ShouldPip(minigame->CostPerPlay->CanPay(MinigameCostContext(sim, minigame))), IsUnlocked(true) {
    if (!minigame->FeatureUnlockRequirement) return;
    const auto report = minigame->FeatureUnlockRequirement->GenerateReport(New<MetaSimContext>(sim));
    IsUnlocked->Set(report.AllRequirementsMet);
    LockedReason->Set(ReasonText(report));
}

void MinigameSelectDataProvider::Describe(DescriptionOf<MinigameSelectDataProvider>& type) {
    using Self = MinigameSelectDataProvider;
    type.Base<BrackwenDataProviderBase>().Implements<IBackHandler>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, MinigameOptions, Friends, NumVouchers, CurrentShownMinigamePanel, IsListShown)
    type.Injects(&Self::_actionRegistry, &Self::_metaSimProvider, &Self::_protoResolver, &Self::_clock, &Self::_audio,
                 &Self::_ui);
}

void MinigameSelectDataProvider::Initialize(const Ref<IIntent>&) {
    UpdateVouchers();
    const auto misc = _protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    for (const auto& minigame : misc->Minigames)
        MinigameOptions->Add(New<MinigameOptionModel>(minigame.Proto(), _metaSimProvider->Sim(), _protoResolver));
    for (const char* portrait : {"FAvatar1", "FAvatar2", "FAvatar3", "MAvatar1", "MAvatar2", "MAvatar3"})
        Friends->Add(New<FriendModel>(std::string("UI/Portraits/") + portrait));
}

void MinigameSelectDataProvider::OnAdd() {
    using Self = MinigameSelectDataProvider;
    BrackwenDataProviderBase::OnAdd();
    _actions.On(_actionRegistry, this,
                {{"play_minigame", &Self::OnEnterMinigame},
                 {"download_minigame", &Self::OnDownloadMinigame},
                 {"exit_minigame", &Self::OnExitMinigame},
                 // If the list closes first (for example, because a notice takes the player to the quests), leaving the
                 // machine doesn't return to the list.
                 {"minigame_select_closed", [](Self& self) { self._actions.UnsubscribeAll(); }}});
}

void MinigameSelectDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

void MinigameSelectDataProvider::Update() {
    IsListShown->Set(!IsMinigameOpen());
    UpdateVouchers(); // vouchers may come from the store or the mailbox, which open above the list
}

void MinigameSelectDataProvider::UpdateVouchers() {
    const auto vouchers = _metaSimProvider->Sim()->Resources()->Find(HardCodedProtoIDs::Resources::Vouchers);
    NumVouchers->Set(vouchers ? vouchers->Current() : 0);
}

void MinigameSelectDataProvider::OnEnterMinigame(const Value& param) {
    const auto option = ModelParam<MinigameOptionModel>(param);
    if (!option) return;
    const auto intent = New<MinigameIntent>();
    intent->Proto = option->Proto;
    intent->MetaSim = _metaSimProvider->Sim();
    const bool isSlots = option->Proto->MinigameType == Sim::Proto::eMinigameType::Slots;
    const Type& provider = isSlots ? TypeOf<SlotsMinigameDataProvider>() : TypeOf<BasicMinigameDataProvider>();
    CurrentShownMinigamePanel->Set(_ui.Lock()->StackPanelManager->ActivatePanel(
        isSlots ? "SlotsMinigameDialog" : "BasicMinigameDialog", UILayerId::LocalPopupLayer3, {{&provider, intent}}));
}

void MinigameSelectDataProvider::OnDownloadMinigame(const Value& param) {
    if (const auto option = ModelParam<MinigameOptionModel>(param)) DeferredClient::ForgetTask(Download(option));
}

Task<> MinigameSelectDataProvider::Download(Ref<MinigameOptionModel> option) {
    option->SetStatus(MinigameOptionModel::eMiniGameStatus::Downloading);
    co_await Delay(*_clock, cDownloadTime);
    option->SetStatus(MinigameOptionModel::eMiniGameStatus::ReadyToPlay);
}

void MinigameSelectDataProvider::OnExitMinigame() {
    _audio->SetMusic("music_slots_lobby");
    _actionRegistry->TryTriggerAction("hide_strip_scene"); // closing a machine shows the city, but the list covers it
}

bool MinigameSelectDataProvider::IsMinigameOpen() const {
    return _ui.Lock()->StackPanelManager->IsPanelActive(CurrentShownMinigamePanel->Value());
}

void MinigameSelectDataProvider::OnBackButtonPressed() {
    if (_ui.Lock()->LoadingScreenIsActive()) return;
    const auto lobby = OwningService()->GetDataProvider<MetaGameDataProvider>();
    const bool isAboveQuests = lobby && lobby->MetaGameData->_showQuests->Value();
    const bool leadsToTheStreet = !isAboveQuests && !IsMinigameOpen(); // otherwise, to the quests or the list
    _actionRegistry->TryTriggerAction("Close");
    if (leadsToTheStreet) _actionRegistry->TryTriggerAction("drevask_strip_camera_zoom_out", CameraMoveParam{});
}

} // namespace Brackwen::Client
