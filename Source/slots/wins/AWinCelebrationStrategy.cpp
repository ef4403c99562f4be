#include "slots/wins/AWinCelebrationStrategy.h"

#include "engine/ui/Label.h"
#include "slots/effects/PulseScale.h"
#include "slots/model/SpinModels.h"
#include "slots/model/WagerController.h"
#include "slots/scene/NumberTexts.h"
#include "slots/scene/SceneObjects.h"
#include "slots/scripts/SceneObjectFace.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

static constexpr const char* cLevels[] = {"SMALL", "MEDIUM", "HUGE", "EPIC"};
static constexpr const char* cNames[] = {"Small", "Medium", "Huge", "Epic"}; // the levels' names in paths and keys

void AWinCelebrationStrategy::Describe(DescriptionOf<AWinCelebrationStrategy>& type) {
    using Self = AWinCelebrationStrategy;
    type.Base<AViewStrategy>();
    const auto levels = &Self::_levels;
    for (size_t i = 0; i < std::size(cNames); ++i) {
        const CelebrationLevel level; // only used to compute the offsets of its members
        const auto addField = [&]<class T>(const std::string& name, const T& part) {
            const auto offset = reinterpret_cast<const std::byte*>(&part) - reinterpret_cast<const std::byte*>(&level);
            type.Field(name, StorageOf<T>::cStorage,
                       Qz::Detail::OffsetOf(&levels) + i * sizeof(CelebrationLevel) + static_cast<size_t>(offset));
        };
        const std::string name = cNames[i];
        addField("ChipWin" + name + "SoundName", level.winSound);
        addField("ChipWin" + name + "ScaleToSize", level.textScale);
        addField((name == "Huge" ? "Large" : name) + "WinSoundNames", level.sounds);
        addField(name + "WinTextEffectBundleName", level.textBundle);
        addField(name + "WinTextEffectPathName", level.textPath);
        addField(name + "WinExplosionEffectBundleName", level.chips.explosion.bundle);
        addField(name + "WinExplosionEffectPathName", level.chips.explosion.path);
        addField(name + "ChipExplosionDuration", level.chips.explosion.seconds);
        if (i == 0) continue; // chips of small wins don't fly
        addField(name + "WinDooberTrailBundleName", level.chips.doober.bundle);
        addField(name + "WinDooberTrailPathName", level.chips.doober.path);
        addField(name + "ChipDooberDuration", level.chips.doober.seconds);
    }
    QZ_EACH(QZ_RECORD_FIELD, BundleName, WinAmountTextName, TextEffectZOffset, TextEffectScaleDuration,
            ChipExplosionOffset, EnableMusicFading, MinimumMusicVolume, MusicFadeDuration, MusicFadeInDuration,
            MusicFadeInStartTime, TimeToWaitForWinCelebration, EpicWindowAppearSoundName, ChipRollupDelay,
            UpdateChipDisplayDuration, IsPlaying, OverrideLongWinCelebration)
    QZ_EACH(QZ_STRATEGY_METHOD, Init, Play, PlayFromModel, ClearEffects, ClearEpicWinEffects,
            WaitForTimerAndKillCelebration, AddObjectToClearList, AddObjectToEpicWinClearList, ClearObjectFromClearList,
            PlaySoundEffect, PlaySoundEffectFadingMusic)
    DescribeMethod<&Self::PlayValue>(type, "Play"); // in scripts: celebration:Play("FreeSpinTotal")
}

AWinCelebrationStrategy::AWinCelebrationStrategy(Options options, const std::string& textPath) : _options(options) {
    for (size_t i = 0; i < _levels.size(); ++i)
        _levels[i] = {.winSound = std::string("ChipWin") + cNames[i],
                      .textPath = textPath + cNames[i],
                      .chips = ChipsOf(cLevels[i])};
}

void AWinCelebrationStrategy::Destroyed() {
    ClearEffects();
    ClearEpicWinEffects();
}

