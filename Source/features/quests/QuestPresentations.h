#pragma once
// Two listeners for quests: one announces them, the other counts what happens during a round of bingo.
//
// QuestManagerPresentation shows a notice for each quest that is new or done, for as long as the player is signed in.
// ZidorSimQuestListenerPresentation exists during a round of bingo. It counts the round's events for quests and stats,
// because the round can't access these itself.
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
    void Tell(int32_t toasterId, const Ref<QuestBase>& quest) const;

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
