// Implements the card itself: the creation of its spaces, and its movement.
#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"
#include "features/room/card/ZidorCard.h"
#include "features/room/scene/ZidorRoomPresentation.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/effects/LootVomitTarget.h"

namespace Brackwen::Client {

QZ_COMPONENT(ZidorSpace, Component, _daubSpawnLocation, _highlightAnimator, _powerballDaubDirector)

void ZidorCard::Describe(DescriptionOf<ZidorCard>& type) {
    using Self = ZidorCard;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_canvas", &Self::_canvas);
    type.Field("_animator", &Self::_animator);
    type.Field("_zidorSpaceParent", &Self::_zidorSpaceParent);
    type.Field("_daubParent", &Self::_daubParent);
    type.Field("_zidorSpaceTemplate", &Self::_zidorSpaceTemplate);
    type.Field("_daubTemplate", &Self::_daubTemplate);
    type.Field("_introDirector", &Self::_introDirector);
    type.Field("_outtroDirector", &Self::_outtroDirector);
    type.Field("_intros", &Self::_intros);
    type.Field("_outtros", &Self::_outtros);
    type.Field("_zidorDirector", &Self::_zidorDirector);
    type.Field("_daubPlacedDirector", &Self::_daubPlacedDirector);
    type.Field("_daubPowerballPlacedDirector", &Self::_daubPowerballPlacedDirector);
    type.Field("_columnGlints", &Self::_columnGlints);
    type.Field("_daubRotationRange", &Self::_daubRotationRange);
    type.Field("_zidorBaseAudioEvent", &Self::_zidorBaseAudioEvent);
    type.Field("_powerupDaubAudioEvent", &Self::_powerupDaubAudioEvent);
    type.Field("_misDaubAudioEvent", &Self::_misDaubAudioEvent);
    type.Field("_daubPowerballAudioEvent", &Self::_daubPowerballAudioEvent);
    type.Field("_powerupDoobersStartAudioEvent", &Self::_powerupDoobersStartAudioEvent);
    type.Injects(&Self::_actionRegistry, &Self::_dataProvidingService, &Self::_zidorSimProvider,
                 &Self::_zidorRoomPresentation)
        .InjectsIfThere(&Self::_audio, &Self::_flyoffs, &Self::_lootVomitProvider, &Self::_vibrator,
                        &Self::_preferences, &Self::_config);
    type.Method("Signal_Vibrate", &Self::Signal_Vibrate);
}

// The card handles its UI actions even while it is hidden, because the round waits for the responses.
void ZidorCard::Start() {
    _actions.On(_actionRegistry, this,
                {{"play_zidor_animation", &ZidorCard::OnZidor},
                 {"play_jackpot_animation", &ZidorCard::OnJackpot},
                 {"finish_jackpot_fly_off_animation", &ZidorCard::OnJackpotFlyOffFinished},
                 {"play_daub_animation", &ZidorCard::OnDaub},
                 {"play_misdaub_animation", &ZidorCard::OnMisdaub},
                 {"show_powerup_energy_doobers", &ZidorCard::OnShowPowerupEnergy},
                 {"show_powerup_to_space_doobers", &ZidorCard::OnFlyPowerupToSpace},
                 {"play_highlight_space", &ZidorCard::OnHighlightSpace},
                 {"stop_highlight_space", &ZidorCard::OnStopHighlightSpace},
                 {"new_zidor_ball", &ZidorCard::OnNewBall}});
    if (_animator) _restPose = _animator->Owner().Place;
    if (const auto* container = Owner().Get<RelativeBindingContainer>())
        _card = _dataProvidingService->TryGetModel<CardModel>(container->RelativeKeyPrefix().GetFullKey());
    if (_card) SetUp();
}

void ZidorCard::SetUp() {
    BuildSpaces();
    StartRoutine(PlaceFirstPowerups());
}

void ZidorCard::BuildSpaces() {
    const Ref<ProtoZidorRoom> room = Room();
    if (auto* grid = _zidorSpaceParent->Get<Engine::Grid>(); grid && room && room->ZidorCard.HasValue())
        grid->_count = grid->_isByColumn ? room->ZidorCard->Rows : room->ZidorCard->Columns;
    for (int32_t i = 0; i < _card->Spaces->Count(); ++i) {
        const auto model = _card->Spaces->At<CardSpaceModel>(i);
        const Ref<SceneObject> object = _zidorSpaceTemplate->Instantiate(_zidorSpaceParent.Get());
        object->Name = Format("{0}_{1}", _zidorSpaceTemplate->Name, model->Value->Value());
        auto* space = object->Get<ZidorSpace>();
        if (!space)
            throw InvalidOperationException(_zidorSpaceTemplate->Name + " isn't a space: it has no ZidorSpace.");
        space->CardIndex = CardIndex;
        space->SpaceNumber = model->Value->Value();
        _spaces[space->SpaceNumber] = space;
        for (LootVomitTarget* target : object->GetAllBelow<LootVomitTarget>()) target->TargetCamera = WorldCamera;
        if (auto* container = object->Get<RelativeBindingContainer>())
            container->SetRelativeKeyPrefix(DataKeyRoot::Parse(Format(".Spaces[{0}]", i)));
        else
            QzLogger::LogWarning("ZidorRoomScene", "{0} shows no data: it has no RelativeBindingContainer.",
                                 object->Name);
    }
}

ZidorSpace* ZidorCard::FindSpace(int32_t number) const {
    const auto found = _spaces.find(number);
    return found != _spaces.end() ? found->second.Get() : nullptr;
}

Ref<ProtoZidorRoom> ZidorCard::Room() const {
    const auto sim = _zidorSimProvider->Sim();
    return sim ? sim->RoomSim()->Proto() : nullptr;
}

void ZidorCard::PlaySound(const std::string& sound) const {
    if (_audio) _audio->PostEvent(sound, &Owner());
}

void ZidorCard::SetupCamera(Camera* camera) {
    WorldCamera = camera;
    if (_canvas) _canvas->_camera = camera;
}

std::optional<Vec3> ZidorCard::ViewportPoint() const {
    return WorldCamera ? std::optional(WorldCamera->WorldToViewport(Owner().WorldPosition())) : std::nullopt;
}

bool ZidorCard::CardIsOnScreen() const {
    const auto at = ViewportPoint();
    return at && at->x >= 0 && at->x <= 1 && at->y >= 0 && at->y <= 1 && at->z > 0;
}

// Plays a timeline with all of its tracks bound to the card's body.
void ZidorCard::PlayOnBody(const Handle<TimelinePlayer>& player, const std::vector<Ref<Timeline>>& timelines,
                           size_t index) {
    if (!player || !_animator || index >= timelines.size()) return;
    for (const TimelineTrack* track : timelines[index]->OutputTracks()) player->Bind(track->name, _animator.Get());
    player->Play(timelines[index]);
}

void ZidorCard::PlayIntroAnimation(size_t index) {
    if (!_isInPlace) PlayOnBody(_introDirector, _intros, index);
}

void ZidorCard::PlayOuttroAnimation(size_t index) {
    _isLeaving = true;
    PlayOnBody(_outtroDirector, _outtros, index);
}

void ZidorCard::ForcePosition() {
    if (_isLeaving || !_animator) return;
    _isInPlace = true;
    _animator->Owner().SetActive(true);
    if (_introDirector && _introDirector->IsPlaying()) {
        _introDirector->SetTime(_introDirector->Duration());
        _introDirector->Evaluate();
        _introDirector->Stop();
    }
    // After a pause, the first ball may be called before Start().
    if (_restPose) _animator->Owner().Place = *_restPose;
}

// Daubs and powerups are designed for spaces of this size, and scaled to fit other spaces.
static constexpr Vec2 cDefaultSpaceSize{80, 64};

// Places a daub or a powerup over its space. The position is calculated relative to the common parent of spaces and
// daubs, so it doesn't depend on the card's movement.
void ZidorCard::PlaceOnSpace(const ZidorSpace& space, SceneObject& object, float rotationRange) {
    const SceneObject* common = _daubParent->Parent();
    const auto toCommon = [common](const SceneObject* inner) {
        Matrix matrix;
        for (; inner != common; inner = inner->Parent()) matrix = inner->Place.ToParent(inner->Parent()->Area) * matrix;
        return matrix;
    };
    const auto toDaubParent = toCommon(_daubParent.Get()).Inverse();
    if (!toDaubParent) return;
    const Vec4 middle = *toDaubParent * toCommon(&space.Middle()).o;
    object.Place.position = Vec2{middle.x, middle.y} - object.Place.AnchorIn(_daubParent->Area);
    object.Place.turn.z = (_random.Float() * 2 - 1) * rotationRange;
    const Vec2 size = space.Owner().Area.size;
    object.Place.scale = Vec2{1, 1} * std::min(size.x / cDefaultSpaceSize.x, size.y / cDefaultSpaceSize.y);
}

void ZidorCard::OnHighlightSpace(const Vintrel::Sim::ZidorSim::PlayHighlightSpaceEvent& highlight) {
    const auto room = Room();
    const bool isSingle = room && room->RoomType == ProtoZidorRoom::ERoomType::Single;
    if (ZidorSpace* space = highlight.CardIndex == CardIndex ? FindSpace(highlight.Number) : nullptr)
        space->Highlight(isSingle ? "SingleRoomHighlight" : "Highlight_On");
}

void ZidorCard::OnStopHighlightSpace(const Vintrel::Sim::ZidorSim::StopHighlightSpaceEvent& highlight) {
    if (ZidorSpace* space = highlight.CardIndex == CardIndex ? FindSpace(highlight.Number) : nullptr)
        space->Highlight("Highlight_Off");
}

// Highlights the column of the newest ball.
void ZidorCard::OnNewBall(const BallTemplateData& ball) {
    const auto room = Room();
    if (!room || !room->ZidorRoomElements) return;
    const int32_t number = ball.NumberValue;
    const auto columns = room->ZidorRoomElements->ZidorColumns.Proto();
    if (!columns) return;
    for (size_t i = 0; i < _columnGlints.size(); ++i) {
        if (!_columnGlints[i]) continue;
        const bool isCalled = i < columns->Columns.size() && columns->Columns[i]->MinValue <= number &&
                              number <= columns->Columns[i]->MaxValue;
        _columnGlints[i]->ResetTrigger(isCalled ? "StopGlint" : "ShowGlint");
        _columnGlints[i]->SetTrigger(isCalled ? "ShowGlint" : "StopGlint");
    }
}

} // namespace Brackwen::Client
