#pragma once
// A part of the client that presents the game between Initialize and Shutdown.
//
//     auto all = New<CompositePresentation>();
//     all->AddComponentPresentation(New<SimBoundPresentation>(dispatcher, MetaSimulation::SimID, quests));
//     all->Initialize();
#include "runtime/objects/Ref.h"

#include <vector>

namespace Qz::DeferredClient {

class IPresentation {
public:
    virtual ~IPresentation() = default;
    virtual void Initialize() = 0;
    virtual void Shutdown() = 0;
};

class CompositePresentation final : public Object, public IPresentation {
public:
    void AddComponentPresentation(Ref<IPresentation> component) { _components.push_back(std::move(component)); }
    bool RemoveComponentPresentation(const Ref<IPresentation>& component); // removes only the first occurrence

    // These functions call the components in the order in which they were added.
    void Initialize() override;
    void Shutdown() override;

private:
    std::vector<Ref<IPresentation>> _components;
};

} // namespace Qz::DeferredClient
