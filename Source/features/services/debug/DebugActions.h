#pragma once
// Debug actions for testers. Each DebugAction defines the UI action that triggers it and the label of its button.
// DebugDialog handles the UI actions while it is open.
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

    // Executes the command, then triggers the UI actions in `thenTrigger`, even if the command has failed.
    void Execute(const Ref<ISimCommand>& command, std::vector<const char*> thenTrigger = {}) const;
    void ShowMessage(const std::string& title, const std::string& message) const;

    const MetaServices Game;

private:
    const WeakRef<Container> _services;
};

struct DebugAction {
    const char *Name, *Label;
    void (*Run)(DebugTools& tools);
    const char* Logged = nullptr; // message to log when the action runs; null logs nothing
};
std::span<const DebugAction> CheatActions(); // actions that change the player's data
std::span<const DebugAction> ToolActions();  // actions that change the client

} // namespace Brackwen::Client
