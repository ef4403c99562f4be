#pragma once
// The player's card in the club's bingo game as the screen shows it, cell by cell. If the player holds a finger on a
// cell, it says who called its number.
//
//     _clubCardModel->BindCells(*manager, services, false);     // a card that the player hasn't seen yet
//     _clubCardModel->UpdateCellData(*manager, services);       // what has changed on it
//     _clubCardModel->DaubSingleCell(7);                        // before the card itself knows of it
#include "features/clubbingo/ClubZidorManager.h"
#include "features/people/People.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {

class CardCellModel final : public NamedModelCollection, public IExplained {
public:
    static void Describe(DescriptionOf<CardCellModel>& type);

    void Set(int32_t index, const ClubZidorCell& cell, const ClubZidorManager& bingo, const MetaServices& services);
    ZidorCardCellState State() const { return static_cast<ZidorCardCellState>(CellStateModel->Value()); }
    void Show(ZidorCardCellState state) { CellStateModel->Set(static_cast<int32_t>(state)); }

    TapTip Explain() const override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<IntModel> CellIndex, CellValue, CellStateModel;
    Own<BoolModel> Golden, Faded; // how the daub looks once the card is full
    Own<BoolModel> IsCalled;      // by a player who is still in the club
    Own<StringModel> CallerName;
    Own<PlayerPortraitModel> CallerPortrait;

private:
    std::string _name, _explanation; // such as "B7", and who has called it
    Ref<UIActionRegistry> _actions;  // null until it shows a card
};

class ClubZidorCardModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<ClubZidorCardModel>& type);

    // Nothing changes while the manager has no card.
    void BindCells(const ClubZidorManager& bingo, const MetaServices& services, bool leaveCenterUndaubed);
    void UpdateCellData(const ClubZidorManager& bingo, const MetaServices& services);

    // For animations that change one cell after the other.
    void DaubSingleCell(int32_t cellIndex) const { At(cellIndex)->Show(ZidorCardCellState::daubed); }
    void MakeSingleCellGold(int32_t cellIndex) const;
    void FadeOutDaub(int32_t cellIndex) const;

    Ref<CardCellModel> At(int32_t index) const { return CardCellModels->At<CardCellModel>(index); }
    Ref<CardCellModel> FindNumber(int32_t number) const; // null if the card doesn't have it

    Own<ArrayModel> CardCellModels =
        ArrayModel::Filled<CardCellModel>(ClubZidorCard::CLUBCARD_WIDTH * ClubZidorCard::CLUBCARD_HEIGHT);
};

} // namespace Brackwen::Client
