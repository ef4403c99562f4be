#include "features/clubbingo/ClubZidorCardModel.h"

#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "engine/text/RichText.h"
#include "features/TapTips.h"
#include "game/HardCodedProtoIDs.h"
#include "game/zidor/content/ProtoZidorPattern.h"

namespace Brackwen::Client {

using State = ZidorCardCellState;

QZ_SCREEN_DATA(CardCellModel, NamedModelCollection, CellIndex, CellValue, CellStateModel, Golden, Faded, IsCalled,
               CallerName, CallerPortrait)
QZ_SCREEN_DATA(ClubZidorCardModel, NamedModelCollection, CardCellModels)

void CardCellModel::Set(int32_t index, const ClubZidorCell& cell, const ClubZidorManager& bingo,
                        const MetaServices& services) {
    const auto column =
        services.Content<ProtoZidorColumnCollection>(HardCodedProtoIDs::DefaultZidorColumns)->ColumnOf(cell.CellValue);
    _name = column ? Format("{0}{1}", column->Label, cell.CellValue) : "";
    _actions = services.Actions;
    CellIndex->Set(index);
    CellValue->Set(cell.CellValue);
    Show(cell.CellState);

    const ClubZidorManager::GuildMemberData caller = bingo.GetGuildMemberData(cell.CallerId);
    IsCalled->Set(caller.IsDataValid);
    CallerName->Set(caller.MemberName);
    _explanation = cell.CellState == State::uncalled ? Translated("Nobody has called it yet.")
                   : cell.CallerId == bingo.Qzid()   ? Translated("You have called it.")
                   : cell.CallerId == 0              ? Translated("Everybody starts with this one.")
                   : caller.IsDataValid ? Translated("Called by {0}", Engine::RichText::Escape(caller.MemberName))
                                        : Translated("Called by somebody who has left.");
    if (cell.CallerId == bingo.Qzid())
        CallerPortrait->Set(*bingo.Player(), *services.Resolver);
    else if (const auto* profile = bingo.SocialPlayerProfiles.Find(cell.CallerId))
        CallerPortrait->Set(**profile, *services.Resolver);
    else
        CallerPortrait->Set(caller.PortraitID, "", "", false);
}

TapTip CardCellModel::CreateTapTip() const { return TapTip::WithTexts(_name, _explanation); }

bool CardCellModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return (_actions && ShowOrHideTapTip(*this, *_actions, actionName, params)) ||
           NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

void ClubZidorCardModel::BindCells(const ClubZidorManager& bingo, const MetaServices& services,
                                   bool leaveCenterUndaubed) {
    if (!bingo.Card()) return;
    for (const Ref<ModelBase>& each : *CardCellModels) {
        each.Cast<CardCellModel>()->Golden->Set(false);
        each.Cast<CardCellModel>()->Faded->Set(false);
    }
    UpdateCellData(bingo, services);
    if (leaveCenterUndaubed) At(ClubZidorCard::cCentre)->Show(State::called);
}

void ClubZidorCardModel::UpdateCellData(const ClubZidorManager& bingo, const MetaServices& services) {
    if (!bingo.Card()) return;
    for (int32_t index = 0; const ClubZidorCell& cell : bingo.Card()->ClubZidorCells) {
        At(index)->Set(index, cell, bingo, services);
        ++index;
    }
}

Ref<CardCellModel> ClubZidorCardModel::FindNumber(int32_t number) const {
    for (const Ref<ModelBase>& each : *CardCellModels)
        if (const auto cell = each.Cast<CardCellModel>(); cell->CellValue->Value() == number) return cell;
    return nullptr;
}

// Also daubs the cell, because a clubmate may have called its number while the player was on the page.
void ClubZidorCardModel::MakeSingleCellGold(int32_t cellIndex) const {
    const auto cell = At(cellIndex);
    if (cell->State() != State::daubed)
        QzLogger::LogDebug("ClubZidor", "[CLUB ZIDOR BLACKOUT] Trying to gild a non-daubed cell");
    cell->Show(State::daubed);
    cell->Golden->Set(true);
}

void ClubZidorCardModel::FadeOutDaub(int32_t cellIndex) const {
    const auto cell = At(cellIndex);
    if (cell->State() != State::daubed)
        QzLogger::LogDebug("ClubZidor", "[CLUB ZIDOR BLACKOUT] Trying to fade out a non-daubed cell");
    if (!cell->Golden->Value())
        QzLogger::LogDebug("ClubZidor", "[CLUB ZIDOR BLACKOUT] Trying to fade out a non-golden daub cell");
    cell->Faded->Set(true);
    cell->Golden->Set(false);
}

} // namespace Brackwen::Client
