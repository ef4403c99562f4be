#include "features/tutorial/FTUETalkingHead.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/animation/TimelinePlayer.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/characters/CharacterUX.h"

namespace Brackwen::Client {

using HeadTransition = FTUETalkingHead::Transition;
QZ_RECORD(HeadTransition, RectTransition, ShowDelay, ShowDuration, HideDelay, HideDuration)

void FTUETalkingHead::Describe(DescriptionOf<FTUETalkingHead>& type) {
    using Self = FTUETalkingHead;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _figure, _speechBox, _character, _skeletalAnim, _speechLabel, _nameLabel, _nameRibbon,
            _characterTransition, _speechBoxTransition)
    type.Injects(&Self::_assetLoader);
}

FTUETalkingHead::State FTUETalkingHead::CurrentState() const {
    if (IsMoving()) return _isShown ? State::Showing : State::Hiding;
    return _isShown ? State::Visible : State::Hidden;
}

void FTUETalkingHead::SetTalkingHead(const Info& info) {
    const bool isOther = info.Icon != _info.Icon || info.Fx != _info.Fx ||
                         info.UseSkeletalAnim != _info.UseSkeletalAnim ||
                         info.SkeletalAnimInfo != _info.SkeletalAnimInfo;
    _info = info;
    _speechLabel->_text = info.Text;
    _nameLabel->_text = info.Name;
    _nameRibbon->_color = {info.Tint.r, info.Tint.g, info.Tint.b, _nameRibbon->_color.a};
    if (isOther || !_isShown) SetFigure(); // the animation ended when the speaker was hidden
}

void FTUETalkingHead::SetFigure() {
    World& world = GetWorld();
    for (Handle<SceneObject>* before : {&_fx, &_animated})
        if (*before) world.Destroy(*std::exchange(*before, {}));
    if (const auto fx = _info.Fx.empty() ? nullptr : _assetLoader->Load<SceneObject>(_info.Fx))
        _fx = fx->Instantiate(&_character->Owner()).Get();

    const auto& animation = _info.SkeletalAnimInfo;
    if (_info.UseSkeletalAnim && animation && _skeletalAnim) {
        if (const auto model = _assetLoader->Load<SceneObject>(animation->SkeletalAsset)) {
            _animated = model->Instantiate(_skeletalAnim.Get()).Get();
            if (animation->InitialFlipX) _animated->Place.scale.x *= -1;
            PlayAnimation(*_animated);
        } else {
            QzLogger::LogWarning("FTUETalkingHead", "The animation {0} can't be loaded. {1} is shown instead.",
                                 animation->SkeletalAsset, _info.Icon);
        }
    }
    // Prevents a picture that finishes loading late from replacing a newer one.
    _assetLoader->CancelCallbacks(RefTo(this));
    if (_animated || _info.Icon.empty()) return _character->SetEnabled(false);
    _assetLoader->Load(TypeOf<Picture>(), _info.Icon, RefTo(this), [this](const Ref<Object>& picture) {
        if (!picture) return;
        _character->SetPicture(picture.As<Picture>());
        _character->SetEnabled(true);
    });
}

// Starts all animations of the sequence, each after its own delay.
void FTUETalkingHead::PlayAnimation(SceneObject& figure) const {
    const auto* library = figure.Get<CharacterLibrary>();
    for (const auto& step : _info.SkeletalAnimInfo->SkeletalAnimSequence) {
        const auto entries = library ? library->Entries : std::vector<CharacterLibrary::Entry>();
        const auto found = std::ranges::find(entries, step->Name, &CharacterLibrary::Entry::Name);
        if (found == entries.end()) {
            QzLogger::LogWarning("FTUETalkingHead", "{0} has no animation {1}.", figure.Name, step->Name);
            continue;
        }
        auto& player = figure.Add<TimelinePlayer>();
        player.Wrap = step->Loop ? TimelineWrap::Loop : TimelineWrap::None;
        GetWorld().Animations.CallLater(&player, static_cast<float>(step->Delay.TotalSeconds()),
                                        [&player, timeline = found->Timeline] { player.Play(timeline); });
    }
}

