#pragma once
// The dialogs of the minigames: the list of minigames, an open slot machine, and a minigame with its own scene.
//
//     {"type": "MinigameSelectDialog"}, {"type": "SlotsMinigameDialog"}
//     {"type": "BasicMinigameDialog", "_loadScene": "Dice", "_screenFadeGroup": "Fade:CanvasGroup"}
//
// See MinigameDataProvider.h and MinigameSelectDataProvider.h for how to open them.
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

// Tells the tutorial that the player tried to close the list while a machine was open.
struct EnteredSlotsSelectFromSlotsEvent {};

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

    std::string _loadScene; // empty if the minigame doesn't need a scene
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
    int32_t _showCount = 0; // incremented by Show and Hide, so that a scene that loads too late is discarded
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
