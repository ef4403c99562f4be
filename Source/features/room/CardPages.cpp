#include "features/room/CardPages.h"

#include "core/events/Publish.h"
#include "engine/ui/Screen.h"
#include "game/EventDomains.h"
#include "screens/EnginePrefsDrivenConfig.h"

namespace Brackwen::Client {

void CardPages::Listen() {
    _actions.On(_round->Actions, this,
                {{"toggle_swap_zidor_cards", &CardPages::TurnPage},
                 {"finish_move_to_gameplay_camera", &CardPages::UpdateSwapButton}});
}

void CardPages::SetUp(const ZidorSim& sim) {
    _playingOnTablet = PrefersTabletLayout();
    _maxCardPage = (sim.ZidorCardCount() - 1) / CardsPerPage();
    _round->CurrentCardPage->Set(0);
}

// Returns the player's setting or, if there is none, a default based on the screen's aspect ratio.
bool CardPages::PrefersTabletLayout() const {
    static constexpr float cSquarish = 0.6666f;
    const auto ui = _round->UI.Lock();
    const Engine::Screen* screen = ui ? Engine::Screen::Find(ui->Owner()) : nullptr;
    const bool isSquarish = screen && screen->Size.x / screen->Size.y >= cSquarish;
    const auto application = _round->Config ? _round->Config->GetValue<std::string>("bundleIdentifier") : std::string();
    return _round->Preferences->GetInt(application + EnginePrefsDrivenConfig::cTabletMode_PrefKeyEnd, isSquarish) == 1;
}

bool CardPages::IsOffScreen(const CardModel& card) const {
    return card.CardIndex->Value() / CardsPerPage() != _round->CurrentCardPage->Value();
}

void CardPages::TurnPage() {
    const int32_t page = _round->CurrentCardPage->Value() < _maxCardPage ? _round->CurrentCardPage->Value() + 1 : 0;
    _round->CurrentCardPage->Set(page);
    _round->Trigger("zidor_set_card_page", page);
    _round->Audio->PostEvent("Play_ui_card");
    PublishGlobal(Sim::ClientEventDomains::Presentation(), SwappedCardsEvent{page});
    _round->ShowCardSwapCTA->Set(false);
}

void CardPages::UpdateSwapButton() {
    const auto sim = _round->Sim();
    if (!sim) return;
    _round->IsSingleRoom->Set(_round->IsSingle());
    const auto& button = _round->IsSingle() ? _round->ShowSingleCardSwapButton : _round->ShowCardSwapButton;
    button->Set(sim->ZidorCardCount() >= 3 && !_playingOnTablet && !_round->ProtoRoom->AutoDaub);
}

} // namespace Brackwen::Client
