#include "screens/characters/CharacterTint.h"

#include "engine/space/Solid.h"

namespace Brackwen::Client {

void CharacterTint::SetModel(SceneObject* model) {
    if (_model) _model->GetWorld()->Animations.Stop(_fading);
    _flash = {}; // the animation that fades the flash has been stopped
    _model = model;
    Apply();
}

CharacterTint::Mod& CharacterTint::Add(const Color& color, float weight) {
    _mods.push_back({color, weight});
    Apply();
    return _mods.back();
}

void CharacterTint::Remove(const Mod& mod) {
    _mods.remove_if([&](const Mod& each) { return &each == &mod; });
    Apply();
}

std::pair<Color, float> CharacterTint::MixColors() const {
    Color sum{0, 0, 0, 0};
    float total = 0, strongest = 0;
    const auto add = [&](const Mod& mod) {
        const auto& [r, g, b, a] = mod.color;
        sum = {sum.r + r * mod.weight, sum.g + g * mod.weight, sum.b + b * mod.weight, sum.a + a * mod.weight};
        total += mod.weight;
        strongest = std::max(strongest, mod.weight);
    };
    add(_flash);
    for (const Mod& mod : _mods) add(mod);
    if (total > 1) sum = {sum.r / total, sum.g / total, sum.b / total, sum.a / total};
    return {sum, std::min(1.0f, strongest)};
}

void CharacterTint::Apply() const {
    if (!_model) return;
    const auto [color, amount] = MixColors();
    for (Solid* part : _model->GetAllBelow<Solid>()) {
        part->_material._TintColor = color;
        part->_material._TintAmount = amount;
    }
}

void CharacterTint::Flash(const Color& color, float amount, float seconds) {
    if (!_model) return;
    Tweens& tweens = _model->GetWorld()->Animations;
    tweens.Stop(_fading);
    _flash = {color, amount};
    Apply();
    _fading = tweens.Start({.target = _model, .seconds = seconds, .step = [this, amount](float t) {
                                _flash.weight = amount * (1 - t);
                                Apply();
                            }});
}

} // namespace Brackwen::Client
