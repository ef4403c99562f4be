#pragma once
// The display model of the player's club bingo card. Holding a finger on a cell shows who called its number.
//
//     _clubCardModel->BindCells(*manager, services, false);     // shows a card that the player hasn't seen yet
//     _clubCardModel->UpdateCellData(*manager, services);       // updates the card that is shown
//     _clubCardModel->DaubSingleCell(7);                        // daubs a cell before the card itself has changed
#include "features/clubbingo/ClubZidorManager.h"
#include "features/people/People.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {

class CardCellModel final : public NamedModelCollection, public IHasTapTip {
public:
    static void Describe(DescriptionOf<CardCellModel>& type);

    void Set(int32_t index, const ClubZidorCell& cell, const ClubZidorManager& bingo, const MetaServices& services);
    ZidorCardCellState State() const { return static_cast<ZidorCardCellState>(CellStateModel->Value()); }
    void Show(ZidorCardCellState state) { CellStateModel->Set(static_cast<int32_t>(state)); }

    TapTip CreateTapTip() const override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<IntModel> CellIndex, CellValue, CellStateModel;
    Own<BoolModel> Golden, Faded; // how the daub looks once the card is full
    Own<BoolModel> IsCalled;      // whether a current member of the club has called the number
    Own<StringModel> CallerName;
    Own<PlayerPortraitModel> CallerPortrait;

private:
    std::string _name, _explanation; // for example "B7", and who called it
    Ref<UIActionRegistry> _actions;  // null until the cell shows a number
};

class ClubZidorCardModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<ClubZidorCardModel>& type);

    // Both functions do nothing while the manager has no card.
    void BindCells(const ClubZidorManager& bingo, const MetaServices& services, bool leaveCenterUndaubed);
    void UpdateCellData(const ClubZidorManager& bingo, const MetaServices& services);

    // For animations that change the cells one by one.
    void DaubSingleCell(int32_t cellIndex) const { At(cellIndex)->Show(ZidorCardCellState::daubed); }
    void MakeSingleCellGold(int32_t cellIndex) const;
    void FadeOutDaub(int32_t cellIndex) const;

    Ref<CardCellModel> At(int32_t index) const { return CardCellModels->At<CardCellModel>(index); }
    Ref<CardCellModel> FindNumber(int32_t number) const; // null if the card doesn't contain the number

    Own<ArrayModel> CardCellModels =
        ArrayModel::Filled<CardCellModel>(ClubZidorCard::CLUBCARD_WIDTH * ClubZidorCard::CLUBCARD_HEIGHT);
};

} // namespace Brackwen::Client
