#pragma once
// Cards of some rooms hide items under their spaces. Daubs reveal them, and a player who has found enough has a bingo.
//
//     items->Reveal(daub);                      // immediately: what was found counts
//     items->ShowRevealed(daub);                // when the player sees the daub
//     items->BingoEffectStarts();               // the round's end waits until "single_room_zidor_vfx_end"
#include "features/room/RoundContext.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::DaubedSpaceEvent;

class HiddenItems final : public RoundPart {
public:
    using RoundPart::RoundPart;
    void Listen() override;

    void Reveal(const DaubedSpaceEvent& daub);
    void ShowRevealed(const DaubedSpaceEvent& daub);

    void BingoEffectStarts() { ++_bingoEffects; }
    int32_t BingoEffects() const noexcept { return std::max(_bingoEffects, 0); } // effects that still run
    void ForgetBingoEffects() { _bingoEffects = 0; }

private:
    void OnLoot(const Vintrel::Sim::ZidorSim::UpdateSingleItemLoot& loot);
    void OnCounterArrived(const SingleRoomCardProgressUpdateAmountParam& counter);
    void UpdateCounters(int32_t cardIndex);
    void OnBingoEffectStart();
    void OnBingoEffectEnd();
    void OnBingoText();

    int32_t _bingoEffects = 0; // negative if an effect has ended before the room confirmed the bingo
};

} // namespace Brackwen::Client
