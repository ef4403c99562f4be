#include "slots/wins/PaylineStrategy.h"

#include "runtime/text/Format.h"
#include "slots/effects/SortingLayer.h"
#include "slots/scene/SceneObjects.h"

#include <filesystem>

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(PaylineStrategy, AWinCyclerSubStrategy,
            (PaylineObject, SymbolDimensions, PaylineStartXOffset, PaylineEndXOffset, PaylineLineWidth,
             PaylineSpreadFactor, PaylineZDepth, PaylineMaskZDepth, PaylineLayerIndex, SortingLayer, OrderInLayer,
             PaylinePatternBundle, PaylinePatternAsset, PaylineMaskingBundle, PaylinePatternAssetsList),
            (LoadPaylineTextures, SwapColors))

void MultiSlotsPaylineStrategy::Describe(DescriptionOf<MultiSlotsPaylineStrategy>& type) {
    using Self = MultiSlotsPaylineStrategy;
    type.Base<PaylineStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, MultiSlotsReelSetUtilityStrategy, PaylineScaleFactor, LeftPlayfieldsForPaylineOffset,
            RightPlayfieldsForPaylineOffset, PaylineLeftEdgeOffset, PaylineRightEdgeOffset)
    type.Field("PaylineWidth", &Self::PaylineLineWidth);
    type.Field("PaylineMaskTweenStartPosition", &Self::_maskStart);
    type.Field("PaylineMaskTweenStopPosition", &Self::_maskEnd);
}

Routine PaylineStrategy::Init(SlotReels reels, float resolveSpeed, float waitTime) {
    co_await AWinCyclerSubStrategy::Init(std::move(reels), resolveSpeed, waitTime);
    RemoveLines();
    _paylines = FindPaylines();
    Ref<SceneObject> pattern;
    co_await Game().GetAsset(PaylinePatternBundle, PaylinePatternAsset, pattern);
    if (const Image* looks = pattern ? pattern->GetBelow<Image>() : nullptr)
        for (size_t line = 0; line < _paylines.Count(); ++line) BuildLine(line, *looks);
}

PaylineStrategy::LineLayout PaylineStrategy::LayoutOf(size_t line) const {
    return {.name = "PayLineRenderer+Line-" + std::to_string(line),
            .object = PaylineObject,
            .line = line,
            .lines = _paylines.Count(),
            .start = {-SymbolDimensions.x / 2 - PaylineStartXOffset, 0},
            .end = {SymbolDimensions.x / 2 + PaylineEndXOffset, 0}};
}

Paylines MultiSlotsPaylineStrategy::FindPaylines() {
    if (!MultiSlotsReelSetUtilityStrategy) return {};
    MultiSlotsReelSetUtilityStrategy->Init(static_cast<int32_t>(SlotReelStrategies.size()));
    return Paylines(Game(), *MultiSlotsReelSetUtilityStrategy);
}

PaylineStrategy::LineLayout MultiSlotsPaylineStrategy::LayoutOf(size_t line) const {
    const auto& playfields = *MultiSlotsReelSetUtilityStrategy;
    const auto index = static_cast<int32_t>(line);
    const int32_t playfield = playfields.ActivePlayfieldIndexFromPaylineIndex(index);
    const auto at = static_cast<size_t>(playfield);
    const auto& containers = playfields.PaylineContainerUtility;
    const int32_t singleIndex = playfields.GetSinglePaylineIndex(playfield, index);
    const auto edge = [&](const std::vector<int32_t>& shifted, const Vec3& offset) {
        return std::ranges::find(shifted, playfield) == shifted.end() ? Vec2() : Vec2{offset.x, offset.y};
    };
    const Vec2 half{SymbolDimensions.x * PaylineScaleFactor / 2, 0};
    return {.name = Format("PayLineRenderer+Game-{0}-Line-{1}", playfield, singleIndex),
            .object = playfields.SceneObjectContainerList->SceneObjects.at(at),
            .line = static_cast<size_t>(singleIndex),
            .lines = at < containers.size() ? containers[at]->PaylineList.size()
                                            : _paylines.Count() / static_cast<size_t>(playfields.TotalReelSets()),
            .start = edge(LeftPlayfieldsForPaylineOffset, PaylineLeftEdgeOffset) - half,
            .end = edge(RightPlayfieldsForPaylineOffset, PaylineRightEdgeOffset) + half,
            .playfield = playfield};
}

// Returns the vertical offset of a line, which keeps lines through the same symbols apart.
float PaylineStrategy::SpreadOf(const LineLayout& layout) const {
    size_t rows = 0;
    for (const auto& reel : SlotReelStrategies) rows = std::max(rows, reel->ReelBySymbolIndex.size());
    const size_t steps = rows == 0 ? 0 : layout.lines / rows;
    if (steps == 0) return 0;
    return PaylineSpreadFactor * (100.0f * static_cast<float>(layout.line % steps) / static_cast<float>(steps) - 50);
}

