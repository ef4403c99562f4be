#pragma once
// Fills the screen with many small pieces that pop up one after the other and later shrink away.
//
//     "Flood": {"Type": "FillScreenFlood", "Tags": {"ScaleAssets": ["Leaves", "Petals"]}}    their children are pieces
//     "wait Flood Init", "wait Flood Show", "wait Flood Hide"
#include "slots/scene/SlotEaseType.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class FillScreenFlood final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<FillScreenFlood>& type);

private:
    struct Piece {
        Handle<SceneObject> object;
        Vec2 scale; // original scale
        size_t index = 0;
        RoutineId moving = {};
    };
    Routine Init();
    Routine Show();
    Routine Hide();
    void ListPieces();
    void Scale(Piece& piece, float seconds, Vec2 to, SlotEaseType ease);
    void PrepareShow();

    std::vector<Handle<SceneObject>> ScaleAssets;
    float ShowDuration = 0.4f, HideDuration = 0.25f; // seconds per piece
    bool AutoRemoveOnComplete = true;                // if false, Show can be called again after Hide without Init
    std::vector<Piece> _pieces;
    bool _isReady = false;
};

} // namespace ZodaDerira2::Strategies
