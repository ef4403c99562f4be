#include "slots/bonus/picks/SymbolOrFreeSpinPickerSubStrategy.h"

#include "core/localization/Translated.h"
#include "slots/model/FreeSpinModels.h"
#include "slots/model/SpinModels.h"
#include "slots/network/NetworkController.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SymbolOrFreeSpinPickerSubStrategy, APickerSubStrategy,
            (AwardPlaqueFreeSpinMessage, AwardPlaqueSymbolWinMessage, AwardPlaqueSlotSymbol,
             FreeSpinAwardedReplaceValue, FreeSpinSymbolNamePrefix, SymbolValueObjectName, PickClaimIsOffPaid),
            (SetPickClaimIsOffPaid, GetPicksRemaining))

static Routine PrepareMessage(Handle<MessageStrategy> message, Vec3& place) {
    if (!message) co_return;
    co_await message->Init();
    message->MessageObject->SetActive(false);
    place = LocalPosition(*message->MessageObject);
}

Routine SymbolOrFreeSpinPickerSubStrategy::Init() {
    _hasPicked = false;
    co_await APickerSubStrategy::Init();
    co_await PrepareMessage(AwardPlaqueFreeSpinMessage, _freeSpinPlace);
    co_await PrepareMessage(AwardPlaqueSymbolWinMessage, _symbolWinPlace);
    if (AwardPlaqueFreeSpinMessage) {
        _freeSpinText = AwardPlaqueFreeSpinMessage->MessageText;
        _parts.emplace_back(AwardPlaqueFreeSpinMessage->MessageObject, _freeSpinPlace);
    }
    if (AwardPlaqueSymbolWinMessage) _parts.emplace_back(AwardPlaqueSymbolWinMessage->MessageObject, _symbolWinPlace);
    if (!AwardPlaqueSlotSymbol) co_return;
    AwardPlaqueSlotSymbol->Init(nullptr);
    AwardPlaqueSlotSymbol->SlotSymbolObject->SetActive(false);
    _symbolPlace = AwardPlaqueSlotSymbol->LocalPosition();
    _parts.emplace_back(AwardPlaqueSlotSymbol->SlotSymbolObject, _symbolPlace);
}

// Moves the plaque's parts back, because the next stage may use the same plaque.
void SymbolOrFreeSpinPickerSubStrategy::Destroyed() {
    for (const auto& [part, place] : _parts)
        if (part) ZodaDerira2::SetLocalPosition(*part, place);
}

std::string SymbolOrFreeSpinPickerSubStrategy::ValueOf(const SymbolOrFreeSpinPickGameChoiceDTO& choice) const {
    if (choice.Sym.empty())
        return choice.FS.empty() ? std::string() : FreeSpinSymbolNamePrefix + std::to_string(choice.FS[0]);
    const auto names = Model<SpinMetaDataModelStrategy>();
    return names && choice.Sym[0] >= 0 ? Word(names->SymbolsAtIndexPosition, static_cast<size_t>(choice.Sym[0]))
                                       : std::string();
}

std::string SymbolOrFreeSpinPickerSubStrategy::SpinCountIn(const std::string& value) const {
    return Replace(value, FreeSpinSymbolNamePrefix, "");
}

std::string SymbolOrFreeSpinPickerSubStrategy::GetNextPickValue(std::string value) {
    _pickValue = std::move(value);
    if (const auto pick = Model<SymbolOrFreeSpinPickModelStrategy>()) {
        _pickValue = pick->Primary ? ValueOf(*pick->Primary) : std::string();
        _hasPicked = true;
    }
    return _pickValue;
}

Words SymbolOrFreeSpinPickerSubStrategy::GetUnpickedValues(Words values) {
    if (const auto pick = Model<SymbolOrFreeSpinPickModelStrategy>())
        for (const auto& choice : pick->Alternates) values.push_back(ValueOf(choice));
    return values;
}

