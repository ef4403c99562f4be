#include "session/delivery/patches/SegRollingOffer.h"

#include "game/EventDomains.h"
#include "game/liveevents/EventScheduler.h"
#include "game/store/EconEQMetaData.h"
#include "runtime/text/Parse.h"
#include "screens/frame/TaskExtensions.h"
#include "session/delivery/patches/SegmentAttributes.h"

namespace Brackwen::Client {

using Sim::TacticalOffer;

// Returns the number in the short form that designers enter, such as 1.1, because players are segmented by it.
static double ToShortDouble(FixedPointNumber number) { return Parse<double>(TextOf(number.ToFloat())); }

// Returns the current economy multipliers by resource and source, as JSON.
static std::string CurrentEconMultiplierTable(const MetaSimulation& player) {
    JsonObject tables;
    if (const auto modifiers = player.EconEQMetaData()->CurrentModifier())
        for (const auto& [resource, table] : modifiers->ResourceMultiplierTables) {
            JsonObject values;
            for (const auto& [source, multiplier] : table->modifierTable)
                values.Set(source, ToShortDouble(modifiers->GetMultiplier(resource, source)));
            tables.Set(resource, values);
        }
    return JsonValue(tables).ToJson();
}

// Reports after the first one only contain new steps, which the server adds to the previous ones. Only the first report
// contains the total number of steps.
static Value Describe(const RollingOfferUserAttribute& attribute, bool isFirst) {
    Dictionary<std::string, Value> values{{"EventId", attribute.EventId},
                                          {"RollingOfferProgress", attribute.RollingOfferProgress},
                                          {"RollingOfferEconEQModifier", attribute.RollingOfferEconEQModifier},
                                          {"StartTime", attribute.StartTime},
                                          {"EndTime", attribute.EndTime}};
    if (isFirst) values.Add("RollingOfferItemCount", attribute.RollingOfferItemCount);
    return values;
}

SegRollingOffer::SegRollingOffer(const Ref<UIActionRegistry>& actions, Ref<DeferredClient::CommandDispatcher> commands,
                                 RollingOfferServices services)
    : _commands(std::move(commands)), _services(std::move(services)) {
    _actions.On(actions, "rolling_offer_send_user_attribute", this, &SegRollingOffer::SendUpdateUserAttribute);
    const auto& presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(presentation, {this, &SegRollingOffer::OnActivated});
    _subscriber.SubscribeGlobal(presentation, [this](const TacticalOfferDeactivatedEvent& event) {
        SendUpdateUserAttribute(event.TacticalOffer);
    });
}

void SegRollingOffer::OnActivated(const TacticalOfferActivatedEvent& event) {
    SendUpdateUserAttribute(event.TacticalOffer);
    DeferredClient::ForgetTask(_services.Offers->GetRollingOfferUserAttribute());
}

void SegRollingOffer::SendUpdateUserAttribute(const Ref<TacticalOffer>& offer) {
    const Ref<ProtoTacticalOffer> proto = offer ? offer->Proto() : nullptr;
    if (!proto || !proto->IsRollingOffer) return;
    RollingOfferUserAttribute attribute = GetOrCreateUserAttribute(*offer);
    const int32_t progress = offer->RollingOfferProgress;
    RollingOfferUserAttribute report = attribute;
    if (progress > 0) {
        std::vector<std::string>& modifiers = attribute.RollingOfferEconEQModifier;
        const int32_t steps = std::max(progress - static_cast<int32_t>(modifiers.size()), 0);
        const bool isAtEnd = progress >= static_cast<int32_t>(proto->Items.size()) - 1;
        if (steps == 0 && !isAtEnd) return;
        report.RollingOfferProgress = steps;
        report.RollingOfferEconEQModifier.assign(static_cast<size_t>(steps),
                                                 CurrentEconMultiplierTable(*_services.Player->Sim()));
        modifiers.insert(modifiers.end(), report.RollingOfferEconEQModifier.begin(),
                         report.RollingOfferEconEQModifier.end());
    }
    _services.Offers->SetRollingOfferAttribute(std::move(attribute), offer->OfferId);
    SendUserAttribute(_commands, UserAttributeType::RollingOffers, Describe(report, progress == 0));
}

RollingOfferUserAttribute SegRollingOffer::GetOrCreateUserAttribute(const TacticalOffer& offer) const {
    if (const RollingOfferUserAttribute* known = _services.Offers->GetRollingOfferAttribute(offer.OfferId))
        return *known;
    RollingOfferUserAttribute attribute{.EventId = offer.OfferId, .EndTime = offer.EndTime.ToUnixMilliseconds()};
    attribute.RollingOfferItemCount = static_cast<int32_t>(offer.Proto()->Items.size());
    const auto events = _services.Player->Sim()->EventScheduler()->GetAllActiveRollingOfferScheduledEvent();
    const auto event =
        std::ranges::find(events, offer.OfferId, [](const auto& each) { return RollingOfferIdOf(*each); });
    if (event != events.end()) attribute.StartTime = (*event)->StartTime().ToDateTime().ToUnixMilliseconds();
    return attribute;
}

} // namespace Brackwen::Client
