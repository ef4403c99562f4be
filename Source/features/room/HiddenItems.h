#pragma once
// Handles the items that some rooms hide under the spaces of a card. Daubs uncover the items. A player who has found
// all required items has a bingo.
//
//     items->Reveal(daub);                      // immediately; counts the item if it is fully uncovered
//     items->ShowRevealed(daub);                // when the daub's animation has ended
//     items->AddBingoEffect();                  // delays the end of the round until "single_room_zidor_vfx_end"
#include "features/room/RoundContext.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::DaubedSpaceEvent;

class HiddenItems final : public RoundPart {
public:
    using RoundPart::RoundPart;
    void Listen() override;

    void Reveal(const DaubedSpaceEvent& daub);
    void ShowRevealed(const DaubedSpaceEvent& daub);

    void AddBingoEffect() { ++_bingoEffects; }
    int32_t RunningBingoEffects() const noexcept { return std::max(_bingoEffects, 0); }
    void ResetBingoEffects() { _bingoEffects = 0; }

private:
    void OnLoot(const Vintrel::Sim::ZidorSim::UpdateSingleItemLoot& loot);
    void OnItemReachedCounter(const SingleRoomCardProgressUpdateAmountParam& counter);
    void UpdateCounters(int32_t cardIndex);
    void OnBingoEffectStart();
    void OnBingoEffectEnd();
    void OnBingoText();

    bool _hasLoot = false;     // whether the item that is being uncovered brings loot
    int32_t _bingoEffects = 0; // running effects; negative if an effect ends before the room confirms the bingo
};

} // namespace Brackwen::Client