void SymbolOrFreeSpinPickerSubStrategy::DisplayPickValue(SlotSymbolStrategy& slotSymbol, const std::string& pickValue) {
    if (!AreFreeSpins(pickValue)) return slotSymbol.DisplaySymbol(pickValue, -1, -1, true);
    const auto* look = slotSymbol.SymbolDictionary.Find(FreeSpinSymbolNamePrefix);
    if (!look || !*look) return;
    const SceneObject* count = (*look)->Find(SymbolValueObjectName);
    if (auto* label = count ? count->Get<Label>() : nullptr) label->_text = SpinCountIn(pickValue);
    slotSymbol.DisplaySymbol(FreeSpinSymbolNamePrefix, -1, -1, true);
}

Routine SymbolOrFreeSpinPickerSubStrategy::SendPickClaimRequest() {
    const auto pick = Model<SymbolOrFreeSpinPickModelStrategy>();
    if (pick && pick == _claimed) co_return;
    const auto state = Model<FreeSpinStateModelStrategy>();
    if (const auto spins = state ? state->ReturnedFreeSpins() : std::nullopt)
        for (const char* key : {"FreeSpinsRemaining", "FreeSpinsTotal"}) Values().Set(key, *spins);
    const char* request = PickClaimIsOffPaid         ? "SendPickClaimOffPaidRequest"
                          : AreFreeSpins(_pickValue) ? "SendPickClaimFreeSpinsRequest"
                                                     : "SendPickClaimSymbolAsWildRequest";
    auto& network = Game().Service<NetworkController>();
    // Repeats the request until it succeeds, because the player has already seen the prize.
    bool hasFailed = false;
    co_await network.ProcessRequest("PickNetworkStrategy", request, {}, &hasFailed);
    while (hasFailed) {
        co_await TimeSpan::FromSeconds(5);
        co_await network.ProcessRequest("PickNetworkStrategy", request, {}, &hasFailed);
    }
    _claimed = pick;
    co_await NextFrame();
}

Routine SymbolOrFreeSpinPickerSubStrategy::ShowMessage(Handle<MessageStrategy> message, bool isShown, Vec3 place) {
    if (!message) co_return;
    if (isShown) co_await message->ShowMessage();
    SetLocalPosition(*message->MessageObject, place);
    message->MessageObject->SetActive(isShown);
}

// If the pick belongs to a paid spin, the plaque shows both the symbol and the spins. Otherwise it shows only the
// prize, in the middle.
Routine SymbolOrFreeSpinPickerSubStrategy::SetAwardPlaqueMessages() {
    const auto state = Model<FreeSpinStateModelStrategy>();
    const bool showsBoth = state && PickClaimIsOffPaid;
    const bool areFreeSpins = AreFreeSpins(_pickValue);
    const auto awarded = state ? state->ReturnedFreeSpins() : std::nullopt;
    const bool isKnown = !showsBoth || awarded;
    const bool showsSpins = isKnown && (showsBoth || areFreeSpins),
               showsSymbol = isKnown && (showsBoth || !areFreeSpins);
    const auto place = [&](Vec3 usual) { return showsBoth ? usual : Vec3{usual.x, 0, usual.z}; };

    if (showsSpins && AwardPlaqueFreeSpinMessage) {
        const std::string count = showsBoth ? std::to_string(*awarded) : "+" + SpinCountIn(_pickValue);
        AwardPlaqueFreeSpinMessage->MessageText =
            Replace(Translated(_freeSpinText), FreeSpinAwardedReplaceValue, count);
    }
    co_await ShowMessage(AwardPlaqueFreeSpinMessage, showsSpins, place(_freeSpinPlace));
    co_await ShowMessage(AwardPlaqueSymbolWinMessage, showsSymbol, place(_symbolWinPlace));
    if (!AwardPlaqueSlotSymbol) co_return;
    AwardPlaqueSlotSymbol->Clear(); // the symbol may not have a look for free spins
    if (showsSymbol) DisplayPickValue(*AwardPlaqueSlotSymbol, _pickValue);
    AwardPlaqueSlotSymbol->SetLocalPosition(place(_symbolPlace));
    AwardPlaqueSlotSymbol->SlotSymbolObject->SetActive(showsSymbol);
}

} // namespace ZodaDerira2::Strategies
