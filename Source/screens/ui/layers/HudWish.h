#pragma once
// Determines what the lobby's HUD shows while the HudWish's object is active. Templates put a HudWish on a dialog or on
// one of its pages:
//
//     {"type": "ActionDialog", …}, {"type": "HudWish", "Back": "Arrow", "Buttons": false}
//
// If several HudWishes are active, the one on the highest layer takes precedence, and on the same layer the latest one.
// Values that it doesn't set are taken from the next HudWish below.
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class HudWishes;

enum class HudBackButton : int32_t { None, Plain, Arrow };
void Describe(DescriptionOf<HudBackButton>& type);

class HudWish final : public Component {
public:
    static void Describe(DescriptionOf<HudWish>& type);

    std::optional<HudBackButton> Back;
    std::optional<bool> Buttons;   // whether the buttons that open the store are shown
    std::optional<bool> NextLevel; // whether a tap on the player's level previews the next level's rewards
    std::optional<bool> Lobby;     // whether the player's level, the roundels and the navigation bar are shown

    void Enabled() override;
    void Disabled() override;

private:
    Ref<HudWishes> _wishes;
};

// The HudWishes of all active objects.
class HudWishes final : public Object {
public:
    static void Describe(DescriptionOf<HudWishes>& type);

    void Add(const HudWish& wish);
    void Remove(const HudWish& wish) { std::erase(_topmostFirst, &wish); }

    template<class T> T Find(std::optional<T> HudWish::*part, T otherwise) const {
        for (const HudWish* wish : _topmostFirst)
            if (wish->*part) return *(wish->*part);
        return otherwise;
    }

private:
    std::vector<const HudWish*> _topmostFirst;
};

} // namespace Brackwen::Client