// Fades out everything that changes, replaces it, and fades it in again.
void FTUETalkingHead::UpdateTalkingHead(const Info& info) {
    constexpr float cHalf = 0.5f;
    if (IsMoving()) ShowImmediate();
    Tweens& tweens = GetWorld().Animations;
    tweens.Complete(_switch);
    const auto alphaOf = [](auto& graphic) -> float& { return graphic._color.a; };
    Sequence all(this);
    bool isDifferent = false;
    const auto fade = [](auto& seen, auto alpha, float to) {
        Tween change = Toward(seen, alpha, to, cHalf);
        change.ease = Ease::QuadraticInOut;
        return change;
    };
    const auto fadeOutAndIn = [&](auto& seen, auto alpha) {
        all.Insert(0, fade(seen, alpha, 0)).Insert(cHalf, fade(seen, alpha, 1));
        isDifferent = true;
    };
    const auto groupAlpha = &CanvasGroup::Alpha;
    if (info.Icon != _info.Icon || info.SkeletalAnimInfo != _info.SkeletalAnimInfo) fadeOutAndIn(*_figure, groupAlpha);
    if (info.Text.empty() != _info.Text.empty()) {
        const bool isSilent = info.Text.empty();
        all.Insert(isSilent ? 0 : cHalf, fade(*_speechBox, groupAlpha, isSilent ? 0 : 1));
        isDifferent = true;
    } else if (info.Text != _info.Text) {
        fadeOutAndIn(*_speechLabel, alphaOf);
    }
    const bool isOtherSpeaker = info.Name != _info.Name || !(info.Tint == _info.Tint);
    if (!info.Text.empty() && isOtherSpeaker) fadeOutAndIn(*_nameRibbon, alphaOf);
    if (!isDifferent) return SetTalkingHead(info);
    all.Insert(cHalf,
               {.target = this, .seconds = 0, .step = [](float) {}, .done = [this, info] { SetTalkingHead(info); }});
    Tween change = all;
    change.isUnscaled = true;
    _switch = tweens.Start(std::move(change));
}

void FTUETalkingHead::Show() {
    if (_isShown) return;
    SetShownImmediately(false);
    Owner().SetActive(true);
    StartTransition(true);
}

void FTUETalkingHead::Hide() {
    if (!_isShown) return;
    SetShownImmediately(true);
    StartTransition(false);
}

void FTUETalkingHead::AddFade(Sequence& all, CanvasGroup& group, const Transition& part, bool isShown) const {
    Tween fade = Toward(group, &CanvasGroup::Alpha, isShown ? 1 : 0, isShown ? part.ShowDuration : part.HideDuration);
    fade.ease = Ease::QuadraticInOut;
    all.Insert(isShown ? part.ShowDelay : part.HideDelay, std::move(fade));
    if (!part.RectTransition) return;
    if (isShown)
        part.RectTransition->TransitionOpen({});
    else
        part.RectTransition->TransitionClose({});
}

void FTUETalkingHead::StartTransition(bool isShown) {
    _isShown = isShown;
    Sequence all(this);
    AddFade(all, *_figure, _characterTransition, isShown);
    if (!_info.Text.empty()) AddFade(all, *_speechBox, _speechBoxTransition, isShown);
    Tween change = all;
    change.isUnscaled = true;
    if (!isShown) change.done = [this] { Owner().SetActive(false); };
    _transition = GetWorld().Animations.Start(std::move(change));
}

void FTUETalkingHead::SetShownImmediately(bool isShown) {
    _isShown = isShown;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_transition);
    tweens.Complete(_switch);
    _figure->Alpha = isShown ? 1 : 0;
    _speechBox->Alpha = isShown && !_info.Text.empty() ? 1 : 0;
    for (const Transition* part : {&_characterTransition, &_speechBoxTransition})
        if (part->RectTransition && isShown)
            part->RectTransition->RevealImmediate();
        else if (part->RectTransition)
            part->RectTransition->HideImmediate();
    Owner().SetActive(isShown);
}

} // namespace Brackwen::Client
