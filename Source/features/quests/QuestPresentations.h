#pragma once
// Listeners that announce quests and count their progress during rounds of bingo.
//
// QuestManagerPresentation shows notices about new and completed quests while the player is signed in.
// ZidorSimQuestListenerPresentation exists during a round of bingo. It applies the round's events to quests and stats,
// because the round has no access to them.
#include "core/events/Subscriber.h"
#include "features/MetaServices.h"
#include "screens/frame/IPresentation.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Sim::Quests {
class QuestBase;
} // namespace Brackwen::Sim::Quests

namespace Brackwen::Client {

class QuestManagerPresentation final : public Object, public DeferredClient::IPresentation {
public:
    explicit QuestManagerPresentation(const Ref<Container>& container) : _container(container) {}
    void Initialize() override;
    void Shutdown() override { _subscriber.UnsubscribeAll(); }

private:
    void ShowToaster(int32_t toasterId, const Ref<QuestBase>& quest) const;

    const WeakRef<Container> _container;
    Subscriber _subscriber;
};

class ZidorSimQuestListenerPresentation final : public Object, public DeferredClient::IPresentation {
public:
    explicit ZidorSimQuestListenerPresentation(const Ref<Container>& container) : _container(container) {}
    void Initialize() override;
    void Shutdown() override { _subscriber.UnsubscribeAll(); }

private:
    const WeakRef<Container> _container;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
