#pragma once
// The colours that lie over a character: of what is done to him, and of flashes that pass.
//
//     CharacterTint::Mod& poison = tint.Add({0.3f, 0.9f, 0.2f}, 0.4f);
//     tint.Flash({1, 0, 0}, 0.5f, 0.45f);          // another flash takes the place of one that is still seen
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

    void SetModel(SceneObject* model); // null: nobody
    Mod& Add(const Color& color, float weight);
    void Remove(const Mod& mod);
    void Flash(const Color& color, float amount, float seconds);

    // All weighted; together they cover no more than the strongest does alone.
    std::pair<Color, float> Sum() const;

private:
    void Apply() const;

    Handle<SceneObject> _model;
    std::list<Mod> _mods; // which stay where they are
    Mod _flash;
    TweenId _fading;
};

} // namespace Brackwen::Client
