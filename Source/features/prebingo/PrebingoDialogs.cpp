#include "features/prebingo/PrebingoDialogs.h"

#include "core/injection/Container.h"
#include "features/prebingo/paytable/PayTableDataProvider.h"
#include "features/prebingo/rolls/PrebingoPowerupRollsDataProvider.h"
#include "features/prebingo/scoreboard/ScoreboardDataProvider.h"

namespace Brackwen::Client {

static constexpr UILayerId cPowerupRollLayer = UILayerId::LocalPopupLayer3;

void PrebingoDialogs::Describe(DescriptionOf<PrebingoDialogs>& type) {
    type.Base<Object>().Implements<IPrebingoDialogs>();
    type.Constructor<>();
    type.Injects(&PrebingoDialogs::_panels);
}

void PrebingoDialogs::ShowScoreboard(const Ref<ScoreboardIntent>& intent) {
    _panels.Lock()->Open<ScoreboardDataProvider>(intent);
}

void PrebingoDialogs::ShowPaytable(const Ref<PayTableIntent>& intent) {
    _panels.Lock()->Open<PayTableDataProvider>(intent);
}

// If the player left an earlier dialog for the same cards, the new dialog selects the same bundle, and waits for a roll
// that is still in progress.
void PrebingoDialogs::ShowPowerupRolls(const std::string& panelId, const Ref<PowerupRollIntent>& intent) {
    const auto earlier = std::ranges::find_if(_rollIntents, [&](const Ref<PowerupRollIntent>& other) {
        return other->AdventurePoint == intent->AdventurePoint && other->NumCards == intent->NumCards &&
               other->ZidorRoom->ProtoID() == intent->ZidorRoom->ProtoID(); // a patch replaces the room's content
    });
    if (earlier != _rollIntents.end()) {
        intent->Bundle = (*earlier)->Bundle;
        intent->Roll = (*earlier)->Roll;
        _rollIntents.erase(earlier);
    }
    _rollIntents.push_back(intent);
    _powerupRollPanel = _panels.Lock()->ActivatePanel(panelId, cPowerupRollLayer,
                                                      {{&TypeOf<PrebingoPowerupRollsDataProvider>(), intent}});
}

void PrebingoDialogs::ClosePowerupRolls() {
    _panels.Lock()->DeactivatePanel(cPowerupRollLayer,
                                    std::exchange(_powerupRollPanel, BrackwenStackPanelManager::cNotOpened));
}

bool PrebingoDialogs::IsBlockingChoice() const {
    return _panels.Lock()->IsPanelActive(_powerupRollPanel) || _panels.Lock()->IsPanelActive("StickerBookDialog");
}

} // namespace Brackwen::Client
