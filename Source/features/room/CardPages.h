#pragma once
// Phones show two cards at a time, tablets four. A button leads to the next ones.
//
//     pages->SetUp(*sim);                       // for each round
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
    bool ChooseTabletLayout() const;
    void TurnPage();
    void OfferPages();

    bool _playingOnTablet = false;
    int32_t _maxCardPage = 0;
};

} // namespace Brackwen::Client
