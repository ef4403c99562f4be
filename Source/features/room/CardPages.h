#pragma once
// Divides the player's cards into pages: two cards per page on phones, four on tablets. A button shows the next page.
//
//     pages->SetUp(*sim);                       // at the start of each round
//     if (pages->IsOffScreen(*card)) …
#include "features/room/RoundContext.h"

namespace Brackwen::Client {

class CardPages final : public RoundPart {
public:
    static constexpr int32_t CARDS_PER_PAGE_PHONE = 2, CARDS_PER_PAGE_TABLET = 4;

    using RoundPart::RoundPart;
    void Listen() override;
    void SetUp(const ZidorSim& sim);

    bool PlayingOnTablet() const noexcept { return _playingOnTablet; }
    int32_t CardsPerPage() const noexcept { return _playingOnTablet ? CARDS_PER_PAGE_TABLET : CARDS_PER_PAGE_PHONE; }
    bool IsOffScreen(const CardModel& card) const;

private:
    bool PrefersTabletLayout() const;
    void TurnPage();
    void UpdateSwapButton();

    bool _playingOnTablet = false;
    int32_t _maxCardPage = 0;
};

} // namespace Brackwen::Client
