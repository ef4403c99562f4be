#pragma once
// The effects that show bursts of rewards. Each effect reports its progress to the burst, and its end to the provider,
// which uses it again for later bursts.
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
    struct Way { // places in the world
        Vec3 from, to;
    };
    std::optional<Way> FindWay() const; // the way of the burst; empty if it can't be seen

    void ShowIconOn(const Handle<Particles>& particles) const; // shows the burst's icon, if it has one
    void VomitReachedDestination();
    void EffectCompleted(); // the effect may already show the next burst when this returns

    Handle<LootVomitProvider> _provider;
    Ref<LootVomitData> _data;

private:
    Ref<QzAudioManager> _audio;
    Finished _onFinish;
};

// Sends off one piece after another; each flies by itself.
class LootVomitEffectTemplates final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectTemplates>& type);

    Ref<SceneObject> DooberTemplate; // with a LootVomitBase
    int32_t PoolSize = 0;            // pieces that are created in advance
    float SpawnRate = 20;            // pieces per second
    float LingerDuration = 0;        // how long a piece stays where it has arrived
    Ref<SceneObject> ActiveVFX;      // shown where each piece starts, DelayActiveVFX seconds before it flies
    float DelayActiveVFX = 0;
    Ref<SceneObject> ReachDestinationVFX; // shown where each piece arrives

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void Update() override;

private:
    struct Piece {
        Handle<SceneObject> object;
        Handle<SceneObject> startVisual, arrivalVisual; // null if none is shown
    };
    void SpawnPiece();
    void Launch(LootVomitBase& piece);
    void Arrived(LootVomitBase& piece);
    void FinishPiece(const SceneObject& piece);
    Handle<SceneObject> SpawnVisual(const Ref<SceneObject>& model, Vec3 screenPoint);

    std::vector<Piece> _pieces; // on their way
    int32_t _numberToSpawn = 0, _numSpawned = 0;
    TimeSpan _nextSpawn;
};

} // namespace Brackwen::Client
