#pragma once
// A slot machine that is running or starting, with everything that its parts share.
//
//     SlotGame& game = SlotGame::Of(*this);                          // from any component of the machine
//     game.Events->DispatchEvent(CoreEvents::SOUND_EVENT, sound);
//     int64_t won = game.Values.Get<int64_t>("TotalPayout");
//     const auto spin = game.Models.Get<SpinModelStrategy>();
//     game.Host->ClaimCurrency(won);
//     game.Service<WagerController>().GetTotalWager();               // created on first use, once per game
//
// A service is any class whose constructor takes the game: `explicit WagerController(SlotGame& game)`. Services that
// must listen to events from the start are created in SlotServices.cpp.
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
    static SlotGame& Of(const SceneObject& object); // throws if the object isn't part of a machine
    static SlotGame& Of(const Component& component) { return Of(component.Owner()); }

    std::string Name; // also the name of the machine's bundle
    Ref<IGameApiContract> Host;
    Ref<IZodaDerira2BILogger> BILogger; // the host's, or one that only writes to the log
    Ref<Preferences> Stored;            // persistent values; see StoredValues.h
    Ref<AudioEvents> Audio;             // the host program's sound system and volumes; may be null
    const Ref<EventSystem> Events = New<EventSystem>();
    GameConfiguration Configuration;
    WritableModel Values;
    ComponentModel Models;
    TagRegistry Tags;
    LCGRandom Random; // only for visuals and sounds: the host decides what the player wins

    Handle<SceneObject> View;      // parent of the strategies, and default parent of new objects
    std::string CurrentState;      // the state that a stage or transition entered last
    int64_t StatesEntered = 0;     // number of states entered so far, including repeated ones
    bool HasRequestFailed = false; // whether the last request to the host failed; if so, sequences stop
    bool IsStepUnawaited = false;  // true while a sequence starts a routine with "continue", without waiting for it
    bool AreReelsTurning = false;  // true from a spin's start until its reels begin to stop; hides some effects

    template<std::derived_from<Object> T> T& Service() {
        if (const Ref<Object>* known = _services.Find(&TypeOf<T>())) return static_cast<T&>(**known);
        const Ref<T> made = New<T>(*this); // its constructor may create other services
        _services.TryAdd(&TypeOf<T>(), made);
        return *made;
    }

    WeakEvent<int64_t> CurrencyWon;             // chips that the host must credit to the player
    WeakEvent<> HideMetaMeters, ShowMetaMeters; // the host program's meters

    World& GetWorld() const { return _entry->GetWorld(); }
    SceneObject& Root() const { return _entry->Owner(); } // ancestor of all objects of the machine
    // Runs the routine until it ends or the machine is destroyed. Start routines that belong to a component on that
    // component instead.
    RoutineId StartRoutine(Routine routine) { return _entry->StartRoutine(std::move(routine)); }
    Routine WhenEnded(RoutineId routine) const;     // also ends if the routine was stopped or has failed
    static Routine CatchAndReport(Routine routine); // reports exceptions instead of propagating them
    void DispatchEventAfterDelay(EventName event, Value data, float seconds);

    // These routines load a file from a bundle. If the file is missing, the result is empty, and the reason is logged
    // unless the caller passes `why` or `isOptional`.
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

    void UpdateChipDisplay(bool rollup, bool playSound) const; // tells meters to refresh the player's chip balance
    int32_t BaseBet() const;                                   // cost of a spin at the lowest wager
    int32_t PlayerLevel() const;                               // 999 (everything is unlocked) if the host has no levels
    std::vector<int32_t> BetTierUnlockLevels() const;

private:
    void Handle_WritableModelAddKey(const Value& data);
    static void LogMissing(const std::string& bundle, const std::string& path, const std::string& why);

    Handle<Component> _entry;
    Dictionary<const Type*, Ref<Object>> _services;
};

} // namespace ZodaDerira2