void PaylineStrategy::BuildLine(size_t line, const Image& looks) {
    const LineLayout& layout = _lines.emplace_back(Line{{}, LayoutOf(line)}).layout;
    std::vector<Vec2> points;
    for (const ReelRow& place : _paylines.PlacesOf({static_cast<int64_t>(line), 0, ~0u}))
        if (const auto* symbol = SymbolAt(place)) {
            const Vec3 middle = symbol->WorldPosition();
            points.push_back({middle.x, middle.y + SpreadOf(layout)});
        }
    if (points.empty() || !layout.object) return;
    points.insert(points.begin(), points.front() + layout.start);
    points.push_back(points.back() + layout.end);

    const auto object = New<SceneObject>();
    object->Name = layout.name;
    object->Layer = PaylineLayerIndex;
    object->SetActive(false);
    auto& shape = object->Add<MeshLineRenderer>();
    shape.CopyStyleFrom(looks);
    shape._takesTaps = false;
    shape._order = OrderIn(SortingLayer, OrderInLayer);
    for (const Vec2 point : points) shape.controlPoints.push_back({point.x, point.y});
    shape.lineWidth = PaylineLineWidth;
    object->SetParent(&GetWorld().Root()); // first placed in the world, because its points are world positions
    object->SetParent(layout.object.Get(), SIZE_MAX, Keep::WorldPlace);
    object->Place.depth = PaylineZDepth;
    DestroyWith(*this, *object);
    _lines.back().shape = &shape;
}

const PaylineStrategy::Line* PaylineStrategy::LineOf(const PaylineWin& win) const {
    if (win.line < 0 || win.line >= std::ssize(_lines)) return nullptr;
    const Line& line = _lines[static_cast<size_t>(win.line)];
    return line.shape ? &line : nullptr;
}

Routine PaylineStrategy::ShowOutcomes() {
    if (const auto model = Model<PaylineModelStrategy>())
        for (const PaylineWin& win : WinsOf(*model))
            if (const Line* line = LineOf(win)) line->shape->Owner().SetActive(true);
    co_await NextFrame();
}

void PaylineStrategy::HideLines() {
    for (const Line& line : _lines)
        if (line.shape) line.shape->Owner().SetActive(false);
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
void PaylineStrategy::RemoveLines() {
    for (const Line& line : std::exchange(_lines, {}))
        if (line.shape) GetWorld().Destroy(line.shape->Owner());
}
Routine PaylineStrategy::CleanUp() {
    RemoveLines();
    co_await NextFrame();
}

Routine PaylineStrategy::CyclePaylineOutcome(PaylineWin win) {
    const Line* found = LineOf(win);
    if (!found) co_return;
    const Line line = *found; // a copy, because the list may be replaced during the waits
    line.shape->Owner().SetActive(true);
    if (!_mask) co_await SweepMask(line.layout.object);
    co_await TimeSpan::FromSeconds(ResolveSpeed + WaitTime);
    if (line.shape) line.shape->Owner().SetActive(false);
}

// Creates the mask and moves it to its end position, where it stays. Only called for the first line.
Routine PaylineStrategy::SweepMask(Handle<SceneObject> parent) {
    const Vec3 start{_maskStart.x, _maskStart.y, PaylineMaskZDepth}, end{_maskEnd.x, _maskEnd.y, PaylineMaskZDepth};
    Ref<SceneObject> mask;
    co_await BuildSceneObject(*this, PaylineMaskingBundle, "Prefabs/Effects/PaylineMask", mask,
                              {.parent = parent.Get(), .offset = start});
    if (!mask) co_return;
    _mask = mask.Get();
    StartRoutine(TweenLocalPosition(*mask, ResolveSpeed + 0.01f, start, end, SlotEaseType::Linear));
}

Routine PaylineStrategy::LoadPaylineTextures() {
    _textures.Clear();
    for (const std::string& name : Words(PaylinePatternAssetsList)) {
        Ref<Picture> texture;
        co_await Game().GetAsset(PaylinePatternBundle, name, texture);
        if (texture) _textures.TryAdd(std::filesystem::path(name).stem().string(), texture);
    }
}

void PaylineStrategy::SwapColors(const Words& words) {
    const auto* texture = _textures.Find(Word(words, 0));
    if (!texture) return;
    const auto number = [&](size_t at, int64_t byDefault) {
        return TryParse<int64_t>(Word(words, at)).value_or(byDefault);
    };
    const int64_t first = number(1, 0), count = number(2, std::ssize(_lines)), playfield = number(3, 0);
    for (const auto& [shape, layout] : _lines) {
        const auto line = static_cast<int64_t>(layout.line);
        if (shape && layout.playfield == playfield && line >= first && line - first < count)
            shape->SetPicture(*texture);
    }
}

} // namespace ZodaDerira2::Strategies
