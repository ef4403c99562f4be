#include "features/loading/LoadingScreenDataProvider.h"

#include "core/random/LCGRandom.h"
#include "features/loading/LoadingTips.h"
#include "features/lobby/LobbyServices.h"
#include "screens/navigation/Intents.h"
#include "session/accounts/QzAuth.h"
#include "session/online/OnlineSession.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(LoadingScreenModelData, NamedModelCollection, _showOnlyBackground, _showTipText, _loadingStateProgress,
               _state, _tipText, _displayText, _versionText, _statusUpdates, _progressBars)

void LoadingScreenModelData::Update() {
    if (FollowsState) RaiseProgress(0);
}

void LoadingScreenModelData::RaiseProgress(float partOfStep) {
    if (!LoadingState || LoadingState->NumberOfLoadSteps() < 1) return;
    const float done = static_cast<float>(LoadingState->NumberOfCompletedLoadSteps()) + partOfStep;
    const float progress = done / static_cast<float>(LoadingState->NumberOfLoadSteps());
    if (progress > _loadingStateProgress->Value()) _loadingStateProgress->Set(progress);
}

void LoadingScreenDataProvider::Describe(DescriptionOf<LoadingScreenDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("_loadingModelData", &LoadingScreenDataProvider::_loadingModelData);
    type.Injects(&LoadingScreenDataProvider::_container, &LoadingScreenDataProvider::_config,
                 &LoadingScreenDataProvider::_clock)
        .InjectsIfThere(&LoadingScreenDataProvider::_protoResolver, &LoadingScreenDataProvider::_preferences,
                        &LoadingScreenDataProvider::_secrets, &LoadingScreenDataProvider::_metaSimProvider);
}

void LoadingScreenDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto loading = intent.As<LoadingStateIntent>();
    if (loading) SetLoadingState(loading->LoadingState);
    _loadingModelData->_showOnlyBackground->Set(loading && !loading->LoadingState);
    _loadingModelData->_versionText->Set(_config->GetValue<std::string>("client") + " | " + SupportId());

    _texts = {Translated("More stars = Bigger daily bonuses"), Translated("Clearing Announcer's Throat"),
              Translated("Polishing Bingo Balls"), Translated("Daily Deals await in the shop"),
              Translated("Out of diamonds? Try the Slots")};
    if (!IsOffline(*_container.Lock())) _texts.push_back(Translated("Join a club for extra rewards"));
    LCGRandom random(_clock->UtcNow().Ticks());
    const auto last = static_cast<int32_t>(_texts.size()) - 1;
    for (int32_t i = 0; i < last; ++i)
        std::swap(_texts[static_cast<size_t>(i)], _texts[static_cast<size_t>(random.Range(i, last))]);
    ShowNextText();
}

// Returns the id of the last player, or the id of this installation if there is none. The loading screen displays the
// id for customer support.
std::string LoadingScreenDataProvider::SupportId() const {
    const std::string player = _secrets ? QzAuth::LastPlayerID(*_secrets) : "";
    if (!player.empty() || !_preferences) return player;
    const std::string device = InstallId(*_preferences);
    return device.substr(0, device.find('@')); // removes the time of installation
}

// Shows a tip unless one is already shown. Before the login, no tip is shown, because the tips depend on the player.
void LoadingScreenDataProvider::ShowTip() {
    const auto player = _metaSimProvider ? _metaSimProvider->Sim() : nullptr;
    if (!player || _loadingModelData->_showTipText->Value()) return;
    _loadingModelData->_tipText->Set(NextLoadingTip(*_protoResolver, *_preferences, player));
    _loadingModelData->_showTipText->Set(true);
}

void LoadingScreenDataProvider::SetLoadingState(const Ref<ILoadingState>& state) {
    _loadingModelData->LoadingState = state;
    if (state)
        ShowTip();
    else
        _loadingModelData->_loadingStateProgress->Set(0);
}

void LoadingScreenDataProvider::SetState(const std::string& state, std::span<const std::string> statusUpdates,
                                         std::span<const float> progressUpdates) {
    _loadingModelData->_state->Set(state);
    _loadingModelData->_statusUpdates->Clear();
    for (const std::string& status : statusUpdates) _loadingModelData->_statusUpdates->Add(New<StringModel>(status));
    _loadingModelData->_progressBars->Clear();
    for (const float progress : progressUpdates) _loadingModelData->_progressBars->Add(New<FloatModel>(progress));
}

std::function<void(float)> LoadingScreenDataProvider::ReleaseProgressBarToExternal() {
    _loadingModelData->FollowsState = false;
    return [data = WeakRef<LoadingScreenModelData>(_loadingModelData)](float partOfStep) {
        if (const auto shown = data.Lock()) shown->RaiseProgress(partOfStep);
    };
}

std::function<void()> LoadingScreenDataProvider::ReleaseDisplayTextToExternal() {
    return [self = WeakTo(this)] {
        if (const auto provider = self.Lock()) provider->ShowNextText();
    };
}

void LoadingScreenDataProvider::ShowNextText() {
    _loadingModelData->_displayText->Set(_texts[_nextText]);
    _nextText = (_nextText + 1) % _texts.size();
}

} // namespace Brackwen::Client
