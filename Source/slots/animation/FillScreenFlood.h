#pragma once
// Floods the screen with many small pieces, which pop up one after the other and shrink away again.
//
//     "Flood": {"Type": "FillScreenFlood", "Tags": {"ScaleAssets": ["Leaves", "Petals"]}}     their children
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
        Vec2 scale; // before the first flood
        size_t index = 0;
        RoutineId moving = {};
    };
    Routine Init();
    Routine Show();
    Routine Hide();
    void ListPieces();
    void Scale(Piece& piece, float seconds, Vec2 to, SlotEaseType ease);
    void Prepare();

    std::vector<Handle<SceneObject>> ScaleAssets;
    float ShowDuration = 0.4f, HideDuration = 0.25f; // seconds for each piece
    bool AutoRemoveOnComplete = true;                // if false, Hide prepares the next Show, without an Init
    std::vector<Piece> _pieces;
    bool _isReady = false;
};

} // namespace ZodaDerira2::Strategies
