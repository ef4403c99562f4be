#include "slots/animation/FillScreenFlood.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(FillScreenFlood, AViewStrategy, (ScaleAssets, ShowDuration, HideDuration, AutoRemoveOnComplete),
            (Init, Show, Hide))

static constexpr Vec2 cTiny{0.01f, 0.01f};

void FillScreenFlood::PrepareShow() {
    for (Piece& piece : _pieces) {
        StopRoutine(piece.moving);
        if (piece.object) piece.object->Place.scale = cTiny;
    }
    _isReady = true;
}

void FillScreenFlood::ListPieces() {
    const auto known = std::exchange(_pieces, {});
    for (const auto& root : ScaleAssets) {
        if (!root) continue;
        for (size_t i = 0; i < root->Children().size(); ++i) {
            SceneObject* child = root->Children()[i].Get();
            const auto existing = std::ranges::find(known, child, [](const Piece& p) { return p.object.Get(); });
            _pieces.push_back(existing != known.end() ? *existing : Piece{child, child->Place.scale, i});
        }
    }
}

Routine FillScreenFlood::Init() {
    ListPieces();
    for (const Piece& piece : _pieces) piece.object->SetActive(true);
    PrepareShow();
    co_await NextFrame();
}

void FillScreenFlood::Scale(Piece& piece, float seconds, Vec2 to, SlotEaseType ease) {
    StopRoutine(piece.moving);
    if (piece.object)
        piece.moving = StartRoutine(TweenLocalScale(*piece.object, seconds, piece.object->Place.scale, to, ease));
}

Routine FillScreenFlood::Show() {
    const bool isReady = std::exchange(_isReady, false);
    for (size_t i = 0; isReady && i < _pieces.size(); ++i) {
        if (i % 2 == 1) co_await NextFrame();
        if (i < _pieces.size()) Scale(_pieces[i], ShowDuration, _pieces[i].scale, SlotEaseType::BackOut);
    }
    co_await TimeSpan::FromSeconds(ShowDuration);
}

Routine FillScreenFlood::Hide() {
    if (_pieces.empty()) ListPieces(); // Init wasn't called, so the pieces have been visible from the start
    for (size_t i = 0; i < _pieces.size(); ++i) {
        if (_pieces[i].index % 2 == 0) co_await NextFrame();
        if (i < _pieces.size()) Scale(_pieces[i], HideDuration, {0, 0}, SlotEaseType::BackIn);
    }
    co_await TimeSpan::FromSeconds(HideDuration);
    if (!AutoRemoveOnComplete) PrepareShow();
}

} // namespace ZodaDerira2::Strategies
