#pragma once
// Shows players the progress of their quests, and gives them the rewards, while they do something else.
//
// QuestManagerPresentation shows a notice for each quest that is new or done, for as long as the player is signed in.
// ZidorSimQuestListenerPresentation exists during a round of bingo, which can't access the quests itself: it makes
// quests and stats count what happens there.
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
