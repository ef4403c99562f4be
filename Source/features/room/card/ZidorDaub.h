#pragma once
// The mark on a daubed space. It is placed with an animation, and looks different as part of a bingo.
//
//     {"type": "ZidorDaub", "_placeDirector": "Place:TimelinePlayer", "_nonUserPlaceDirector": "Stamp:TimelinePlayer",
//      "_zidorDirector": "Cheer:TimelinePlayer", "_normalDaub": "Body", "_zidorDaub": "Ring", "_jackpotDaub": "Gold"}
//
// The placement timeline calls "Signal_Daub_Placed" when the daub is on its space. Without this call, the daub counts
// as placed when the timeline ends.
//
// Some powerups create travelling daubs. These daubs turn towards their target and jump from space to space.
#include "game/zidor/round/ZidorSim.h"
#include "screens/ui/scene/Playables.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using Sim::ZidorSim;
using Vintrel::Sim::ZidorSim::AnimData;
using Vintrel::Sim::ZidorSim::GridStep;

class ZidorDaub : public Component {
public:
    static void Describe(DescriptionOf<ZidorDaub>& type);

    // The Cross and Stay directors are for travelling daubs. Cross directors play if the daub jumps diagonally, Stay
    // directors if it doesn't move.
    Handle<TimelinePlayer> _placeDirector, _placeCrossDirector, _placeStayDirector;
    Handle<TimelinePlayer> _nonUserPlaceDirector, _nonUserPlaceCrossDirector, _nonUserPlaceStayDirector;
    Handle<TimelinePlayer> _nonUserPlaceDirector_SingleRoom;
    Handle<TimelinePlayer> _zidorDirector, _orbDisappearDirector;
    Handle<SceneObject> _normalDaub, _normalDaubChip, _zidorDaub, _jackpotDaub;

    // The placement animations complete when the daub is on its space. If the player daubed the space, the daub is
    // hidden for `firstDaubDelay` first.
    Routine PlayPlaceAnimation(bool isUserDaub, TimeSpan firstDaubDelay, bool isCross, bool isStay);
    virtual Routine PlayOmetPlaceAnimation(bool isUserDaub, TimeSpan firstDaubDelay, AnimData animData);
    virtual Routine PlayGongPlaceAnimation(bool, TimeSpan, AnimData) { co_return; }

    void SetIsPartOfZidor(bool isPart) { Show(isPart ? Look::Zidor : Look::Normal); }
    void SetIsPartOfJackpot(bool isPart) { Show(isPart ? Look::Jackpot : Look::Normal); }
    void SetSingle() { Show(Look::Single); } // leaves the item under the daub visible
    void PlayZidorAnimation();
    void Signal_Daub_Placed() { _isPlaced = true; }

    // Returns the angle of a step between spaces, in degrees clockwise from straight up. Rows are counted downwards.
    static float GetRotateAngle(GridStep direction);
    static bool IsValidDirection(GridStep direction) { return direction != GridStep(); }
    static bool IsCross(GridStep direction) { return direction.x != 0 && direction.y != 0; }

protected:
    bool IsPlaced() const noexcept { return _isPlaced; }
    virtual Routine Jump(bool isUserDaub, TimeSpan firstDaubDelay, bool isCross, bool isStay) {
        return PlayPlaceAnimation(isUserDaub, firstDaubDelay, isCross, isStay);
    }
    TimelinePlayer* PlaceDirectorFor(bool isUserDaub, bool isCross, bool isStay) const;
    void RotateToTargetDirection(GridStep direction, float animTime, int32_t fullCycleTime);
    void RotateTo(GridStep direction, const AnimData& animData);
    Routine FinishJumpAnim() { return PlayTimelineUntilEnd(_orbDisappearDirector); }
    virtual bool IsInSingleRoom() const; // whether items are hidden under the spaces

private:
    enum class Look { Normal, Zidor, Jackpot, Single };
    void Show(Look look);
    void HideFor(TimeSpan delay);

    Ref<ISimulationProvider<ZidorSim>> _zidorSimProvider;
    Look _look = Look::Normal;
    bool _isHidden = false, _isPlaced = false;
};

// A daub that continues to travel after its first stop. It counts as placed at the first stop, and nothing waits for
// the remaining jumps.
class ZidorDaub_OmetOrb final : public ZidorDaub {
public:
    static void Describe(DescriptionOf<ZidorDaub_OmetOrb>& type);
    Routine PlayOmetPlaceAnimation(bool isUserDaub, TimeSpan firstDaubDelay, AnimData animData) override;

protected:
    Routine Jump(bool isUserDaub, TimeSpan firstDaubDelay, bool isCross, bool isStay) override;
    bool IsInSingleRoom() const override { return false; } // the placement animation is the same in all rooms
};

// A daub with several orbs that fly off in different directions. Each orb has its own tracks in the timeline.
class ZidorDaub_GongOrb final : public ZidorDaub {
public:
    static void Describe(DescriptionOf<ZidorDaub_GongOrb>& type);
    std::vector<Handle<SceneObject>> _orbs;
    Routine PlayGongPlaceAnimation(bool isUserDaub, TimeSpan firstDaubDelay, AnimData animData) override;
};

} // namespace Brackwen::Client
