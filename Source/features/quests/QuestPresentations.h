#pragma once
// What the player sees and gets of his quests while he does something else.
//
// QuestManagerPresentation shows a notice for each quest that is new or done, for as long as the player is signed in.
// ZidorSimQuestListenerPresentation is there during a round of bingo, which can't reach the quests itself: it has them
// count what happens there, and stats, too.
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
