#pragma once
// The services that nearly every lobby screen needs, resolved from the container in one step. The player's simulation
// must already be hosted.
//
//     const MetaServices services(*_container.Lock());
//     services.Player->Resources()->Chips()->Current();
//     services.Panels().ActivatePanel("SimpleRewardsDialog", UILayerId::CelebrationLayer, …);
#include "core/injection/Container.h"
#include "features/room/RoomServices.h"
#include "game/MetaSimulation.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/ISequencer.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "simulation/time/ITimeProvider.h"

namespace Brackwen::Client {

class UIManager;

struct MetaServices {
    explicit MetaServices(Container& services);

    // Returns a text from the content with its placeholders filled in; empty if the content has no such text.
    template<class... Args> std::string Text(int32_t id, const Args&... args) const {
        return TextOf(FindText(id)->Format(args...));
    }
    int32_t AmountOf(int32_t resource) const; // how much of the resource the player has
    template<class T> Ref<T> Content(int32_t id) const { return Resolver->GetByID<T>(id); }
    BrackwenStackPanelManager& Panels() const { return *_panels.Lock(); }
    Ref<IFailedPreconditionHandler> Messages() const; // shows the player why a command isn't possible
    void ReportTap(const std::string& buttonId, const std::string& action) const; // reports the tap to telemetry

    Ref<MetaSimulation> Player;
    Ref<IProtoResolver> Resolver;
    Ref<UIActionRegistry> Actions;
    Ref<DeferredClient::CommandDispatcher> Commands;
    Ref<DeferredClient::ISequencer> Sequencer;
    Ref<IClock> Clock;
    Ref<ITimeProvider> Time;
    Ref<QzAudioManager> Audio;
    Ref<IRateUsManager> Reviews; // may be null

private:
    Ref<LocalizedString> FindText(int32_t id) const;

    WeakRef<BrackwenStackPanelManager> _panels; // weak, because the manager owns providers that hold these services
    WeakRef<UIManager> _ui;                     // may be null, like `_telemetry`
    Ref<IUITelemetry> _telemetry;
};

} // namespace Brackwen::Client
