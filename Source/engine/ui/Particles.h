#pragma once
// A particle effect, such as sparks, confetti or coins.
//
//     {"type": "Particles", "_picture": "effects/star", "_glow": 1, "_rate": 0, "_bursts": [[0, 24]], "_seconds": 0.5,
//      "_isLooping": false, "_life": [0.5, 0.9], "_size": [16, 40], "_speedX": [-300, 300], "_speedY": [100, 500],
//      "_gravity": 900}
//
//     sparks.Emit(5);                                                    // in addition to `_rate` and `_bursts`
//     for (Particle& each : sparks.Living) each.velocity.x *= 0.9f;      // in LateUpdate, when all have moved
//
// Particles start at random points of their object's rectangle. Their coordinates are in the object's local space, or
// in world space if `_staysBehind` is set, as for a trail. A Vec2 such as `_life` is a range, from which each new
// particle gets a random value.
#include "core/random/LCGRandom.h"
#include "engine/animation/IParticles.h"
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

struct Particle {
    Vec3 position, velocity;  // in units, and units per second
    float age = 0, life = 1;  // in seconds; the particle disappears when its age reaches `life`
    float size = 0;           // length of the longer side
    float turn = 0, spin = 0; // in degrees, and degrees per second
    Color color;
    bool isMirrored = false; // mirrors the particle horizontally, after its rotation
    Vec4 note;               // custom data for the code that moves the particle
};

class Particles final : public Graphic, public IParticles {
public:
    static void Describe(DescriptionOf<Particles>& type);
    Particles() { _takesTaps = false; }

    std::string _picture; // name below Data/pictures; empty for a soft disc
    float _glow = 0;      // 0 for normal blending, 1 for additive blending

    float _rate = 10;          // number of new particles per second
    std::vector<Vec2> _bursts; // times in seconds, and numbers of additional particles
    float _seconds = 1;        // length of a cycle, after which the effect stops, or restarts if it is looping
    bool _isLooping = true;
    bool _playsAtOnce = true; // plays each time the object becomes active
    bool _emits = true;       // if false, time passes, but no new particles appear
    int32_t _most = 1000;     // maximum number of particles at the same time

    Vec2 _life{1, 1}, _size{20, 20}, _speedX, _speedY, _turn, _spin;
    float _gravity = 0; // units per second squared
    float _fade = 0.3f; // final fraction of a particle's life, during which it fades out
    bool _staysBehind = false;
    bool _isUnscaled = false; // particles also move while game time is paused
    uint32_t _seed = 0;       // for a reproducible effect; 0 for a different one each time

    std::vector<Particle> Living;

    void Emit(int32_t count);
    Vec3 FromWorld(Vec3 point) const; // converts a point from world space to the particles' space

    bool IsPlaying() const override { return _isPlaying; } // whether new particles still appear
    void Play() override;                                  // does nothing if the effect is already playing
    void Stop() override { _isPlaying = false; }
    void SetScale(float scale) override { _scale = scale; } // only affects new particles

    void Draw(Painter& painter) override;
    void Enabled() override;
    void Disabled() override;
    void Animate() override;

private:
    void EmitDuring(float seconds);
    float RandomIn(Vec2 range) { return Lerp(range.x, range.y, _random.Float()); }

    bool _isPlaying = false;
    bool _hasArea = false; // whether the object has been laid out since it became active
    float _time = 0;       // seconds since the current cycle began
    float _due = 0;        // number of particles that are due; may be fractional
    float _scale = 1;
    int32_t _playCount = 0;
    Core::LCGRandom _random{1};
};

} // namespace Qz::Engine
