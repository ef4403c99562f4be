#include "features/services/engagement/RateUsManager.h"

#include "features/feedback/FeedbackDataProvider.h"
#include "features/lobby/LobbyServices.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"

namespace Brackwen::Client {

RateUsManager::RateUsManager(Container& services)
    : _services(RefTo(&services)), _player(services.Resolve<ISimulationProvider<MetaSimulation>>()),
      _commands(services.Resolve<DeferredClient::CommandDispatcher>()) {}

bool RateUsManager::MayAskAgain() const {
    const Ref<MetaSimulation> sim = _player->Sim();
    return sim->FTUEComplete() && sim->Now() > sim->Player()->AppReview.NextShowTime;
}

void RateUsManager::ResetAppReviewState() { _commands->Dispatch(New<SetAppReviewStateCmd>()); }

void RateUsManager::SetAppReviewReadyState(const std::string& reason) {
    if (_player->Sim()->Player()->AppReview.State != AppReviewState::ShouldShowAppReview && !MayAskAgain()) return;
    const auto ready = New<SetAppReviewStateCmd>();
    ready->NewAppReviewState = AppReviewState::ShouldShowAppReview;
    ready->ShowAppReviewReason = reason;
    _commands->Dispatch(ready);
}

void RateUsManager::ShowRateUsPopupImmediately() {
    const Ref<MetaSimulation> sim = _player->Sim();
    if (!sim || sim->Player()->AppReview.State != AppReviewState::ShouldShowAppReview || !MayAskAgain()) return;
    if (IsOffline(*_services.Lock())) return; // nobody would read the answer
    const auto misc = sim->ProtoResolver()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    if (misc->AppReviewShowReqs && !misc->AppReviewShowReqs->CheckRequirements(New<MetaSimContext>(sim))) return;
    const auto panels = _services.Lock()->Resolve<BrackwenStackPanelManager>();
    if (!panels->HasAnyActivePanel()) panels->Open<FeedbackDataProvider>(New<FeedbackIntent>());
}

void RateUsManager::AddZidorCardInDay(int32_t cards) {
    const Ref<MetaSimulation> sim = _player->Sim();
    const Player& player = *sim->Player();
    const auto misc = sim->ProtoResolver()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    const SimTime dayEnds = player.PlayedCardNumberResetTime;
    const bool isFirstDay = dayEnds.Ticks() < 1, isNewDay = isFirstDay || sim->Now() > dayEnds;
    const int32_t count = isNewDay ? cards : cards + player.PlayedCardNumberInDay;
    if (count >= misc->MinCardNumberPerDaySendRate && sim->Now() > player.AppReview.NextShowTime)
        return SetAppReviewReadyState(Format("Played {0} card in a day", misc->MinCardNumberPerDaySendRate));
    const auto counted = New<SetAppReviewStateCmd>();
    counted->CurrentCardCount = count;
    if (isNewDay) counted->NextTimeResetCardCount = (isFirstDay ? sim->Now() : dayEnds) + TimeSpan::FromDays(1);
    _commands->Dispatch(counted);
}

} // namespace Brackwen::Client
