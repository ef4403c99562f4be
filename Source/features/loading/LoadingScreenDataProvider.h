#pragma once
// The data of the loading screen: the progress of the current loading state, and texts for players to read in the
// meantime.
//
//     provider->Initialize(intent);                          // a LoadingStateIntent
//     provider->SetLoadingState(lobby);                      // the next state; the bar never goes backwards
//
//     const auto setProgress = provider->ReleaseProgressBarToExternal();
//     setProgress(0.5f);                                     // half of the current step
//     provider->ResumeProgressBar();
#include "content/IProtoResolver.h"
#include "core/injection/Container.h"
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
    Own<StringModel> _state;               // name of the current step, if it has one
    Own<StringModel> _tipText, _displayText, _versionText;
    Own<ArrayModel> _statusUpdates, _progressBars; // as passed to SetState()

    void Update() override;
    void RaiseProgress(float partOfStep);

    Ref<ILoadingState> LoadingState; // may be null
    bool FollowsState = true;        // false while other code controls the progress bar
};

class LoadingScreenDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<LoadingScreenDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;

    void SetLoadingState(const Ref<ILoadingState>& state); // null resets the progress bar
    void SetState(const std::string& state, std::span<const std::string> statusUpdates,
                  std::span<const float> progressUpdates);

    std::function<void(float)> ReleaseProgressBarToExternal();
    std::function<void()> ReleaseDisplayTextToExternal();
    void ResumeProgressBar() { _loadingModelData->FollowsState = true; }

    Own<LoadingScreenModelData> _loadingModelData;

private:
    std::string SupportId() const;
    void ShowNextText();
    void ShowTip();

    WeakRef<Container> _container;
    Ref<QzConfig> _config;
    Ref<IClock> _clock;
    Ref<IProtoResolver> _protoResolver;
    Ref<Preferences> _preferences;
    Ref<SecureStorage> _secrets;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider; // null before the first login
    std::vector<std::string> _texts;                           // in display order
    size_t _nextText = 0;
};

} // namespace Brackwen::Client
