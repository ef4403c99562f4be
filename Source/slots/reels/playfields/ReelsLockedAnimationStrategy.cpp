#include "slots/reels/playfields/ReelsLockedAnimationStrategy.h"

#include "engine/ui/Image.h"
#include "slots/model/PlainModels.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReelsLockedAnimationStrategy, AMultiSlotsReelsLockedStrategy,
            (ReelLockOverlayList, DynamicReelOverlayParent, BundleName, StaticReelEffectPaths, DynamicReelEffectPaths,
             DynamicSpriteNameExtention, StackedSymbolNameToIndex, EffectIndexToReelSetAudioCue, ReelYPos,
             TweenObjectZDepth, TweenObjectDuration, InitialTweenDelay, StaticOverlayDisplayDelay, BeginTweenDelay),
            ())

Routine ReelsLockedAnimationStrategy::Init(Reels reels) {
    _reels = std::move(reels);
    DestroyOverlays();
    co_await NextFrame();
}

Routine ReelsLockedAnimationStrategy::OnStartSpin() {
    _receivers.Clear();
    DestroyOverlays();
    co_await NextFrame();
}

Routine ReelsLockedAnimationStrategy::OnStopSpin() {
    for (const auto& overlay : _overlays)
        if (overlay) overlay->SetActive(false);
    co_await NextFrame();
}

void ReelsLockedAnimationStrategy::DestroyOverlays() {
    for (const auto& overlay : std::exchange(_overlays, {}))
        if (overlay) GetWorld().Destroy(*overlay);
}

// Returns the picture of the symbol with the given index. Every cell contains the art of all symbols.
static Ref<Picture> PictureOf(const SlotSymbolStrategy& symbol, int32_t index) {
    const SceneObject* art = symbol.SlotSymbolObject->Find(symbol.GetSymbolName(index));
    auto* image = art ? art->Get<Image>() : nullptr;
    return image ? image->GetPicture() : nullptr;
}

Routine ReelsLockedAnimationStrategy::OnReelStop(Handle<SlotReelStrategy> reel) {
    const int32_t index = reel->ReelIndex;
    if (const auto symbol = RegisterFlight(index); symbol && !reel->SlotSymbolStrategies.empty())
        if (const auto picture = PictureOf(*reel->SlotSymbolStrategies.front(), *symbol))
            co_await Fly({index, _receivers.At(index), picture, EffectIndexOf(*reel)});
    co_await NextFrame();
}

bool ReelsLockedAnimationStrategy::IsPartOfFlight(int32_t reel) const {
    return std::ranges::any_of(_receivers, [&](const auto& flight) {
        return flight.first == reel || std::ranges::find(flight.second, reel) != flight.second.end();
    });
}

std::optional<int32_t> ReelsLockedAnimationStrategy::RegisterFlight(int32_t reel) {
    const auto model = Game().Models.Get<SymbolTransferModelStrategy>();
    const NumberRows locks = model ? model->ColumnLocks : NumberRows();
    const auto isLocked = [&](int32_t i) {
        return i >= 0 && i < std::ssize(locks) && !locks[static_cast<size_t>(i)].empty();
    };
    if (!isLocked(reel) || IsPartOfFlight(reel)) return std::nullopt;
    std::vector<int32_t>& receivers = _receivers[reel];
    const auto* playfields = MultiSlotsReelSetUtilityStrategy.Get();
    const int32_t reelsPerPlayfield = playfields ? playfields->TotalReelsPerReelSet() : 0;
    for (int32_t distance = 1; playfields && distance < playfields->TotalReelSets(); ++distance)
        if (const int32_t other = reel + distance * reelsPerPlayfield; isLocked(other)) receivers.push_back(other);
    const bool isInLastPlayfield = reel >= std::ssize(_reels) - reelsPerPlayfield;
    return isInLastPlayfield ? std::nullopt : std::optional(locks[static_cast<size_t>(reel)][0]);
}

