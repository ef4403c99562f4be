#pragma once
// Tints a character with a mix of colours: lasting tints, and a flash that fades out.
//
//     CharacterTint::Mod& poison = tint.Add({0.3f, 0.9f, 0.2f}, 0.4f);
//     tint.Flash({1, 0, 0}, 0.5f, 0.45f);          // replaces a flash that is still visible
//     tint.Remove(poison);
#include "screens/EngineNames.h"

#include <list>

namespace Brackwen::Client {

class CharacterTint {
public:
    struct Mod {
        Color color;
        float weight = 0;
    };

    CharacterTint() = default;
    CharacterTint(const CharacterTint&) = delete;
    ~CharacterTint() { SetModel(nullptr); }

    void SetModel(SceneObject* model); // may be null
    Mod& Add(const Color& color, float weight);
    void Remove(const Mod& mod);
    void Flash(const Color& color, float amount, float seconds);

    // Returns the weighted sum of all colours, or their weighted average if the weights add up to more than 1. The
    // second value is the strength of the tint: the highest weight, limited to 1.
    std::pair<Color, float> MixColors() const;

private:
    void Apply() const;

    Handle<SceneObject> _model;
    std::list<Mod> _mods; // a list, so that references stay valid
    Mod _flash;
    TweenId _fading;
};

} // namespace Brackwen::Client
