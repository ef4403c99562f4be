#include "slots/network/CheatAdapterStrategy.h"

#include "engine/device/Preferences.h"
#include "slots/model/SpinModels.h"
#include "slots/network/NetworkController.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(CheatAdapterStrategy, AViewStrategy, (CheatDefinitions, ReelSetStrategy, SlotsSymbolsAvailable), (Init),
            "CheatDefinitionsDictionary", "UseSymbolsPerReelCounts", "OverrideNumReels")

static constexpr const char *cText = "CustomCheatText", *cSymbolCount = "CustomCheatNumSymbolsAppended";
static constexpr const char* cWantedSymbols = "WantHaveSymbols";

void CheatAdapterStrategy::Init() {
    using Self = CheatAdapterStrategy;
    if (const auto names = Model<SpinMetaDataModelStrategy>(); names && !names->SymbolsAtIndexPosition.empty()) {
        SlotsSymbolsAvailable = names->SymbolsAtIndexPosition;
        SlotsSymbolsAvailable.push_back("Any");
    }
    _view = Game().Host->CheatView();
    Game().Stored->SetInt(cSymbolCount, 0);
    Game().Stored->SetText(cText, "");
    if (!_view) return;

    Dictionary<std::string, ICheatView::Cheat> cheats;
    const auto callbackTo = [self = Handle<Self>(this)](auto method) {
        return [self, method](const std::string& text) {
            if (!self) return;
            if constexpr (std::is_invocable_v<decltype(method), Self&>)
                ((*self).*method)();
            else
                ((*self).*method)(text);
        };
    };
    for (const std::string& definition : CheatDefinitions) {
        const auto parts = Split(definition, ',');
        if (parts.size() == 2)
            cheats[std::string(parts[0])] = {callbackTo(&Self::AppendGameSpecificCheat), std::string(parts[1])};
    }
    const std::pair<const char*, std::function<void(const std::string&)>> custom[] = {
        {"CustomSymbols", callbackTo(&Self::CustomSymbolsCheat)},
        {"CustomSymbolsOnPayline", callbackTo(&Self::CustomSymbolsOnPaylineCheat)},
        {"CustomSymbolName", callbackTo(&Self::CustomSymbolNameCheat)},
        {"CustomProgressiveSymbols", callbackTo(&Self::CustomProgressiveSymbolCheat)},
        {"CustomAppend", callbackTo(&Self::CustomAppendCheat)},
        {"CustomApply", callbackTo(&Self::SendStringRequest)},
        {"CustomReset", callbackTo(&Self::CustomResetCheat)}};
    Words names;
    for (const auto& [name, action] : custom) {
        names.push_back(name);
        cheats[name] = {action, ""};
    }
    _view->SetCheats(cheats, names);
}

void CheatAdapterStrategy::Destroyed() {
    if (_view) _view->ClearCheats();
}

bool CheatAdapterStrategy::SetButtonLabel(const char* button, const std::string& text) const {
    const SceneObject* object = _view->GetViewCustomCheatObject(button);
    if (!object) return false;
    if (auto* label = object->GetBelow<Engine::Label>()) label->_text = text;
    return true;
}

void CheatAdapterStrategy::SetTextToAppend(std::string text, bool isSymbolName) {
    _toAppend = std::move(text);
    _isSymbolName = isSymbolName;
}

void CheatAdapterStrategy::CustomSymbolsOnPaylineCheat() {
    const int32_t lines = Game().Configuration.GameData.NumberOfPaylines;
    const int32_t next = _payline + 1 < lines ? _payline + 1 : 0;
    if (lines < 1 || !SetButtonLabel("CustomSymbolsOnPayline", "Symbols Payline " + TextOf(next))) return;
    _payline = next;
    SetTextToAppend("WantHaveSymbolsForSpecificPayLineIndex_" + TextOf(next), false);
}

void CheatAdapterStrategy::CustomSymbolNameCheat() {
    const size_t next = _nextSymbol < SlotsSymbolsAvailable.size() ? _nextSymbol : 0;
    if (SlotsSymbolsAvailable.empty() || !SetButtonLabel("CustomSymbolName", SlotsSymbolsAvailable[next])) return;
    _nextSymbol = next + 1;
    SetTextToAppend("_" + SlotsSymbolsAvailable[next], true);
}

void CheatAdapterStrategy::CustomProgressiveSymbolCheat() {
    const int32_t next = _progressiveSymbols < ReelCount() ? _progressiveSymbols + 1 : 1;
    if (ReelCount() < 1 || !SetButtonLabel("CustomProgressiveSymbols", "Progressive Symbols " + TextOf(next))) return;
    _progressiveSymbols = next;
    SetTextToAppend("Progressive_ForceSymbolCount_" + TextOf(next), false);
}

void CheatAdapterStrategy::SetCheatText(const std::string& text) const {
    _view->CustomCheatInputField().SetSilently(text);
    Game().Stored->SetText(cText, text);
}

void CheatAdapterStrategy::CustomAppendCheat() {
    const std::string text = _view->CustomCheatInputField().Text();
    const int32_t symbols = Game().Stored->GetInt(cSymbolCount);
    if (text.empty()) return SetCheatText(_toAppend);
    if (!_isSymbolName) return SetCheatText(text + "|" + _toAppend);
    if (symbols >= ReelCount()) return SetCheatText(text);
    SetCheatText(text + _toAppend);
    Game().Stored->SetInt(cSymbolCount, symbols + 1);
}

void CheatAdapterStrategy::AppendGameSpecificCheat(const std::string& text) {
    const std::string before = _view->CustomCheatInputField().Text();
    SetCheatText(before.empty() ? text : before + "|" + text);
    _toAppend.clear();
}

void CheatAdapterStrategy::CustomResetCheat() {
    _view->CustomCheatInputField().SetSilently("");
    Game().Stored->SetInt(cSymbolCount, 0);
}

// Sends the cheat text. Reels for which the text names no symbol get "Any".
void CheatAdapterStrategy::SendStringRequest(std::string text) {
    if (const size_t wanted = text.find(cWantedSymbols); wanted != std::string::npos) {
        int32_t named = Game().Stored->GetInt(cSymbolCount);
        if (named == 0)
            named = static_cast<int32_t>(std::count(text.begin() + static_cast<ptrdiff_t>(wanted), text.end(), '_'));
        for (; named < ReelCount(); ++named) text += "_Any";
    }
    StartRoutine(
        Game().Service<NetworkController>().ProcessRequest("CheatNetworkStrategy", "SendCheatRequest", {text}));
}

} // namespace ZodaDerira2::Strategies
