#pragma once
// The big screen on a casino. It shows yesterday's best players of the casino, one after the other.
//
//     {"type": "JumbotronPanel", "_entryTemplate": "Map/BoardEntry", "_entryParent": "Entries"}
//     board->Show(casino);
//     board->Clear();              // also cancels pending downloads
//
// `_entryParent` is only active while there are players to show.
#include "content/IProtoResolver.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "runtime/tasks/Task.h"
#include "screens/EngineNames.h"
#include "screens/binding/models/IAssetLoader.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Sim::Adventures {
class AdventurePoint;
}
namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Client {

class ScoreboardsClient;
class SocialPlayerManager;
struct ScoreboardEntry;

class JumbotronEntry final : public Component {
public:
    static void Describe(DescriptionOf<JumbotronEntry>& type);

    Handle<Image> _portraitAvatar, _portraitBadge, _portraitFrame; // hidden if there is no picture
    Handle<Label> _scoreLabel;
    std::string _scoreFormat = "<sprite=0>{0:N0}";
    Handle<Animator> _animator; // shows and hides the entry through "IsShowing"; null: no animation

    // Shows `ownPortrait` if it is a URL, otherwise the portrait in `player`.
    void Fill(const ScoreboardEntry& player, const std::string& ownPortrait);

private:
    std::string PictureOf(int32_t option) const;
    void LoadInto(const Handle<Image>& image, const std::string& picture);

    Ref<IAssetLoader> _assetLoader;
    Ref<IProtoResolver> _protoResolver;
};

class JumbotronPanel final : public Component {
public:
    static void Describe(DescriptionOf<JumbotronPanel>& type);

    Ref<SceneObject> _entryTemplate;
    Handle<SceneObject> _entryParent;
    int32_t _entryTopCount = 3;
    float _entrySwapInterval = 3; // seconds

    void Show(const Ref<Sim::Adventures::AdventurePoint>& casino);
    void Clear();

    void Created() override { Clear(); }

private:
    static Task<> LoadPlayers(Handle<JumbotronPanel> panel, std::string scoreboard);
    void AddEntry(const ScoreboardEntry& player, const std::string& ownPortrait);
    Routine ShowInTurn();

    std::vector<Handle<SceneObject>> _entries;
    uint32_t _request = 0; // number of the latest request; responses to older requests are ignored
    RoutineId _showInTurn;
    Ref<ScoreboardsClient> _scoreboards;
    Ref<SocialPlayerManager> _players;
    Ref<ISimulationProvider<MetaSimulation>> _player;
};

} // namespace Brackwen::Client
