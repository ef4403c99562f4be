#include "screens/ui/effects/LootVomitEffects.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

void LootVomitEffectBase::Describe(DescriptionOf<LootVomitEffectBase>& type) {
    type.Base<Component>();
    type.InjectsIfThere(&LootVomitEffectBase::_audio);
}
QZ_COMPONENT(LootVomitEffectTemplates, LootVomitEffectBase, DooberTemplate, PoolSize, SpawnRate, LingerDuration,
             ActiveVFX, DelayActiveVFX, ReachDestinationVFX)

void LootVomitEffectBase::Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) {
    _provider = &provider;
    _data = data;
    _onFinish = std::move(onFinish);
}

std::optional<LootVomitEffectBase::Path> LootVomitEffectBase::FindPath() const {
    const SceneObject& around = *Owner().Parent();
    const auto from = WorldPointAt(around, _data->OriginScreenPosition);
    const auto to = WorldPointAt(around, _data->GetTargetScreenPosition());
    return from && to ? std::optional(Path{*from, *to}) : std::nullopt;
}

void LootVomitEffectBase::ShowIconOn(const Handle<Particles>& particles) const {
    if (particles && !_data->SpriteId.empty()) particles->_picture = _data->SpriteId;
}

void LootVomitEffectBase::VomitReachedDestination() {
    _data->ReachedDestination();
    if (_audio) _audio->PostEvent(_data->ClaimedSound);
}

void LootVomitEffectBase::EffectCompleted() {
    const Ref<LootVomitData> data = std::exchange(_data, nullptr);
    const Finished finished = std::exchange(_onFinish, nullptr);
    data->EffectFinished(*this);
    finished(*this);
}

void LootVomitEffectTemplates::Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) {
    LootVomitEffectBase::Init(provider, data, std::move(onFinish));
    _numberToSpawn = std::max(1, static_cast<int32_t>(provider.SpawnCurve.At(static_cast<float>(data->Quantity))));
    _numSpawned = 0;
    _nextSpawn = GetWorld().GameTime.Elapsed();
    provider.Pool().Preload(DooberTemplate, PoolSize);
}

void LootVomitEffectTemplates::Update() {
    if (!_data) return;
    const TimeSpan now = GetWorld().GameTime.Elapsed();
    while (_numSpawned < _numberToSpawn && _nextSpawn <= now) {
        SpawnPiece();
        _nextSpawn = _nextSpawn + TimeSpan::FromSeconds(1 / SpawnRate);
    }
    const std::vector<Piece> pieces = _pieces; // a copy, because arriving pieces are removed from `_pieces`
    for (size_t i = pieces.size(); i-- > 0;)
        if (auto* piece = pieces[i].object ? pieces[i].object->Get<LootVomitBase>() : nullptr;
            piece && piece->IsActive())
            piece->UpdatePosition(GetWorld().FrameSeconds());
    if (_numSpawned == _numberToSpawn && _pieces.empty()) EffectCompleted();
}

void LootVomitEffectTemplates::SpawnPiece() {
    ++_numSpawned;
    SceneObject& object = _provider->Pool().Spawn(DooberTemplate, {});
    auto* piece = object.Get<LootVomitBase>();
    if (!piece) throw InvalidOperationException(object.Name + " can't fly: it has no LootVomitBase.");
    object.SetActive(false);
    const auto [min, max] = _data->ScaleMinMax;
    const float scale = min != 1 ? _provider->RandomBetween(min, max) : 1;
    object.Place.scale = {scale, scale};
    piece->SetArrived(false);
    const bool showsStart = ActiveVFX && _data->ShowStartVfxOnCard;
    _pieces.push_back({&object, showsStart ? SpawnVisual(ActiveVFX, _data->OriginScreenPosition) : nullptr, {}});
    if (DelayActiveVFX <= 0) return Launch(*piece);
    GetWorld().Animations.CallLater(this, DelayActiveVFX, [this, piece = Handle<LootVomitBase>(piece)] {
        if (piece) Launch(*piece);
    });
}

void LootVomitEffectTemplates::Launch(LootVomitBase& piece) {
    _data->StartFly();
    piece.Owner().SetActive(true);
    piece.Set(_data, *_provider, [this](LootVomitBase& arrived) { OnPieceArrived(arrived); });
}

void LootVomitEffectTemplates::OnPieceArrived(LootVomitBase& piece) {
    SceneObject& object = piece.Owner();
    piece.SetArrived(true);
    if (ReachDestinationVFX)
        if (const auto entry = std::ranges::find(_pieces, &object, [](const Piece& p) { return p.object.Get(); });
            entry != _pieces.end())
            entry->arrivalVisual = SpawnVisual(ReachDestinationVFX, _data->GetTargetScreenPosition());
    if (LingerDuration <= 0)
        FinishPiece(object);
    else
        GetWorld().Animations.CallLater(this, LingerDuration, [this, lingering = Handle<SceneObject>(&object)] {
            if (lingering) FinishPiece(*lingering);
        });
    VomitReachedDestination();
}

void LootVomitEffectTemplates::FinishPiece(const SceneObject& piece) {
    const auto entry = std::ranges::find(_pieces, &piece, [](const Piece& p) { return p.object.Get(); });
    if (entry == _pieces.end()) return;
    const Piece finished = *entry;
    _pieces.erase(entry);
    for (const Handle<SceneObject>& each : {finished.startVisual, finished.arrivalVisual, finished.object})
        if (each) _provider->Pool().Despawn(*each);
}

Handle<SceneObject> LootVomitEffectTemplates::SpawnVisual(const Ref<SceneObject>& model, Vec3 screenPoint) {
    SceneObject& visual = _provider->Pool().Spawn(model, {});
    visual.Place.position = PositionAt(visual, screenPoint).value_or(Vec2());
    return &visual;
}

} // namespace Brackwen::Client