void AWinCelebrationStrategy::Clear(Objects& objects) {
    for (const auto& object : std::exchange(objects, {})) ZodaDerira2::Destroy(RefTo(object.Get()));
}

// Throws if a script passes the object that contains the whole machine, because the machine would be destroyed with it.
void AWinCelebrationStrategy::Add(SceneObject* object, Objects& objects) {
    if (!object) return;
    RequireOwnedByMachine(*object);
    if (std::ranges::find(objects, Handle<SceneObject>(object)) == objects.end()) objects.emplace_back(object);
}
void AWinCelebrationStrategy::ClearObjectFromClearList(SceneObject* object) {
    std::erase(_effects, Handle<SceneObject>(object));
    ZodaDerira2::Destroy(RefTo(object));
}

Routine AWinCelebrationStrategy::WaitForTimerAndKillCelebration() {
    co_await TimeSpan::FromSeconds(TimeToWaitForWinCelebration);
    _isCutShort = true;
}

Routine AWinCelebrationStrategy::PlayFromModel(Words words) { return words.empty() ? Play() : PlayValue(words[0]); }

Routine AWinCelebrationStrategy::PlayValue(std::string key) {
    const int64_t won = Values().GetAsLong(key);
    if (won < 1) {
        co_await NextFrame();
        co_return;
    }
    const int64_t wager = Game().Service<WagerController>().GetSpinWager();
    const Decimal ratio = wager == 0 ? Decimal(0) : Decimal(won) / wager;
    Values().Set("LastWinRatio", static_cast<float>(ratio));
    co_await Celebrate(won, LevelOf(ratio), _options);
}

std::string AWinCelebrationStrategy::LevelByThresholds(const Decimal& ratio, int64_t divisor) const {
    const auto spin = Model<SpinMetaDataModelStrategy>();
    if (!spin || !spin->WinCelebrationThresholds || divisor == 0) return {};
    const auto& entries = spin->WinCelebrationThresholds->Entries;
    const WinThreshold* chosen = nullptr;
    Decimal lowest(std::numeric_limits<int64_t>::max());
    for (const WinThreshold& entry : entries) {
        const Decimal limit = Decimal(entry.Max) / divisor;
        if (ratio >= limit || limit >= lowest) continue;
        chosen = &entry;
        lowest = static_cast<int64_t>(limit); // rounded down, so later limits with the same integer part are skipped
    }
    if (chosen) return chosen->Level;
    // A win above all limits gets the highest level.
    const auto highest = std::ranges::max_element(entries, {}, &WinThreshold::Max);
    return highest == entries.end() ? std::string() : highest->Level;
}

CelebrationLevel AWinCelebrationStrategy::FindLevel(const std::string& level) const {
    const auto* found = std::ranges::find(cLevels, level);
    return found == std::end(cLevels) ? CelebrationLevel() : _levels[static_cast<size_t>(found - cLevels)];
}

Routine AWinCelebrationStrategy::Celebrate(int64_t won, std::string levelName, Options options) {
    auto claim = New<ShownClaim>(Game(), Game().Service<CurrencyClaimer>().AddCurrencyClaim(won));
    if (levelName.empty()) co_return;
    const CelebrationLevel level = FindLevel(levelName);
    _isCutShort = false;

    PlayLevelSound(level.sounds);
    Ref<SceneObject> built;
    co_await BuildText(level, won, options, built);
    const Handle<SceneObject> text = built.Get();
    if (options.announcesStart) DispatchEvent(ArtEvent::START_WIN_CELEBRATION, levelName);
    PlaySound(level.winSound);

    const Handle<SceneObject> chips = ShowChips(Game(), std::exchange(claim, {}), ChipsFor(level, options));
    if (text) co_await ShowText(*text, level.textScale);
    if (text && options.pulses && levelName == "EPIC")
        if (const SceneObject* amount = FindAmount(*text, options))
            if (auto* pulse = amount->Get<PulseScale>()) pulse->Pulse();

    const ScaledClock& clock = GetWorld().GameTime;
    const TimeSpan end = TimeToWaitForWinCelebration > 0
                             ? clock.Elapsed() + TimeSpan::FromSeconds(TimeToWaitForWinCelebration)
                             : TimeSpan::MaxValue;
    while (chips && clock.Elapsed() < end && !_isCutShort) co_await NextFrame();
    if (chips) GetWorld().DestroyNow(*chips);
    if (text) HideText(text);
    ClearEffects();
    if (options.announcesEnd) DispatchEvent(ArtEvent::END_WIN_CELEBRATION, levelName);
}

