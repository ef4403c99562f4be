#pragma once
// The dialogs of the minigames: the list of them, an open slot machine, and one that lives in a scene of its own.
//
//     {"type": "MinigameSelectDialog"}, {"type": "SlotsMinigameDialog"}
//     {"type": "BasicMinigameDialog", "_loadScene": "Dice", "_screenFadeGroup": "Fade:CanvasGroup"}
//
// MinigameDataProvider.h and MinigameSelectDataProvider.h show how they are opened.
#include "core/events/Subscriber.h"
#include "features/minigames/DiceMinigame.h"
#include "features/minigames/MinigameServices.h"
#include "game/MetaSimulation.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"
#include "screens/ui/panels/SceneProvider.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

struct MinigameResultsParam;

struct EnteredSlotsSelectFromSlotsEvent {}; // for the tutorial: an attempt to close the list while a machine is open

class MinigameSelectDialog final : public BrackwenStackedPanel {
public:
    static void Describe(DescriptionOf<MinigameSelectDialog>& type);
    void Show() override;
    void Hide() override;

private:
    void OnClose();

    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<IProtoResolver> _protoResolver;
    ActionSubscriber _actions;
};

class SlotsMinigameDialog final : public BrackwenStackedPanel {
public:
    static void Describe(DescriptionOf<SlotsMinigameDialog>& type);
    void Show() override;
    void Hide() override;

private:
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<ISlotsEngine> _engine; // may be null
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

class BasicMinigameDialog final : public BrackwenStackedPanel {
public:
    static void Describe(DescriptionOf<BasicMinigameDialog>& type);

    std::string _loadScene; // empty: it needs none
    Handle<Engine::CanvasGroup> _screenFadeGroup;

    void Show() override;
    void Hide() override;

private:
    void OnPlayAnimation(const MinigameResultsParam& results);
    void Fade(float alpha, std::function<void()> done);
    void LoadScene();
    Task<> FetchScene();

    Ref<BrackwenSceneProvider> _sceneProvider;
    Ref<SceneBase> _scene;
    Handle<MinigameBase> _minigame;
    int32_t _showing = 0; // a counter, so that a scene that loads too late isn't kept
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
