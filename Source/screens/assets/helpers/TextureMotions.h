#pragma once
// Components that move the texture of the Solid on the same object.
//
//     {"type": "Solid", "_mesh": "Board", "_material": {"_MainTex": "effects/water"}},
//     {"type": "UVScrollControl", "uvScrollSpeed": [0.1, 0]},            // flows, in step with other UVScrollControls
//     {"type": "FX_UV_Scroll", "scrollSpeed": [0.1, 0]}                  // flows on from the texture's current offset
//     {"type": "AnimateFlipBook", "_columns": 4, "_rows": 2, "_playOnce": true}    // one picture of a sheet after another
#include "screens/EngineNames.h"
#include "screens/binding/EventList.h"

namespace Brackwen::Client {

// Speeds are in textures per second. When a UVScrollControl is disabled, it puts the texture back; the others leave it
// where it is.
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
    Vec4 _before;
};

class AnimatedUVs final : public Component {
public:
    static void Describe(DescriptionOf<AnimatedUVs>& type);
    Vec2 uvAnimationRate{1, 0};
    void LateUpdate() override;
};

class FX_UV_Scroll final : public Component {
public:
    static void Describe(DescriptionOf<FX_UV_Scroll>& type);
    Vec2 scrollSpeed;
    float tilesX = 1, tilesY = 1;
    bool setTextureScale = false; // shows only one of `tilesX` by `tilesY` tiles

    void Created() override;
    void Update() override;
};

// Shows a sheet's pictures from the upper left, row by row.
class AnimateFlipBook final : public Component {
public:
    static void Describe(DescriptionOf<AnimateFlipBook>& type);
    int32_t _columns = 2, _rows = 2;
    Vec2 _scale{1, 1}, _offset, _buffer; // how far each picture is enlarged, shifted and cropped
    float _framesPerSecond = 10;
    bool _playOnce = false, _disableUponCompletion = false, _playOnEnable = true;
    EventList<> Completed; // raised after the last picture, if it plays only once

    void Created() override;
    void Enabled() override;
    void Play();

private:
    Vec2 PictureSize() const; // as a fraction of the sheet
    Routine ShowAll();
    void ShowFrame(int32_t frame);

    RoutineId _playing;
};

} // namespace Brackwen::Client