void AWinCelebrationStrategy::PlayLevelSound(const Words& names) const {
    if (names.empty()) return;
    const std::string& name =
        names[static_cast<size_t>(Game().Random.Range(0, static_cast<int32_t>(names.size()) - 1))];
    if (!name.empty()) {
        if (EnableMusicFading)
            PlaySoundEffectFadingMusic(name);
        else
            PlaySoundEffect(name);
    }
}

void AWinCelebrationStrategy::PlaySoundEffectFadingMusic(const std::string& name) const {
    DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.Handler = SoundEventHandler::PlaySoundEffectFadingMusic,
                                                          .SoundName = name,
                                                          .MinFadeVolume = MinimumMusicVolume,
                                                          .FadeInStartTime = MusicFadeInStartTime,
                                                          .FadeInDuration = MusicFadeInDuration,
                                                          .FadeOutDuration = MusicFadeDuration});
}

WinChips AWinCelebrationStrategy::ChipsFor(const CelebrationLevel& level, const Options& options) const {
    WinChips chips = level.chips;
    chips.offset = ChipExplosionOffset;
    if (!options.hasDoobers) chips.doober.path.clear();
    for (std::string* bundle : {&chips.explosion.bundle, &chips.doober.bundle})
        if (!options.hasOwnChips)
            bundle->clear();
        else if (bundle->empty())
            *bundle = BundleName;
    return chips;
}

// Creates the text. It stays hidden until ShowText() is called.
Routine AWinCelebrationStrategy::BuildText(const CelebrationLevel& level, int64_t won, const Options& options,
                                           Ref<SceneObject>& text) {
    if (level.textPath.empty()) co_return;
    co_await BuildSceneObject(Game(), level.textBundle.empty() ? BundleName : level.textBundle, level.textPath, text,
                              {.anchor = AnchorLocation::MiddleCenter, .offset = {0, 0, options.textDepth}});
    if (!text) co_return;
    text->SetActive(false);
    AddObjectToEpicWinClearList(text.Get());
    if (const SceneObject* amount = FindAmount(*text, options))
        for (Label* label : amount->GetAllBelow<Label>()) label->_text = FormatNumber(won);
    else if (options.amountName)
        QzLogger::LogError("WinCelebration", "[{0}] textEffectObject doesn't have a child named {1}", GetType().Name(),
                           options.amountName);
}

SceneObject* AWinCelebrationStrategy::FindAmount(const SceneObject& text, const Options& options) const {
    const std::string name = options.amountName ? options.amountName : WinAmountTextName;
    return name.empty() ? nullptr : text.Find(name);
}

Routine AWinCelebrationStrategy::ShowText(SceneObject& text, Vec3 scale) {
    text.Place.scale = {0, 0};
    text.SetActive(true);
    return TweenLocalScale(text, TextEffectScaleDuration, {0, 0}, {scale.x, scale.y}, SlotEaseType::Linear);
}

void AWinCelebrationStrategy::HideText(Handle<SceneObject> text) {
    const auto shrink = [](Handle<SceneObject> text, float seconds, Objects shown) -> Routine {
        co_await TweenLocalScale(*text, seconds, text->Place.scale, {0, 0}, SlotEaseType::Linear);
        for (const auto& object : shown) ZodaDerira2::Destroy(RefTo(object.Get()));
    };
    // The game runs this routine, because the stage may end before the text has shrunk.
    Game().StartRoutine(shrink(text, TextEffectScaleDuration, std::exchange(_texts, {})));
}

} // namespace ZodaDerira2::Strategies
