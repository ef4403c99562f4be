#pragma once
// Components that animate the texture of the Solid on the same object.
//
//     {"type": "Solid", "_mesh": "Board", "_material": {"_MainTex": "effects/water"}},
//     {"type": "UVScrollControl", "uvScrollSpeed": [0.1, 0]},            // scrolls in sync with other UVScrollControls
//     {"type": "FX_UV_Scroll", "scrollSpeed": [0.1, 0]}                  // scrolls from the texture's current offset
//     {"type": "AnimateFlipBook", "_columns": 4, "_rows": 2, "_playOnce": true}    // plays the pictures of a sheet
#include "screens/EngineNames.h"
#include "screens/binding/EventList.h"

namespace Brackwen::Client {

// Speeds are in textures per second. UVScrollControl restores the texture's tiling and offset when it is disabled. The
// other components don't.
class UVScrollControl final : public Component {
public:
    static void Describe(DescriptionOf<UVScrollControl>& type);
    Vec2 uvScrollSpeed{0.1f, 0.1f}, uvScrollOffset;
    bool setTiling = false;
    Vec2 tilingValue{1, 1};

    void Enabled() override;
    void LateUpdate() override;
    void Disabled() override;

private:
    Vec4 _original;
};

class AnimatedUVs final : public Component {
public:
    static void Describe(DescriptionOf<AnimatedUVs>& type);
    Vec2 uvAnimationRate{1, 0}, uvOffset;
    void LateUpdate() override;
};

class FX_UV_Scroll final : public Component {
public:
    static void Describe(DescriptionOf<FX_UV_Scroll>& type);
    Vec2 scrollSpeed;
    float tilesX = 1, tilesY = 1;
    bool setTextureScale = false; // shows a single tile from a grid of `tilesX` by `tilesY`

    void Created() override;
    void Update() override;
};

// Plays the pictures of a sprite sheet, row by row, from the upper left.
class AnimateFlipBook final : public Component {
public:
    static void Describe(DescriptionOf<AnimateFlipBook>& type);
    int32_t _columns = 2, _rows = 2;
    Vec2 _scale{1, 1}, _offset, _buffer; // how much each picture is enlarged, shifted and cropped
    float _framesPerSecond = 10;
    bool _playOnce = false, _disableUponCompletion = false, _playOnEnable = true;
    EventList<> Completed; // raised after the last picture if `_playOnce` is set

    void Created() override;
    void Enabled() override;
    void Play();

private:
    Vec2 PictureSize() const; // size of one picture as a fraction of the sheet
    Routine PlayFrames();
    void ShowFrame(int32_t frame);

    RoutineId _routine;
};

} // namespace Brackwen::Client
