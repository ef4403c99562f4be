#include "game/quests/ProtoQuest.h"

#include "core/logging/QzLogger.h"
#include "expressions/EnumRegistry.h"
#include "game/MetaSimulation.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/quests/QuestFulfillment.h"
#include "game/stats/ProtoStat.h"
#include "game/tutorial/ProtoFTUE.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Quests {

QuestContext::QuestContext(Ref<MetaSimulation> sim, Ref<ProtoQuest> proto, Ref<QuestBase> instance)
    : MetaSimContext(std::move(sim)), Proto(std::move(proto)), Instance(std::move(instance)) {}
QuestContext::~QuestContext() = default;
void QuestContext::Describe(DescriptionOf<QuestContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("Proto", &QuestContext::Proto);
    type.Field("Instance", &QuestContext::Instance);
}

} // namespace Brackwen::Sim::Quests

namespace Brackwen::Sim::Proto {

using Quests::QuestBase;

void Describe(DescriptionOf<eQuestCategory>& type) {
    using Self = eQuestCategory;
    type.Mark(Express::EnumRegistryName{"ProtoQuest.eQuestCategory"});
    QZ_ENUMERATORS(Daily, Weekly, Achievement, Event, CasinoAdvancement, None)
}

void ProtoQuest::Describe(DescriptionOf<ProtoQuest>& type) {
    ProtoDescription b(type);
    b.Ignored();
    QZ_KEY(Rewards, "rewards").Validated();
    QZ_KEY(GoalExp, "goal").Positive();
    QZ_KEY(Requirements, "requirements");
    QZ_KEY(ActivationRequirements, "activation_requirements");
    QZ_KEY(FriendlyName, "friendly_name");
    QZ_KEY(FriendlyTitle, "friendly_title");
    QZ_KEY(FriendlyDescription, "friendly_description");
    QZ_KEY(FTUESequence, "ftue_sequence").Resolved();
    QZ_KEY(Category, "category");
    QZ_KEY(_icon, "quest_icon");
    QZ_KEY(VariableRoom, "variable_room");
    QZ_KEY(QuestZidorRooms, "quest_rooms");
    QZ_KEY(QuestAdventurePoint, "adventure_point");
    QZ_KEY(QuestZidorRoom, "zidor_room");
    QZ_KEY(DeepLinkURI, "deep_link_uri");
    b.Property("Icon", &ProtoQuest::Icon);
    b.Method("CheckQuestRequirements", &ProtoQuest::CheckQuestRequirements, {"sim", "instance"});
    b.Method("CheckQuestActivationRequirements", &ProtoQuest::CheckQuestActivationRequirements, {"sim", "instance"});
}

void ProtoQuest::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!Rewards && RequiresRewards()) services.RecordError("Quest '" + ProtoPath() + "' must have rewards.");
}

int32_t ProtoQuest::GetGoal(const Ref<QuestContext>& context) const {
    if (GoalExp) return GoalExp->Evaluate(context);
    QzLogger::LogWarning("ProtoQuest",
                         "Attempting to retrieve goal quantity from quest '{0}', which doesn't have a valid goal "
                         "definition",
                         GetFriendlyName(context));
    return -1;
}

std::string ProtoQuest::TextFor(const Text& text, const Ref<QuestContext>& context) {
    Ref<LocalizedString> result;
    return text && text->TryEvaluate(context, result) ? TextOf(result) : std::string();
}

bool ProtoQuest::IsMet(const Requirement& requirement, const Ref<MetaSimulation>& sim,
                       const Ref<QuestBase>& instance) const {
    return !requirement ||
           requirement->CheckRequirements(New<QuestContext>(sim, RefTo(const_cast<ProtoQuest*>(this)), instance));
}
bool ProtoQuest::CheckQuestRequirements(const Ref<MetaSimulation>& sim, const Ref<QuestBase>& instance) const {
    return IsMet(Requirements, sim, instance);
}
bool ProtoQuest::CheckQuestActivationRequirements(const Ref<MetaSimulation>& sim,
                                                  const Ref<QuestBase>& instance) const {
    return IsMet(ActivationRequirements, sim, instance);
}

void ProtoQuestFulfillment::Describe(DescriptionOf<ProtoQuestFulfillment>& type) {
    ProtoDescription b(type);
    b.Category("quests_fulfillment").Base<ProtoQuest>();
    QZ_KEY(ProgressExp, "progress");
    QZ_KEY(Stats, "stats");
    b.Property("HasProgress", &ProtoQuestFulfillment::HasProgress);
    b.Method("IsFulfilled", &ProtoQuestFulfillment::IsFulfilled, {"sim"});
    b.Method("GetProgress", &ProtoQuestFulfillment::GetProgress, {"sim"});
}

void ProtoQuestFulfillment::Validate(IValidationServices& services) {
    if (!ProgressExp) services.RecordError("no progress expression defined");
    if (!GoalExp) services.RecordError("no goal expression defined");
    ProtoQuest::Validate(services);
}

Ref<QuestBase> ProtoQuestFulfillment::Instantiate(const QuestSetup&) { return New<QuestFulfillment>(RefTo(this)); }

int32_t ProtoQuestFulfillment::GetProgressOr(const Ref<MetaSimulation>& sim, int32_t last) const {
    return ProgressExp->EvaluateOrDefault(Ref<ISimContext<MetaSimulation>>(New<MetaSimContext>(sim)), last);
}

bool ProtoQuestFulfillment::IsFulfilled(const Ref<MetaSimulation>& sim) const {
    const auto self = RefTo(const_cast<ProtoQuestFulfillment*>(this));
    return HasProgress() && GetProgress(sim) >= GetGoal(New<QuestContext>(sim, self));
}

} // namespace Brackwen::Sim::Proto
