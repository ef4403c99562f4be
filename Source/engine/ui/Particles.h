#pragma once
// Many small pictures that fly off and fade: sparks, confetti, coins.
//
//     {"type": "Particles", "_picture": "effects/star", "_glow": 1, "_rate": 0, "_bursts": [[0, 24]], "_seconds": 0.5,
//      "_isLooping": false, "_life": [0.5, 0.9], "_size": [16, 40], "_speedX": [-300, 300], "_speedY": [100, 500],
//      "_gravity": 900}
//
//     sparks.Emit(5);                                                    // in addition to `_rate` and `_bursts`
//     for (Particle& each : sparks.Living) each.velocity.x *= 0.9f;      // in LateUpdate, when all have moved
//
// Particles begin anywhere in the rectangle of their object. Their coordinates are in its space, or, with
// `_staysBehind`, as for a trail, in that of the world. Each range is from, to; a particle gets a random value in it
// when it begins.
#include "core/random/LCGRandom.h"
#include "engine/animation/IParticles.h"
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

struct Particle {
    Vec3 position, velocity;  // units, and units a second
    float age = 0, life = 1;  // seconds; at the end of its life it is gone
    float size = 0;           // the length of its longer side
    float turn = 0, spin = 0; // degrees, and degrees a second
    Color color;
    bool isMirrored = false; // mirrored after the turn: left becomes right
    Vec4 note;               // free for use by the code that moves the particle
};

class Particles final : public Graphic, public IParticles {
public:
    static void Describe(DescriptionOf<Particles>& type);
    Particles() { _takesTaps = false; }

    std::string _picture; // below Data/pictures; empty: a soft disc
    float _glow = 0;      // 1 adds its light to what is below

    float _rate = 10;          // how many begin per second
    std::vector<Vec2> _bursts; // seconds, and the number of additional particles that begin then
    float _seconds = 1;        // length of a round, after which it stops, or starts again if it is looping
    bool _isLooping = true;
    bool _playsAtOnce = true; // when its object appears
    bool _emits = true;       // false: none begins, but time passes
    int32_t _most = 1000;     // maximum at the same time

    Vec2 _life{1, 1}, _size{20, 20}, _speedX, _speedY, _turn, _spin;
    float _gravity = 0; // units a second, each second
    float _fade = 0.3f; // fraction of a particle's life, at its end, in which it fades out
    bool _staysBehind = false;
    bool _isUnscaled = false; // they fly on when the game's time stands still
    uint32_t _seed = 0;       // the same seed looks the same; 0: another one each time

    std::vector<Particle> Living;

    void Emit(int32_t count);
    Vec3 FromWorld(Vec3 point) const; // to the space of the particles

    bool IsPlaying() const override { return _isPlaying; } // whether more particles will begin
    void Play() override;                                  // does nothing while it plays
    void Stop() override { _isPlaying = false; }
    void SetScale(float scale) override { _scale = scale; } // only affects those that begin later

    void Draw(Painter& painter) override;
    void Enabled() override;
    void Disabled() override;
    void Animate() override;

private:
    void EmitDuring(float seconds);
    float Between(Vec2 range) { return Lerp(range.x, range.y, _random.Float()); }

    bool _isPlaying = false;
    bool _hasArea = false; // whether the object has been laid out since it appeared
    float _time = 0;       // seconds since the present round began
    float _due = 0;        // how many are due, but haven't begun yet
    float _scale = 1;
    int32_t _plays = 0;
    Core::LCGRandom _random{1};
};

} // namespace Qz::Engine
