#pragma once
// Determines whether the client or the server applies a command first. The server goes first if the command needs
// documents from it, or if the content requires it.
#include "game/shared/FetchRequest.h"
#include "simulation/commands/ICommandHandler.h"

namespace Brackwen::Sim {

class BrackwenSimCommandProcessingDetails final : public Object, public ICommandProcessingDetails {
public:
    explicit BrackwenSimCommandProcessingDetails(bool explicitlyServerFirst)
        : _isExplicitlyServerFirst(explicitlyServerFirst) {}
    explicit BrackwenSimCommandProcessingDetails(Sim::FetchRequests fetchRequests)
        : _fetchRequests(std::move(fetchRequests)) {}

    const Sim::FetchRequests& FetchRequests() const noexcept { return _fetchRequests; }
    CommandSynchronization Synchronization() const override {
        return _isExplicitlyServerFirst || !_fetchRequests.empty() ? CommandSynchronization::RunBefore
                                                                   : CommandSynchronization::RunAfter;
    }

private:
    bool _isExplicitlyServerFirst = false;
    Sim::FetchRequests _fetchRequests;
};

} // namespace Brackwen::Sim
