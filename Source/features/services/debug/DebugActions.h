#pragma once
// The tools with which testers change the game: a row for each, with the named action that triggers it and the label of
// its button. The debug dialog handles the actions while it is open.
//
//     const DebugAction cCheats[] = {{"DEBUG_fast_forward", "Announce 8 hours", [](DebugTools& tools) { … }}};
#include "features/MetaServices.h"
#include "game/commands/SimCommand.h"

#include <span>

namespace Brackwen::Client {

class DebugTools final : public Object {
public:
    explicit DebugTools(Container& services) : Game(services), _services(RefTo(&services)) {}

    template<class T> Ref<T> Get() const { return Services()->Resolve<T>(); }
    Ref<Container> Services() const { return _services.Lock(); }

    // Triggers the actions when the command has ended, even if it has failed.
    void Do(const Ref<ISimCommand>& command, std::vector<const char*> thenTrigger = {}) const;
    void Say(const std::string& title, const std::string& message) const;

    const MetaServices Game;
    std::string LastItem; // the last item that was bought to test purchases

private:
    const WeakRef<Container> _services;
};

struct DebugAction {
    const char *Name, *Label;
    void (*Run)(DebugTools& tools);
    const char* Logged = nullptr; // a message for the log; null: nothing is logged
};
std::span<const DebugAction> CheatActions(); // actions that change the player's game
std::span<const DebugAction> ToolActions();  // actions that change the client

} // namespace Brackwen::Client
