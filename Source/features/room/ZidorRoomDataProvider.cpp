#include "features/room/ZidorRoomDataProvider.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/content/ZidorAwards.h"
#include "screens/navigation/TerritorySubstate.h"

namespace Brackwen::Client {

void ZidorRoomDataProvider::Describe(DescriptionOf<ZidorRoomDataProvider>& type) {
    type.Base<ZidorRoomModels>();
    type.Constructor<>();
    type.Injects(&ZidorRoomDataProvider::_container);
}

void ZidorRoomDataProvider::Initialize(const Ref<IIntent>&) {
    _round = New<RoundContext>(*this);
    _container.Lock()->Inject(*_round);
    _round->Misc = _round->Content->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    _round->End = WeakDelegate(this, &ZidorRoomDataProvider::ZidorRoundEnded);
    _pages = New<CardPages>(_round);
    _items = New<HiddenItems>(_round);
    _powerups = New<RoomPowerups>(_round);
    _daubs = New<Daubing>(_round, _powerups, _items);
    _balls = New<BallCalls>(_round, _pages, _daubs);
    _bingos = New<BingoCalls>(_round, _daubs, _items);
    _cheats = New<RoomCheats>(_round, _daubs);
    TerritorySubstate::FirstVisit = false;
    SetupGame();
}

std::vector<Ref<RoundPart>> ZidorRoomDataProvider::Parts() const {
    return {_pages, _items, _powerups, _daubs, _balls, _bingos, _cheats};
}

void ZidorRoomDataProvider::OnAdd() {
    using Self = ZidorRoomDataProvider;
    for (const Ref<RoundPart>& part : Parts()) part->Listen();
    _subscriber.SubscribeGlobal(Sim::SimEventDomains::ZidorSim(), {this, &Self::OnRoundStartTime});
    const auto& presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(presentation, {this, &Self::OnAppStateChanged});
    _subscriber.SubscribeGlobal(presentation, {this, &Self::OnZidorSessionEnded});
    _actions.On(_round->Actions, this,
                {{"show_countdown_timer", &Self::OnShowCountdownTimer},
                 {"ball_loading_hide_complete", &Self::PlayIntroTimeline},
                 {"exit_zidor", &Self::OnExitZidor},
                 {"hide_zidor_room", &Self::OnHideZidorRoom}});
    if (const auto sim = _round->Sim()) sim->CheckRoundStartEvent(true); // the start may already have been announced
}

void ZidorRoomDataProvider::OnRemove() {
    for (const Ref<RoundPart>& part : Parts()) part->StopListening();
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    ZidorGameConnection->Cleanup();
    ZidorRoomModels::OnRemove();
}

void ZidorRoomDataProvider::Update() {
    const auto sim = _round->Sim();
    _bingos->Update();
    if (!sim || RoundOver->Value()) return;
    _balls->Update();
    _powerups->Update();
}

void ZidorRoomDataProvider::SetupGame() {
    const auto held = _round->Sim();
    const ZidorSim& sim = *held;
    _round->ProtoRoom = sim.RoomSim()->Proto();
    _round->EndReason.clear();
    _startGameplayEvent.reset();
    _daubs->ClearPendingDaubs();
    _bingos->ClearCalls();
    _items->ResetBingoEffects();

    for (const Ref<BoolModel>& flag :
         std::initializer_list<Ref<BoolModel>>{ShowWaitingUI, EnableBackButton, RoundOver, ShowDaubCTA, ShowCardSwapCTA,
                                               ShowCardSwapButton, ShowSingleCardSwapButton, IsSingleRoom})
        flag->Set(false);
    for (const Ref<StringModel>& text :
         std::initializer_list<Ref<StringModel>>{TotalPlayerCount, TotalCardCount, CardsLabel})
        text->Set("");
    BingosRemaining->Set(0);
    RemainingWaitTime->Set(0);
    OpponentZidorCall->Clear();
    IsScriptedGame->Set(sim.IsScriptedGame());
    if (const auto& elements = _round->ProtoRoom->ZidorRoomElements) {
        BallTrayTemplate->Set(elements->BallTrayTemplate);
        WaitingTemplate->Set(elements->WaitingTemplate);
        RoundOverTemplate->Set(elements->RoundOverTemplate);
        IntroSequenceTemplate->Set(elements->IntroSequenceTemplate);
        EventRoundelTemplate->Set(elements->EventRoundelTemplate);
        ShowIntroSequence->Set(!elements->IntroSequenceTemplate.empty());
    }
    if (_round->IsSingle() && !_round->SingleRoomData())
        QzLogger::LogError("ZidorRoomDataProvider", "SetupGame :: ProtoZidorRoom.SingleRoomData.Proto is null");

    _powerups->SetUp(sim);
    SetupBoosts(sim);
    SetupJackpots(sim);
    SetupCards(sim);
    SetupAudio();
    _cheats->SetUp(*this);

    const auto connectivity =
        _round->Misc->ConnectivityConfig ? _round->Misc->ConnectivityConfig : New<ConnectivityConfiguration>();
    _balls->SetUp(sim, connectivity);
    ZidorGameConnection->Initialize({.Clock = _round->Clock,
                                     .Service = _round->Service,
                                     .Dialogs = _round->ConnectivityDialogs,
                                     .ActionRegistry = _round->Actions,
                                     .Config = connectivity,
                                     .IsLocal = !sim.LocalClient(),
                                     .IsAwaited = WeakDelegate(this, &ZidorRoomDataProvider::IsAwaited),
                                     .IsOver = WeakDelegate(this, &ZidorRoomDataProvider::IsRoundOver),
                                     .ExitToLobby = WeakDelegate(this, &ZidorRoomDataProvider::ConnectionLostExit)});
    if (!sim.IsScriptedGame() && _round->RateUs) _round->RateUs->AddZidorCardInDay(sim.ZidorCardCount());

    ShowDialog->Set(true);
    _awaitsStartTime = true;
    CheckStart();
    if (_awaitsStartTime) RoundContext::Run(AwaitStart(held));
}

void ZidorRoomDataProvider::SetupBoosts(const ZidorSim& sim) {
    DaubHintsActive->Set(sim.DaubHintsActive());
    AutoDaubActive->Set(sim.AutoDaubActive());
    EventBoostActive->Set(sim.EventBoostActive());
    PassPointBoostActive->Set(sim.PassPointBoostActive());
    const auto icon = [this](int32_t protoID) {
        const auto powerup = _round->Content->GetOrDefaultByID<ProtoGlobalPowerup>(protoID);
        return powerup ? powerup->Icon : std::string();
    };
    EventBoostImage->Set(icon(HardCodedProtoIDs::GlobalPowerups::EventBoost));
    PassPointBoostImage->Set(icon(HardCodedProtoIDs::GlobalPowerups::PassPointBoost));
}

void ZidorRoomDataProvider::SetupJackpots(const ZidorSim& sim) {
    const auto metaSim = _round->Player->Sim();
    ArrayModel::Elements jackpots;
    for (const auto& jackpot : sim.BetLevel()->Jackpots) jackpots.push_back(New<JackpotDisplayModel>(jackpot, metaSim));
    if (const auto& roomJackpot = _round->ProtoRoom->RoomJackpot; roomJackpot && roomJackpot->JackpotPattern.HasValue())
        jackpots.push_back(New<JackpotDisplayModel>(roomJackpot, metaSim));
    Jackpots->Clear();
    Jackpots->AddRange(jackpots);

    const auto roundel = sim.ZidorRoundels().empty() ? nullptr : sim.ZidorRoundels().front().Proto();
    ShowEventLootTable->Set(static_cast<bool>(roundel));
    EventLootTableIcon->Set(roundel ? roundel->ZidorIconTemplate : std::string());
}

void ZidorRoomDataProvider::SetupCards(const ZidorSim& sim) {
    ArrayModel::Elements cards;
    for (const auto& card : sim.GetZidorCards()) {
        const auto model = New<CardModel>(card, _round->ProtoRoom);
        model->SpaceTapped.Add(WeakDelegate(_daubs, &Daubing::CardSpaceTapped));
        cards.push_back(model);
    }
    Cards->Clear();
    Cards->AddRange(cards);
    MyCardCount->Set(sim.ZidorCardCount());
    _pages->SetUp(sim);
}

void ZidorRoomDataProvider::SetupAudio() {
    if (_round->ProtoRoom->Music.empty()) {
        _round->Audio->StopMusic();
    } else {
        _round->Audio->PostEvent("Play_ui_celeb_caller_match_start");
        _round->Audio->SetMusic(_round->ProtoRoom->Music);
    }
    _round->Audio->PostEvent("Play_ambience_crowd_chatter");
    _round->Audio->PostEvent("Play_ambience_crowd_game_end_positive");
    _round->Audio->SetSwitch("ambience_crowd_chatter", "excitement_00");
    _round->Audio->SetGameParameter("Match_NumberOfBallsRemaining", 100);
    _round->Audio->SetGameParameter("Match_PercentBingosRemaining", 100);
    _round->Audio->SetGameParameter("Match_NumberOfBingosRemaining", 9999);
}

} // namespace Brackwen::Client