size_t ReelsLockedAnimationStrategy::EffectIndexOf(const SlotReelStrategy& reel) const {
    const std::string name =
        reel.SlotSymbolStrategies.size() > 1 ? reel.SlotSymbolStrategies[1]->CurrentSymbolName : "";
    const auto found = std::ranges::find_if(
        StackedSymbolNameToIndex, [&](const std::string& part) { return name.find(part) != std::string::npos; });
    return found == StackedSymbolNameToIndex.end() ? 0 : static_cast<size_t>(found - StackedSymbolNameToIndex.begin());
}

Routine ReelsLockedAnimationStrategy::Fly(Flight flight) {
    Ref<SceneObject> made;
    co_await MakeOverlay(DynamicReelEffectPaths.at(flight.effectIndex), DynamicReelOverlayParent, flight.picture, made);
    const Handle<SceneObject> flying = made.Get();
    if (!flying) co_return;
    flying->SetActive(false);
    flying->SetWorldPosition(TargetOn(flight.reel));
    co_await CoverReel(flight.reel, flight);

    flying->SetActive(true);
    PlayCue(flight, flight.reel);
    co_await TimeSpan::FromSeconds(InitialTweenDelay);
    for (const int32_t receiver : flight.receivers) {
        const Vec3 from = LocalPosition(*flying);
        flying->SetWorldPosition(TargetOn(receiver));
        co_await TweenLocalPosition(*flying, TweenObjectDuration, from, LocalPosition(*flying), SlotEaseType::Linear);
        PlayCue(flight, receiver);
        co_await TimeSpan::FromSeconds(StaticOverlayDisplayDelay);
        co_await CoverReel(receiver, flight);
        co_await TimeSpan::FromSeconds(BeginTweenDelay);
    }
    if (flying) flying->SetActive(false);
}

Routine ReelsLockedAnimationStrategy::MakeOverlay(std::string path, Handle<SceneObject> parent, Ref<Picture> picture,
                                                  Ref<SceneObject>& made) {
    co_await BuildSceneObject(*this, BundleName, std::move(path), made, {.parent = parent.Get()});
    if (!made) co_return;
    _overlays.emplace_back(made.Get());
    for (Image* image : made->GetAllBelow<Image>())
        if (image->Owner().Name.find(DynamicSpriteNameExtention) != std::string::npos) image->SetPicture(picture);
}

Routine ReelsLockedAnimationStrategy::CoverReel(int32_t reel, const Flight& flight) {
    const Handle<SceneObject> parent = ReelLockOverlayList->SceneObjects.at(static_cast<size_t>(reel));
    Ref<SceneObject> cover;
    co_await MakeOverlay(StaticReelEffectPaths.at(flight.effectIndex), parent, flight.picture, cover);
    if (cover) SetLayer(*cover, parent->Layer);
}

Vec3 ReelsLockedAnimationStrategy::TargetOn(int32_t reel) const {
    const auto at = static_cast<size_t>(reel);
    const SlotReelStrategy& target = *_reels.at(at);
    const auto* third = target.GetSlotSymbol(2);
    const float height = at < ReelYPos.size() ? static_cast<float>(ReelYPos[at])
                         : third              ? third->WorldPosition().y
                                              : target.CenterPosition.y;
    return {target.CenterPosition.x, height, TweenObjectZDepth};
}

void ReelsLockedAnimationStrategy::PlayCue(const Flight& flight, int32_t reel) const {
    if (flight.effectIndex >= EffectIndexToReelSetAudioCue.size()) return;
    const auto sounds = Split(EffectIndexToReelSetAudioCue[flight.effectIndex], ',');
    const auto* playfields = MultiSlotsReelSetUtilityStrategy.Get();
    const auto playfield = static_cast<size_t>(playfields ? playfields->GetPlayfieldIndexFromReelIndex(reel) : 0);
    if (playfield < sounds.size()) PlaySound(std::string(sounds[playfield]));
}

} // namespace ZodaDerira2::Strategies
