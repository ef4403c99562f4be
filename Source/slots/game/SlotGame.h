#pragma once
// A slot machine that runs, or is about to: all that its parts share.
//
//     SlotGame& game = SlotGame::Of(*this);                          // from any component of the machine
//     game.Events->DispatchEvent(CoreEvents::SOUND_EVENT, sound);
//     int64_t won = game.Values.Get<int64_t>("TotalPayout");
//     const auto spin = game.Models.Get<SpinModelStrategy>();
//     game.Host->ClaimCurrency(won);
//     game.Service<WagerController>().GetTotalWager();               // made when first asked for, one for each game
//
// A service is any object that is made of the game: `explicit WagerController(SlotGame& game)`. What must listen from
// the start on is asked for in SlotServices.cpp.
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
    static SlotGame& Of(const SceneObject& object); // raises if that stands in no machine
    static SlotGame& Of(const Component& component) { return Of(component.Owner()); }

    std::string Name; // also that of the bundle with its files
    Ref<IGameApiContract> Host;
    Ref<IZodaDerira2BILogger> BILogger; // the host's, or one that only writes to the log
    Ref<Preferences> Stored;            // what outlives the process: see StoredValues.h
    Ref<AudioEvents> Audio;             // of the whole program, with its volumes; may be missing
    const Ref<EventSystem> Events = New<EventSystem>();
    GameConfiguration Configuration;
    WritableModel Values;
    ComponentModel Models;
    TagRegistry Tags;
    LCGRandom Random; // for what is only seen and heard: the host decides what is won

    Handle<SceneObject> View;      // where art stands that has no better place; strategies stand below it
    std::string CurrentState;      // the one that was entered last, of a stage or a transition
    bool HasRequestFailed = false; // the last one to the host: sequences go no further
    bool IsAside = false;          // what begins right now: a line says "continue", and no sequence waits for it
    bool AreReelsTurning = false;  // effects that may disturb them wait with their show

    template<std::derived_from<Object> T> T& Service() {
        if (const Ref<Object>* known = _services.Find(&TypeOf<T>())) return static_cast<T&>(**known);
        const Ref<T> made = New<T>(*this); // which may ask for others
        _services.TryAdd(&TypeOf<T>(), made);
        return *made;
    }

    WeakEvent<int64_t> CurrencyWon;             // the player gets these chips from the host
    WeakEvent<> HideMetaMeters, ShowMetaMeters; // of the program around the machine

    World& GetWorld() const { return _entry->GetWorld(); }
    SceneObject& Root() const { return _entry->Owner(); } // above all objects of the machine
    // Goes on until it ends or the machine does. What belongs to a component is better started there.
    RoutineId StartRoutine(Routine routine) { return _entry->StartRoutine(std::move(routine)); }
    Routine WhenEnded(RoutineId routine) const; // also when it has been stopped, or has failed
    static Routine Reported(Routine routine);   // what it raises is reported, and whoever waits for it goes on
    void DispatchEventAfterDelay(EventName event, Value data, float seconds);

    // A file of a bundle. What is missing leaves the place empty, and a line in the log unless it may be missing.
    // Why there is none stands in the log, unless the caller wants to know.
    Routine GetText(std::string bundle, std::string path, std::optional<std::string>& text, std::string* why = nullptr);
    template<class T> Routine GetAsset(std::string bundle, std::string path, Ref<T>& asset, bool isOptional = false) {
        const auto loaded = std::make_shared<Ref<T>>(); // the host may answer when nobody waits any more
        co_await WhenEnded(Host->GetAssetFromBundle<T>(
            bundle, path, [loaded](const Ref<T>& answer) { *loaded = answer; },
            [=](const std::string& why) {
                if (!isOptional) LogMissing(bundle, path, why);
            }));
        asset = *loaded;
    }

    void UpdateChipDisplay(bool rollup, bool playSound) const; // whoever shows the player's chips reads them anew
    int32_t BaseBet() const;                                   // what a spin costs at the lowest wager
    int32_t PlayerLevel() const;                               // 999 where the host has none: all is unlocked
    std::vector<int32_t> BetTierUnlockLevels() const;

private:
    void Handle_WritableModelAddKey(const Value& data);
    static void LogMissing(const std::string& bundle, const std::string& path, const std::string& why);

    Handle<Component> _entry;
    Dictionary<const Type*, Ref<Object>> _services;
};

} // namespace ZodaDerira2
