#pragma once
// The contents of the loading screen: the progress of the state that is loading, and a sentence to read in the
// meantime.
//
//     provider->Initialize(intent);                          // a LoadingStateIntent
//     provider->SetLoadingState(lobby);                      // the next one; the bar never goes back
//
//     const auto setProgress = provider->ReleaseProgressBarToExternal();
//     setProgress(0.5f);                                     // half of the current step
//     provider->ResumeProgressBar();
#include "content/IProtoResolver.h"
#include "game/MetaSimulation.h"
#include "runtime/time/Clock.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/binding/Models.h"
#include "screens/navigation/ILoadingScreen.h"
#include "session/accounts/SecureStorage.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class LoadingScreenModelData final : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    static void Describe(DescriptionOf<LoadingScreenModelData>& type);

    Own<BoolModel> _showOnlyBackground, _showTipText;
    Own<FloatModel> _loadingStateProgress; // 0 to 1
    Own<StringModel> _state;               // the step's name, if there is one
    Own<StringModel> _tipText, _displayText, _versionText;
    Own<ArrayModel> _statusUpdates, _progressBars; // as given to SetState

    void Update() override;
    void RaiseProgress(float partOfStep);

    Ref<ILoadingState> LoadingState; // may be null
    bool FollowsState = true;        // otherwise other code drives the bar
};

class LoadingScreenDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<LoadingScreenDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;

    void SetLoadingState(const Ref<ILoadingState>& state); // null empties the bar
    void SetState(const std::string& state, std::span<const std::string> statusUpdates,
                  std::span<const float> progressUpdates);

    std::function<void(float)> ReleaseProgressBarToExternal();
    std::function<void()> ReleaseDisplayTextToExternal();
    void ResumeProgressBar() { _loadingModelData->FollowsState = true; }

    Own<LoadingScreenModelData> _loadingModelData;

private:
    std::string PlayerOrDevice() const;
    void ShowNextText();
    void ShowTip();

    Ref<QzConfig> _config;
    Ref<IClock> _clock;
    Ref<IProtoResolver> _protoResolver;
    Ref<Preferences> _preferences;
    Ref<SecureStorage> _secrets;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider; // null before the first login
    std::vector<std::string> _texts;                           // in the order in which they are shown
    size_t _nextText = 0;
};

} // namespace Brackwen::Client
