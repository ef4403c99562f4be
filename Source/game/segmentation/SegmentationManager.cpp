#include "game/segmentation/SegmentationManager.h"

#include "game/MetaSimulation.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/segmentation/SegmentationWalk.h"

namespace Brackwen::Sim::Meta {

using OfferType = SegmentationOfferType;

void SegmentationManager::Describe(DescriptionOf<SegmentationManager>& type) {
    using Self = SegmentationManager;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _segmentationTrees, _values)
    type.Property("Values", &Self::Values);
    type.Method("GetIntValue", &Self::GetIntValue, {"name", "defaultValue"});
    type.Method("GetFixedValue", &Self::GetFixedValue, {"name", "defaultValue"});
    type.Method("GetBoolValue", &Self::GetBoolValue, {"name", "defaultValue"});
    type.Method("GetStringValue", &Self::GetStringValue, {"name", "defaultValue"});
}

void SegmentationManager::BuildSegmentationTrees(const JsonObject& trees) {
    _segmentationTrees = JsonValue(trees).ToJson();
}

void SegmentationManager::Reset() {
    _segmentationTrees.clear();
    _values.Clear();
}

void SegmentationManager::EvaluateSegmentationTrees() {
    _values.Clear();
    if (_segmentationTrees.empty()) return Publish(SegmentationTreeEvaluatedEvent());
    const Ref<TacticalOfferManager> offers = MetaSim()->TacticalOfferManager();
    for (const Ref<ProtoSegmentationOffer>& offer :
         SegmentationWalk(MetaSim()).Evaluate(JsonValue::Parse(_segmentationTrees))) {
        if (offer->Type != OfferType::TacticalOffer)
            _values[offer->ScriptValueName] = offer;
        else if (!offers->GetTacticalOffer(offer->ProtoPath())) // an active offer keeps its limits and progress
            offers->ActivateOffer(offer->TacticalOffer.Proto(), offer->ProtoPath(),
                                  Sim()->Now().ToDateTime() + offer->TacticalOffer->DefaultDuration);
    }
    Publish(SegmentationTreeEvaluatedEvent());
}

Ref<ProtoSegmentationOffer> SegmentationManager::FindValue(const std::string& name, OfferType type) const {
    const ProtoRef<ProtoSegmentationOffer>* value = _values.Find(name);
    const Ref<ProtoSegmentationOffer> offer = value ? Current(*value) : nullptr;
    return offer && offer->Type == type ? offer : nullptr;
}
int32_t SegmentationManager::GetIntValue(const std::string& name, int32_t defaultValue) const {
    const auto offer = FindValue(name, OfferType::ScriptValueInt);
    return offer ? offer->IntValue : defaultValue;
}
FixedPointNumber SegmentationManager::GetFixedValue(const std::string& name, FixedPointNumber defaultValue) const {
    const auto offer = FindValue(name, OfferType::ScriptValueFixed);
    return offer ? offer->FixedValue : defaultValue;
}
bool SegmentationManager::GetBoolValue(const std::string& name, bool defaultValue) const {
    const auto offer = FindValue(name, OfferType::ScriptValueBoolean);
    return offer ? offer->BooleanValue : defaultValue;
}
std::string SegmentationManager::GetStringValue(const std::string& name, const std::string& defaultValue) const {
    const auto offer = FindValue(name, OfferType::ScriptValueString);
    return offer ? offer->StringValue : defaultValue;
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(EvaluateSegmentationTreesCmd, "meta_sim_commands.evaluate_segmentation_trees")
void EvaluateSegmentationTreesCmd::Apply(MetaSimulation& sim) const {
    sim.SegmentationManager()->EvaluateSegmentationTrees();
}

QZ_ENUMERATION(UserAttributeType, ChipSpend, DailyCards, DailyDaubs, RollingOffers, IapPurchase, PlayerLevel)

QZ_COMMAND(SendUserAttributeCmd, "meta_sim_commands.send_user_attributes", Type, Value)
void SendUserAttributeCmd::Apply(MetaSimulation& sim) const { sim.Publish(UpdateUserAttributeEvent{Type, Value}); }

} // namespace Brackwen::Sim::Meta::Commands
