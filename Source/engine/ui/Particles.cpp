#include "engine/ui/Particles.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Qz::Engine {

QZ_COMPONENT(Particles, Graphic, _picture, _glow, _rate, _bursts, _seconds, _isLooping, _playsAtOnce, _emits, _most,
             _life, _size, _speedX, _speedY, _turn, _spin, _gravity, _fade, _staysBehind, _isUnscaled, _seed)

static constexpr int32_t cMax = 10'000; // maximum number of particles, even if `_most` is higher

static Vec3 TransformDirection(const Matrix& matrix, Vec3 v) { return (matrix * Vec4{v.x, v.y, v.z, 0}).Xyz(); }
static Vec3 TransformPoint(const Matrix& matrix, Vec3 point) {
    return (matrix * Vec4{point.x, point.y, point.z, 1}).Xyz();
}
static float ScaleOf(const Matrix& matrix) { return std::sqrt(Dot(matrix.x.Xyz(), matrix.x.Xyz())); }

void Particles::Enabled() {
    _hasArea = false;
    if (_playsAtOnce) Play();
}

void Particles::Disabled() {
    Stop();
    Living.clear();
}

void Particles::Play() {
    if (_isPlaying || !IsActive()) return;
    _isPlaying = true;
    _time = _due = 0;
    // The seed depends on the position and on the number of calls of Play. So neighbouring effects differ, but tests
    // are reproducible.
    const Vec3 at = Owner().WorldPosition();
    const float ownSeed = at.x + at.y * 97 + static_cast<float>(++_playCount) * 9973;
    _random = Core::LCGRandom(Core::LCGRandom::CreateSeed(_seed ? _seed : static_cast<int64_t>(ownSeed)));
}

void Particles::Animate() {
    const float seconds = _isUnscaled ? GetWorld().RealFrameSeconds() : GetWorld().FrameSeconds();
    const float fall = _gravity * _scale * (_staysBehind ? ScaleOf(Owner().ToWorld()) : 1) * seconds;
    for (Particle& each : Living) {
        each.age += seconds;
        each.velocity.y -= fall;
        each.position = each.position + each.velocity * seconds;
        each.turn += each.spin * seconds;
    }
    std::erase_if(Living, [](const Particle& each) { return each.age >= each.life; });
    if (_isPlaying) EmitDuring(seconds);
}

void Particles::EmitDuring(float seconds) {
    const float cycle = std::max(_seconds, 0.01f);
    while (_isPlaying && seconds > 0) {
        const bool isCycleOver = _time + seconds >= cycle;
        const float end = isCycleOver ? cycle : _time + seconds;
        _due += _rate * (end - _time);
        for (const Vec2 burst : _bursts)
            if (burst.x >= _time && (burst.x < end || isCycleOver)) _due += burst.y;
        seconds = isCycleOver ? seconds - (end - _time) : 0;
        _time = isCycleOver ? 0 : end;
        _isPlaying = _isLooping || !isCycleOver;
    }
    const float whole = std::floor(std::max(0.0f, std::min(static_cast<float>(cMax), _due + 1e-3f)));
    _due -= whole;
    if (_emits) Emit(static_cast<int32_t>(whole));
}

void Particles::Emit(int32_t count) {
    // An object that has just become active may not have been laid out yet.
    if (count > 0 && !std::exchange(_hasArea, true) && Owner().Area.size == Vec2()) LayOutNow(Owner());
    const Matrix space = _staysBehind ? Owner().ToWorld() : Matrix();
    const float scale = _scale * ScaleOf(space);
    const Rect& area = Owner().Area;
    for (; count > 0 && std::ssize(Living) < std::min(_most, cMax); --count) {
        Particle& made = Living.emplace_back();
        made.position.x = RandomIn({area.min.x, area.min.x + area.size.x});
        made.position.y = RandomIn({area.min.y, area.min.y + area.size.y});
        made.velocity.x = RandomIn(_speedX) * _scale;
        made.velocity.y = RandomIn(_speedY) * _scale;
        made.position = TransformPoint(space, made.position);
        made.velocity = TransformDirection(space, made.velocity);
        made.life = RandomIn(_life);
        made.size = RandomIn(_size) * scale;
        made.turn = RandomIn(_turn);
        made.spin = RandomIn(_spin);
        made.color = _color;
    }
}

Vec3 Particles::FromWorld(Vec3 point) const {
    if (_staysBehind) return point;
    const std::optional<Matrix> toOwn = Owner().ToWorld().Inverse();
    return toOwn ? TransformPoint(*toOwn, point) : Vec3(); // an object with a scale of 0 shows no particles
}

void Particles::Draw(Painter& painter) {
    if (Living.empty()) return;
    const std::optional<Matrix> fromWorld = _staysBehind ? Owner().ToWorld().Inverse() : Matrix();
    const Ref<Picture> picture = _picture.empty() ? nullptr : painter.screen.Files.TryPicture(_picture);
    if (!fromWorld || (!picture && !_picture.empty())) return;
    const Matrix toClip = Owner().ToClip * *fromWorld;
    Quad quad{.glow = _glow, .kind = picture ? Quad::Picture : Quad::Box};
    Vec2 shape{1, 1}; // the size of a particle whose longer side is 1
    if (picture) {
        shape = picture->Size() * (1 / std::max(picture->Size().x, picture->Size().y));
        float largest = 0;
        for (const Particle& each : Living) largest = std::max(largest, each.size);
        quad.source = picture->PlaceOn(painter.batch->GetAtlas(), largest * shape.x / picture->Size().x *
                                                                      PixelsPerUnit(toClip, painter.screen.Size));
    }
    for (const Particle& each : Living) {
        if (each.age >= each.life) continue;
        const float turn = each.turn * 0.0174532925f, cos = std::cos(turn), sin = std::sin(turn);
        const float side = each.isMirrored ? -1.0f : 1.0f;
        const Matrix placed{{cos * side, sin, 0, 0},
                            {-sin * side, cos, 0, 0},
                            {0, 0, 0, 0},
                            {each.position.x, each.position.y, each.position.z, 1}};
        const float left = 1 - each.age / each.life;
        quad.area = {shape * (each.size * -0.5f), shape * each.size};
        if (!picture) {
            quad.radius = each.size / 2;
            quad.softness = each.size / 4;
        }
        quad.top = quad.bottom = Shade(each.color);
        quad.alpha = painter.alpha * (left < _fade ? left / _fade : 1);
        painter.batch->Add(toClip * placed, quad);
    }
}

} // namespace Qz::Engine
