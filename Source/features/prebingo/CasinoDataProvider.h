#pragma once
// Data that all screens of a casino share: the casino's name and stars, and the progress of its sticker collection.
// Completing the collection earns the next star.
#include "engine/device/Preferences.h"
#include "features/prebingo/CasinoStarsModel.h"
#include "features/prebingo/PrebingoServices.h"
#include "game/MetaSimulation.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/assets/GearUtils.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/ISequencer.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class QzAudioManager;

// Returns the message of the first visible requirement, or an empty string if there is none.
std::string FirstVisibleMessage(const Sim::Proto::Report& report);

class CasinoDataProvider : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<CasinoDataProvider>& type);
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> PropertyName;
    Own<Client::CasinoStarsModel> CasinoStarsModel;
    Own<BoolModel> ShowStarsInfoCTA;
    Own<BoundedNumberModel> CollectionProgress{0, 1, 0};
    Own<FloatModel> CollectionProgressPercent;
    Own<BoolModel> IsCollectionComplete;

protected:
    void SetCasino(const Ref<AdventurePoint>& adventurePoint);
    void UpdateCollectionProgress();
    void UpdateStarsInfoCTA();
    Ref<MetaSimulation> Player() const { return _metaSimProvider->Sim(); }
    const ProtoMiscellaneous& Misc() const { return *_misc; }
    std::string RoomPreference() const; // key of the preference that stores the last room selected in this casino

    void ShowPaytable(const Ref<ProtoZidorRoom>& room) const;

    Ref<UIActionRegistry> _actionRegistry;
    Ref<DeferredClient::CommandDispatcher> _commandDispatcher;
    Ref<DeferredClient::ISequencer> _sequencer;
    Ref<IClock> _clock;
    Ref<QzAudioManager> _audio;
    Ref<GearUtils> _gearUtils;
    Ref<IZidorChoices> _choices; // _choices and _dialogs may be null
    Ref<IPrebingoDialogs> _dialogs;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<IProtoResolver> _protoResolver;
    Ref<Engine::Preferences> _preferences;
    WeakRef<BrackwenStackPanelManager> _panels; // weak, because the manager owns this provider

    Ref<AdventurePoint> _adventurePoint;
    Subscriber _subscriber;

private:
    Ref<ProtoMiscellaneous> _misc;
};

} // namespace Brackwen::Client
