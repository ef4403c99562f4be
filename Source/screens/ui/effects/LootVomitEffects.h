#pragma once
// Effects that play bursts of rewards. An effect reports its progress to the burst. When the effect ends, the
// LootVomitProvider reuses it for later bursts.
//
//     {"type": "LootVomitEffectTemplates", "DooberTemplate": "Effects/Coin", "SpawnRate": 30, "LingerDuration": 0.1}
#include "screens/ui/effects/LootVomitPieces.h"

namespace Brackwen::Client {

class LootVomitProvider;
class QzAudioManager;

class LootVomitEffectBase : public Component {
public:
    using Finished = std::function<void(LootVomitEffectBase&)>;

    static void Describe(DescriptionOf<LootVomitEffectBase>& type);
    virtual void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish);
    LootVomitType Type() const { return _data->Type; }

protected:
    struct Path { // in world coordinates
        Vec3 from, to;
    };
    std::optional<Path> FindPath() const; // the burst's path; empty if it can't be seen

    void ShowIconOn(const Handle<Particles>& particles) const; // shows the burst's icon, if it has one
    void VomitReachedDestination();
    void EffectCompleted(); // the effect may already be playing the next burst when this returns

    Handle<LootVomitProvider> _provider;
    Ref<LootVomitData> _data;

private:
    Ref<QzAudioManager> _audio;
    Finished _onFinish;
};

// Launches one piece after another. Each piece controls its own flight.
class LootVomitEffectTemplates final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectTemplates>& type);

    Ref<SceneObject> DooberTemplate; // must have a LootVomitBase
    int32_t PoolSize = 0;            // number of pieces created in advance
    float SpawnRate = 20;            // pieces per second
    float LingerDuration = 0;        // seconds that a piece stays at the target after its arrival
    Ref<SceneObject> ActiveVFX;      // shown where each piece starts, DelayActiveVFX seconds before it flies
    float DelayActiveVFX = 0;
    Ref<SceneObject> ReachDestinationVFX; // shown where each piece arrives

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void Update() override;

private:
    struct Piece {
        Handle<SceneObject> object;
        Handle<SceneObject> startVisual, arrivalVisual; // visual effects of the piece; may be null
    };
    void SpawnPiece();
    void Launch(LootVomitBase& piece);
    void OnPieceArrived(LootVomitBase& piece);
    void FinishPiece(const SceneObject& piece);
    Handle<SceneObject> SpawnVisual(const Ref<SceneObject>& model, Vec3 screenPoint);

    std::vector<Piece> _pieces; // pieces that haven't finished yet
    int32_t _numberToSpawn = 0, _numSpawned = 0;
    TimeSpan _nextSpawn;
};

} // namespace Brackwen::Client
