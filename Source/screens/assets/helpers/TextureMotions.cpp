#include "screens/assets/helpers/TextureMotions.h"

#include "engine/space/Solid.h"
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace Brackwen::Client {

// The ignored fields aren't needed, because each Solid has a single texture and its own material.
QZ_COMPONENT_IGNORING(UVScrollControl, Component, (uvScrollSpeed, uvScrollOffset, setTiling, tilingValue),
                      "propertyName")
QZ_COMPONENT_IGNORING(AnimatedUVs, Component, (uvAnimationRate, uvOffset), "materialIndex", "textureName")
QZ_COMPONENT_IGNORING(FX_UV_Scroll, Component, (scrollSpeed, tilesX, tilesY, setTextureScale), "textureName")
QZ_COMPONENT_WITH_METHODS(AnimateFlipBook, Component,
                          (_columns, _rows, _scale, _offset, _buffer, _framesPerSecond, _playOnce,
                           _disableUponCompletion, _playOnEnable),
                          (Play), "_enableEvents", "_newMaterialInstance")

// Returns the tiling and offset of the texture on the same object, or null if there is none.
static Vec4* GetTextureTransform(const Component& component) {
    auto* solid = component.Owner().Get<Solid>();
    return solid ? &solid->_material._MainTex_ST : nullptr;
}

static void SetOffset(Vec4& texture, Vec2 offset) {
    texture.z = offset.x - std::floor(offset.x);
    texture.w = offset.y - std::floor(offset.y);
}

void UVScrollControl::Enabled() {
    if (const Vec4* texture = GetTextureTransform(*this)) _original = *texture;
}

void UVScrollControl::LateUpdate() {
    Vec4* texture = GetTextureTransform(*this);
    if (!texture) return;
    if (setTiling) {
        texture->x = tilingValue.x;
        texture->y = tilingValue.y;
    }
    SetOffset(*texture,
              uvScrollSpeed * static_cast<float>(GetWorld().GameTime.Elapsed().TotalSeconds()) + uvScrollOffset);
}

void UVScrollControl::Disabled() {
    if (Vec4* texture = GetTextureTransform(*this)) *texture = _original;
}

void AnimatedUVs::LateUpdate() {
    uvOffset = uvOffset + uvAnimationRate * GetWorld().FrameSeconds();
    if (Vec4* texture = GetTextureTransform(*this)) SetOffset(*texture, uvOffset);
}

void FX_UV_Scroll::Created() {
    Vec4* texture = GetTextureTransform(*this);
    if (texture && setTextureScale) {
        texture->x = 1 / tilesX;
        texture->y = 1 / tilesY;
    }
}

void FX_UV_Scroll::Update() {
    if (Vec4* texture = GetTextureTransform(*this))
        SetOffset(*texture, Vec2{texture->z, texture->w} + scrollSpeed * GetWorld().FrameSeconds());
}

// Shows a single picture instead of the whole sheet until the animation plays.
void AnimateFlipBook::Created() {
    if (Vec4* texture = GetTextureTransform(*this)) {
        texture->x = PictureSize().x;
        texture->y = PictureSize().y;
    }
}

void AnimateFlipBook::Enabled() {
    if (_playOnEnable) Play();
}

void AnimateFlipBook::Play() {
    StopRoutine(_routine);
    if (auto* solid = Owner().Get<Solid>()) solid->SetEnabled(true);
    _routine = StartRoutine(PlayFrames());
}

Routine AnimateFlipBook::PlayFrames() {
    do {
        for (int32_t frame = 0; frame < _columns * _rows; ++frame) {
            ShowFrame(frame);
            if (_framesPerSecond == 0) co_return; // 0 shows a still picture
            co_await TimeSpan::FromSeconds(1 / _framesPerSecond);
        }
    } while (!_playOnce && _columns * _rows > 0); // an empty sheet would loop forever
    Completed.Raise();
    if (auto* solid = _disableUponCompletion ? Owner().Get<Solid>() : nullptr) solid->SetEnabled(false);
}

Vec2 AnimateFlipBook::PictureSize() const {
    return Vec2{1 / (static_cast<float>(_columns) * _scale.x), 1 / (static_cast<float>(_rows) * _scale.y)} - _buffer;
}

void AnimateFlipBook::ShowFrame(int32_t frame) {
    Vec4* texture = GetTextureTransform(*this);
    if (!texture) return;
    const Vec2 part{1 / static_cast<float>(_columns), 1 / static_cast<float>(_rows)};
    const Vec2 pictureSize = PictureSize();
    const auto column = static_cast<float>(frame % _columns), row = static_cast<float>(_rows - 1 - frame / _columns);
    const Vec2 corner = Vec2{column, row} * part + (part - pictureSize) * 0.5f + _offset;
    *texture = {pictureSize.x, pictureSize.y, corner.x, corner.y};
}

} // namespace Brackwen::Client
