#include "slots/wins/PaylineStrategy.h"

#include "slots/effects/SortingLayer.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(PaylineStrategy, AWinCyclerSubStrategy,
            (PaylineObject, SymbolDimensions, PaylineStartXOffset, PaylineEndXOffset, PaylineLineWidth,
             PaylineSpreadFactor, PaylineZDepth, PaylineMaskZDepth, PaylineLayerIndex, SortingLayer, OrderInLayer,
             PaylinePatternBundle, PaylinePatternAsset, PaylineMaskingBundle, PaylinePatternAssetsList),
            (LoadPaylineTextures, SwapColors))

Routine PaylineStrategy::Init(SlotReels reels, float resolveSpeed, float waitTime) {
    co_await AWinCyclerSubStrategy::Init(std::move(reels), resolveSpeed, waitTime);
    _paylines = Paylines(Game());
    Ref<SceneObject> pattern;
    co_await Game().GetAsset(PaylinePatternBundle, PaylinePatternAsset, pattern);
    const Image* looks = pattern ? pattern->GetBelow<Image>() : nullptr;
    if (looks && PaylineObject)
        for (size_t id = 0; _paylines.RowsOf(static_cast<int64_t>(id)); ++id) BuildLine(id, *looks);
}

// Lines that follow each other lie apart, so that one sees each of those that run through the same symbols.
float PaylineStrategy::SpreadOf(size_t id) const {
    size_t rows = 0;
    for (const auto& reel : SlotReelStrategies) rows = std::max(rows, reel->ReelBySymbolIndex.size());
    const size_t steps = rows == 0 ? 0 : _paylines.Count() / rows;
    if (steps == 0) return 0;
    return PaylineSpreadFactor * (100.0f * static_cast<float>(id % steps) / static_cast<float>(steps) - 50);
}

void PaylineStrategy::BuildLine(size_t id, const Image& looks) {
    const PaylineWin whole{static_cast<int64_t>(id), 0, ~0u};
    std::vector<Vec2> points;
    for (const ReelRow& place : _paylines.PlacesOf(whole))
        if (const auto* symbol = SymbolAt(place)) {
            const Vec3 middle = symbol->WorldPosition();
            points.push_back({middle.x, middle.y + SpreadOf(id)});
        }
    if (points.empty()) return _lines.push_back({});
    points.insert(points.begin(), points.front() - Vec2{SymbolDimensions.x / 2 + PaylineStartXOffset, 0});
    points.push_back(points.back() + Vec2{SymbolDimensions.x / 2 + PaylineEndXOffset, 0});

    const auto object = New<SceneObject>();
    object->Name = "PayLineRenderer+Line-" + std::to_string(id);
    object->Layer = PaylineLayerIndex;
    object->SetActive(false);
    auto& line = object->Add<MeshLineRenderer>();
    line.TakeLooksOf(looks);
    line._takesTaps = false;
    line._order = OrderIn(SortingLayer, OrderInLayer);
    line.controlPoints = std::move(points);
    line.lineWidth = PaylineLineWidth;
    object->SetParent(&GetWorld().Root()); // its points are places in the world
    object->SetParent(PaylineObject.Get(), SIZE_MAX, Keep::WorldPlace);
    object->Place.depth = PaylineZDepth;
    _lines.push_back(&line);
}

Routine PaylineStrategy::ShowOutcomes() {
    if (const auto lines = Model<PaylineModelStrategy>())
        for (const PaylineWin& win : WinsOf(*lines))
            if (auto* line = LineOf(win)) line->Owner().SetActive(true);
    co_await NextFrame();
}

MeshLineRenderer* PaylineStrategy::LineOf(const PaylineWin& win) const {
    return win.line >= 0 && win.line < std::ssize(_lines) ? _lines[static_cast<size_t>(win.line)].Get() : nullptr;
}

void PaylineStrategy::HideLines() {
    for (const auto& line : _lines)
        if (line) line->Owner().SetActive(false);
}
Routine PaylineStrategy::HideOutcomes() {
    HideLines();
    co_await NextFrame();
}
Routine PaylineStrategy::EndCycleOutcomes() {
    HideLines();
    if (_mask) _mask->SetActive(false);
    co_await NextFrame();
}
Routine PaylineStrategy::CleanUp() {
    for (const auto& line : _lines)
        if (line) GetWorld().Destroy(line->Owner());
    co_await NextFrame();
}

Routine PaylineStrategy::CyclePaylineOutcome(PaylineWin win) {
    const Handle<MeshLineRenderer> line = LineOf(win);
    if (!line) co_return;
    line->Owner().SetActive(true);
    if (!_mask) co_await SweepMask();
    co_await TimeSpan::FromSeconds(ResolveSpeed + WaitTime);
    if (line) line->Owner().SetActive(false);
}

// Once: it comes with the first line, and stays where it has gone.
Routine PaylineStrategy::SweepMask() {
    Ref<SceneObject> mask;
    co_await BuildSceneObject(Game(), PaylineMaskingBundle, "Prefabs/Effects/PaylineMask", mask,
                              {.parent = PaylineObject.Get(), .offset = {0, 0, PaylineMaskZDepth}});
    if (!mask) co_return;
    _mask = mask.Get();
    StartRoutine(TweenLocalPosition(*mask, ResolveSpeed + 0.01f, {0, 0, PaylineMaskZDepth},
                                    {2500, 0, PaylineMaskZDepth}, SlotEaseType::Linear));
}

Routine PaylineStrategy::LoadPaylineTextures() {
    _textures.Clear();
    for (const std::string& name : Words(PaylinePatternAssetsList)) {
        Ref<Picture> texture;
        co_await Game().GetAsset(PaylinePatternBundle, name, texture);
        if (texture) _textures.TryAdd(name, texture);
    }
}

void PaylineStrategy::SwapColors(const Words& words) {
    const auto* texture = _textures.Find(Word(words, 0));
    if (!texture) return;
    const int64_t first = Word<int64_t>(words, 1, 0), count = Word<int64_t>(words, 2, std::ssize(_lines));
    for (int64_t id = first; id < std::min(first + count, std::ssize(_lines)); ++id)
        if (auto* line = LineOf({id})) line->SetPicture(*texture);
}

} // namespace ZodaDerira2::Strategies
