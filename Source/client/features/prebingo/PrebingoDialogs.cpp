#include "client/features/prebingo/PrebingoDialogs.h"

#include "client/features/prebingo/paytable/PayTableDataProvider.h"
#include "client/features/prebingo/rolls/PrebingoPowerupRollsDataProvider.h"
#include "client/features/prebingo/scoreboard/ScoreboardDataProvider.h"
#include "core/injection/Container.h"

namespace Brackwen::Client {

void PrebingoDialogs::Describe(DescriptionOf<PrebingoDialogs>& type) {
    type.Base<Object>().Implements<IPrebingoDialogs>();
    type.Constructor<>();
    type.Field("_panels", &PrebingoDialogs::_panels).Mark(Injected{});
}

void PrebingoDialogs::ShowScoreboard(const Ref<ScoreboardIntent>& intent) {
    _panels.Lock()->ActivatePanel("Scoreboards/ScoreboardDialog", UILayerId::LocalPopupLayer5,
                                  {{&TypeOf<ScoreboardDataProvider>(), intent}});
}

void PrebingoDialogs::ShowPaytable(const Ref<PayTableIntent>& intent) {
    _panels.Lock()->ActivatePanel("PaytableDialog", UILayerId::LocalPopupLayer6,
                                  {{&TypeOf<PayTableDataProvider>(), intent}});
}

void PrebingoDialogs::ShowPowerupRolls(const std::string& panelId, const Ref<PowerupRollIntent>& intent) {
    _panels.Lock()->ActivatePanel(panelId, UILayerId::LocalPopupLayer3,
                                  {{&TypeOf<PrebingoPowerupRollsDataProvider>(), intent}});
}

bool PrebingoDialogs::IsBlockingChoice() const {
    return _panels.Lock()->IsPanelActive("PowerupRollPanel") || _panels.Lock()->IsPanelActive("StickerBookDialog");
}

} // namespace Brackwen::Client
