#include "slots/bonus/jackpots/ProgressiveReelEffectStrategy.h"

#include "slots/effects/RendererGroups.h"
#include "slots/scene/SceneObjects.h"

#include <cmath>

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ProgressiveReelEffectStrategy, AViewStrategy,
            (ReelSet, EffectBundleName, EffectPathName, EffectZOffset, SymbolVert, SymbolHoriz, LeftOffset, RightOffset,
             TopOffset, BotOffset),
            (Init, ShowEffect, HideEffect, showEffectExternal))

static void ShowOutline(SceneObject* outline, bool isShown) {
    if (!outline) return;
    outline->SetActive(isShown);
    if (isShown)
        for (auto* animator : outline->GetAllBelow<Animator>()) PlayAnimation(animator, "On");
}

void ProgressiveReelEffectStrategy::OnProgressiveTierChanged(const Value& data) {
    if (!data.Is<std::vector<Value>>()) return;
    const auto& values = data.As<std::vector<Value>>();
    if (values.size() == 4 && values[0].Is<int32_t>() && values[1].Is<int32_t>() && values[2].Is<Color>() &&
        values[3].Is<bool>())
        ShowLevel(values[0].As<int32_t>(), values[1].As<int32_t>(), values[2].As<Color>(), values[3].As<bool>());
}

void ProgressiveReelEffectStrategy::ShowLevel(int32_t level, int32_t reels, Color color, bool isShown) {
    _level = level;
    for (const Outline& outline : _outlines) ShowOutline(outline.root.Get(), outline.level == level);
    if (std::ranges::find(_outlines, level, &Outline::level) == _outlines.end())
        StartRoutine(BuildOutline(level, reels, color, isShown));
}

Routine ProgressiveReelEffectStrategy::ShowAll(bool isShown) {
    for (const Outline& outline : _outlines) ShowOutline(outline.root.Get(), isShown);
    co_await NextFrame();
}

Routine ProgressiveReelEffectStrategy::BuildOutline(int32_t level, int32_t reels, Color color, bool isShown) {
    if (!_lineTemplate) co_await Game().GetAsset(EffectBundleName, EffectPathName, _lineTemplate);
    if (!_lineTemplate || std::ranges::find(_outlines, level, &Outline::level) != _outlines.end()) co_return;
    const Ref<SceneObject> root = New<SceneObject>();
    root->Name = "ReelEffectLevel-" + std::to_string(level);
    root->SetParent(&Owner());
    _outlines.push_back({level, root.Get()});
    DrawReels(*root, reels, level);
    for (auto* control : root->GetAllBelow<MultiObjectColorControl>()) control->SetColorPicker(color);
    ShowOutline(root.Get(), isShown && level == _level); // the bet may have changed while the template was loading
}

// Draws a vertical line at the outer side of the first and the last reel, and a horizontal line above and below each
// reel. Connects the horizontal lines of neighbouring reels if there is a gap or a difference in height between them.
void ProgressiveReelEffectStrategy::DrawReels(SceneObject& root, int32_t reels, int32_t level) const {
    const auto offset = [level](const std::vector<float>& offsets) {
        return level >= 1 && level <= std::ssize(offsets) ? offsets[static_cast<size_t>(level - 1)] : 0;
    };
    const float left = offset(LeftOffset), right = offset(RightOffset);
    const float halfWidth = SymbolHoriz / 2, halfHeight = SymbolVert / 2;
    std::vector<Vec3> above, below;
    for (int32_t i = 0; i < std::min(reels, static_cast<int32_t>(ReelSet->SlotReelStrategies.size())); ++i) {
        const SlotReelStrategy& reel = *ReelSet->SlotReelStrategies[static_cast<size_t>(i)];
        const bool isFirst = i == 0, isLast = i == reels - 1 && !isFirst;
        const float width = SymbolHoriz + (isFirst ? -2 * left : isLast ? 2 * right : 0);
        for (int32_t row = 0; row < reel.VisibleRows(); ++row) {
            const SlotSymbolStrategy* symbol = reel.GetSlotSymbol(row);
            if (!symbol) continue;
            Vec3 at = symbol->WorldPosition();
            at.z += EffectZOffset;
            if (isFirst) DrawLine(root, {at.x - halfWidth + left, at.y, at.z}, SymbolVert, true);
            if (isLast) DrawLine(root, {at.x + halfWidth + right, at.y, at.z}, SymbolVert, true);
            if (row == 0)
                above.push_back({at.x, at.y + halfHeight + offset(TopOffset), at.z});
            else if (row == reel.VisibleRows() - 1)
                below.push_back({at.x, at.y - halfHeight + offset(BotOffset), at.z});
            else
                continue;
            DrawLine(root, row == 0 ? above.back() : below.back(), width);
        }
    }
    DrawGaps(root, above);
    DrawGaps(root, below);
}

void ProgressiveReelEffectStrategy::DrawGaps(SceneObject& root, const std::vector<Vec3>& edge) const {
    static constexpr float cStep = 10; // smaller differences in height are ignored
    for (size_t i = 0; i + 1 < edge.size(); ++i) {
        const Vec3 from = edge[i] + Vec3{SymbolHoriz / 2, 0, 0}, to = edge[i + 1] - Vec3{SymbolHoriz / 2, 0, 0};
        const Vec3 middle = (from + to) * 0.5f;
        const float gap = to.x - from.x, height = std::abs(to.y - from.y);
        if (height <= cStep) {
            DrawLine(root, middle, gap);
            continue;
        }
        DrawLine(root, middle, height, true);
        DrawLine(root, {from.x + gap / 4, from.y, middle.z}, gap / 2);
        DrawLine(root, {to.x - gap / 4, to.y, middle.z}, gap / 2);
    }
}

void ProgressiveReelEffectStrategy::DrawLine(SceneObject& root, Vec3 middle, float length, bool isUpright) const {
    if (length == 0) return;
    const Ref<SceneObject> line = _lineTemplate->Instantiate(&root);
    line->SetWorldPosition(middle);
    line->Place.size.x *= std::abs(length);
    line->Place.turn.z = isUpright ? 90.f : 0;
}

} // namespace ZodaDerira2::Strategies
