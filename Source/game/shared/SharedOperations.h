#pragma once
// Changes to shared documents. Several club members may change the same document at the same time, so the server locks
// the documents and makes the changes itself. A command requests a change by publishing a RequestSharedValueOp.
//
//     PublishGlobal(sim->EventDispatcher(), RequestSharedValueOp{New<FillClubRequestOp>(requestID, amount)});
//
//     class FillClubRequestHandler : public TypedSharedOpHandler<FillClubRequestOp> {
//         FetchRequests MakeLockRequests(const FillClubRequestOp&) const override { … }
//         SharedOperationResult Handle(FillClubRequestOp& op, const SharedViews& locked, const SharedViews&) override …
//     registry.RegisterHandler(New<FillClubRequestHandler>());
#include "game/shared/FetchRequest.h"

namespace Brackwen::Sim {

using SharedViews = Dictionary<const ISharedKey*, Ref<Object>>;

class ISharedValueOperationCommand {
public:
    virtual ~ISharedValueOperationCommand() = default;
};

struct RequestSharedValueOp {
    Ref<ISharedValueOperationCommand> SharedOpCommand;
    static void Describe(DescriptionOf<RequestSharedValueOp>& type);
};

struct SharedOperationResult {
    enum class FailureCodes : int32_t { NeedsSharedValueRefresh };

    std::optional<FailureCodes> FailureCode; // empty if the operation succeeded
    bool IsFailure() const noexcept { return FailureCode.has_value(); }
    static void Describe(DescriptionOf<SharedOperationResult>& type); // needed because the result is sent to the client
};
void Describe(DescriptionOf<SharedOperationResult::FailureCodes>& type);

class ISharedValueOperationHandler {
public:
    using Command = ISharedValueOperationCommand;

    virtual ~ISharedValueOperationHandler() = default;
    virtual const Type& CommandType() const = 0;
    // Returns whether the operation must wait until the player's state is saved.
    virtual bool IsSimCommitDependent(const Command& command) const = 0;
    virtual FetchRequests MakeFetchRequests(const Command& command) const = 0;
    virtual FetchRequests MakeLockRequests(const Command& command) const = 0;
    virtual SharedOperationResult Handle(Command& command, const SharedViews& locked, const SharedViews& fetched) = 0;
};

// The base class for handlers of a single type of command. Throws InvalidCastException for other types.
template<class TCommand> class TypedSharedOpHandler : public Object, public ISharedValueOperationHandler {
public:
    const Type& CommandType() const override { return TypeOf<TCommand>(); }
    bool IsSimCommitDependent(const Command& command) const final { return IsSimCommitDependent(Typed(command)); }
    FetchRequests MakeFetchRequests(const Command& command) const final { return MakeFetchRequests(Typed(command)); }
    FetchRequests MakeLockRequests(const Command& command) const final { return MakeLockRequests(Typed(command)); }
    SharedOperationResult Handle(Command& command, const SharedViews& locked, const SharedViews& fetched) final {
        return Handle(const_cast<TCommand&>(Typed(command)), locked, fetched);
    }

protected:
    virtual bool IsSimCommitDependent(const TCommand& command) const = 0;
    virtual FetchRequests MakeFetchRequests(const TCommand& command) const { return {}; }
    virtual FetchRequests MakeLockRequests(const TCommand& command) const = 0;
    virtual SharedOperationResult Handle(TCommand& command, const SharedViews& locked, const SharedViews& fetched) = 0;

private:
    static const TCommand& Typed(const Command& command) { return *RefTo(&command).template Cast<const TCommand>(); }
};

class SharedOperationHandlerRegistry : public Object {
public:
    // Throws if the CommandType already has a handler.
    void RegisterHandler(const Ref<ISharedValueOperationHandler>& handler) {
        _registeredHandlers.Add(&handler->CommandType(), handler);
    }
    Ref<ISharedValueOperationHandler> TryGetHandler(const ISharedValueOperationCommand& command) const {
        const auto* handler = _registeredHandlers.Find(&ObjectOf(&command)->GetType());
        return handler ? *handler : nullptr;
    }

private:
    Dictionary<const Type*, Ref<ISharedValueOperationHandler>> _registeredHandlers;
};

} // namespace Brackwen::Sim
