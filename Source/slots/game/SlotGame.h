#pragma once
// A slot machine that is running or starting: everything that its parts share.
//
//     SlotGame& game = SlotGame::Of(*this);                          // from any component of the machine
//     game.Events->DispatchEvent(CoreEvents::SOUND_EVENT, sound);
//     int64_t won = game.Values.Get<int64_t>("TotalPayout");
//     const auto spin = game.Models.Get<SpinModelStrategy>();
//     game.Host->ClaimCurrency(won);
//     game.Service<WagerController>().GetTotalWager();               // created on first use, one for each game
//
// A service is any object that is constructed with the game: `explicit WagerController(SlotGame& game)`. Services that
// must listen from the start are created in SlotServices.cpp.
#include "core/random/LCGRandom.h"
#include "core/weak/WeakEvent.h"
#include "slots/config/GameConfiguration.h"
#include "slots/events/EventSystem.h"
#include "slots/game/IGameApiContract.h"
#include "slots/game/IZodaDerira2BILogger.h"
#include "slots/model/ComponentModel.h"
#include "slots/model/WritableModel.h"
#include "slots/scene/TagRegistry.h"

namespace Qz::Engine {
class AudioEvents;
class Preferences;
} // namespace Qz::Engine

namespace ZodaDerira2 {

class SlotGame : public Object {
public:
    explicit SlotGame(Component& entry);
    static SlotGame& Of(const SceneObject& object); // throws if it isn't part of a machine
    static SlotGame& Of(const Component& component) { return Of(component.Owner()); }

    std::string Name; // also the name of the bundle with its files
    Ref<IGameApiContract> Host;
    Ref<IZodaDerira2BILogger> BILogger; // the host's, or one that only writes to the log
    Ref<Preferences> Stored;            // values that outlive the process: see StoredValues.h
    Ref<AudioEvents> Audio;             // sound of the whole program, with its volumes; may be null
    const Ref<EventSystem> Events = New<EventSystem>();
    GameConfiguration Configuration;
    WritableModel Values;
    ComponentModel Models;
    TagRegistry Tags;
    LCGRandom Random; // only for visuals and sounds: the host decides what the player wins

    Handle<SceneObject> View;      // the default parent of art, and the parent of the strategies
    std::string CurrentState;      // the state that was entered last, of a stage or a transition
    int64_t StatesEntered = 0;     // changes whenever a state is entered, even one of the same name
    bool HasRequestFailed = false; // whether the last request to the host failed: then sequences stop
    bool IsStepUnawaited = false;  // true while a sequence starts a routine with "continue", without waiting for it
    bool AreReelsTurning = false;  // from a spin's start until its reels begin to stop: hides some effects

    template<std::derived_from<Object> T> T& Service() {
        if (const Ref<Object>* known = _services.Find(&TypeOf<T>())) return static_cast<T&>(**known);
        const Ref<T> made = New<T>(*this); // its constructor may create other services
        _services.TryAdd(&TypeOf<T>(), made);
        return *made;
    }

    WeakEvent<int64_t> CurrencyWon;             // the host pays the player these chips
    WeakEvent<> HideMetaMeters, ShowMetaMeters; // meters of the program around the machine

    World& GetWorld() const { return _entry->GetWorld(); }
    SceneObject& Root() const { return _entry->Owner(); } // above all objects of the machine
    // The routine runs until it ends or the machine does. If it belongs to a component, start it there instead.
    RoutineId StartRoutine(Routine routine) { return _entry->StartRoutine(std::move(routine)); }
    Routine WhenEnded(RoutineId routine) const; // also ends if the routine was stopped or has failed
    static Routine Reported(Routine routine);   // reports exceptions instead of passing them on
    void DispatchEventAfterDelay(EventName event, Value data, float seconds);

    // Load a file from a bundle. If it is missing, the result is empty, and the log says why, unless the caller passes
    // `why` or `isOptional`.
    Routine GetText(std::string bundle, std::string path, std::optional<std::string>& text, std::string* why = nullptr);
    template<class T> Routine GetAsset(std::string bundle, std::string path, Ref<T>& asset, bool isOptional = false) {
        const auto loaded = std::make_shared<Ref<T>>(); // the host may answer after the caller has stopped waiting
        co_await WhenEnded(Host->GetAssetFromBundle<T>(
            bundle, path, [loaded](const Ref<T>& answer) { *loaded = answer; },
            [=](const std::string& why) {
                if (!isOptional) LogMissing(bundle, path, why);
            }));
        asset = *loaded;
    }

    void UpdateChipDisplay(bool rollup, bool playSound) const; // tells meters to read the player's chips again
    int32_t BaseBet() const;                                   // what a spin costs at the lowest wager
    int32_t PlayerLevel() const;                               // 999 if the host has none: everything is unlocked
    std::vector<int32_t> BetTierUnlockLevels() const;

private:
    void Handle_WritableModelAddKey(const Value& data);
    static void LogMissing(const std::string& bundle, const std::string& path, const std::string& why);

    Handle<Component> _entry;
    Dictionary<const Type*, Ref<Object>> _services;
};

} // namespace ZodaDerira2
