#pragma once
// What nearly every screen of the lobby works with, taken from the container at once. The player has to be hosted.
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

    // Of the content, with its placeholders filled; empty if there is none.
    template<class... Args> std::string Text(int32_t id, const Args&... args) const {
        return TextOf(FindText(id)->Format(args...));
    }
    int32_t AmountOf(int32_t resource) const; // that the player has
    template<class T> Ref<T> Content(int32_t id) const { return Resolver->GetByID<T>(id); }
    BrackwenStackPanelManager& Panels() const { return *_panels.Lock(); }
    Ref<IFailedPreconditionHandler> Messages() const; // tells the player why something isn't possible
    void ReportTap(const std::string& buttonId, const std::string& action) const; // for the telemetry

    Ref<MetaSimulation> Player;
    Ref<IProtoResolver> Resolver;
    Ref<UIActionRegistry> Actions;
    Ref<DeferredClient::CommandDispatcher> Commands;
    Ref<DeferredClient::ISequencer> Sequencer;
    Ref<IClock> Clock;
    Ref<ITimeProvider> Time;
    Ref<QzAudioManager> Audio;
    Ref<IRateUsManager> Reviews; // may be missing

private:
    Ref<LocalizedString> FindText(int32_t id) const;

    WeakRef<BrackwenStackPanelManager> _panels; // who opens screens holds their providers
    WeakRef<UIManager> _ui;                     // these may be missing
    Ref<IUITelemetry> _telemetry;
};

} // namespace Brackwen::Client
