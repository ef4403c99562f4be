#include "client/delivery/patches/SegmentAttributes.h"

#include "client/frame/TaskExtensions.h"
#include "client/ui/actions/ActionParams.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"

namespace Brackwen::Client {

using Sim::SendUserAttributeCmd;
using Sim::UserAttributeType;

namespace {

// What an action does to an attribute's count. True: the count is to be reported, and begins anew.
using Effect = bool (*)(FixedPointNumber& count, const Value& param);

struct AttributeKind {
    std::string_view name;
    UserAttributeType type;
    Dictionary<std::string, Effect> effects; // by action
};

bool CountCards(FixedPointNumber& count, const Value& param) {
    count = FixedPointNumber(param.Is<StartZidorGameParam>() ? param.As<StartZidorGameParam>().NumCards : 0);
    return false;
}
bool CountStake(FixedPointNumber& count, const Value& param) {
    CountCards(count, param);
    if (count > 0) count *= param.As<StartZidorGameParam>().BetLevel->BetAmount;
    return false;
}
bool CountOne(FixedPointNumber& count, const Value&) {
    count += 1;
    return false;
}
bool BeginAnew(FixedPointNumber& count, const Value&) {
    count = {};
    return false;
}
bool Report(FixedPointNumber&, const Value&) { return true; }
bool ReportIfAny(FixedPointNumber& count, const Value&) { return count > 0; }
template<class T> bool ReportParam(FixedPointNumber& count, const Value& param) {
    count = FixedPointNumber(param.As<T>());
    return true;
}

const std::vector<AttributeKind>& Kinds() {
    using enum UserAttributeType;
    static const std::vector<AttributeKind> sKinds{
        {"SegCards", DailyCards, {{"start_zidor_game", &CountCards}, {"started_zidor_game", &ReportIfAny}}},
        {"SegChipSpend", ChipSpend, {{"start_zidor_game", &CountStake}, {"started_zidor_game", &ReportIfAny}}},
        {"SegDaubs",
         DailyDaubs,
         {{"start_zidor_game", &BeginAnew}, {"daub_place_complete", &CountOne}, {"leaving_zidor_room", &Report}}},
        {"SegIAPPurchase", IapPurchase, {{"iap_complete", &ReportParam<float>}}}, // in dollars
        {"SegLevelChange", PlayerLevel, {{"player_level_up", &ReportParam<int32_t>}}},
    };
    return sKinds;
}

} // namespace

class SegmentAttribute final : public Object {
public:
    SegmentAttribute(const AttributeKind& kind, IUIActionRegistry& actions,
                     Ref<DeferredClient::CommandDispatcher> commands)
        : _kind(kind), _commands(std::move(commands)) {
        for (const auto& [action, effect] : kind.effects)
            actions.AddActionListener(action, WeakDelegate(this, &SegmentAttribute::OnAction));
    }

private:
    void OnAction(const std::string& action, const Value& param) {
        if (_kind.effects.At(action)(_count, param))
            DeferredClient::ForgetTask(TriggerUpdate(_commands, _kind.type, std::exchange(_count, {})));
    }
    static Task<> TriggerUpdate(Ref<DeferredClient::CommandDispatcher> commands, UserAttributeType type,
                                FixedPointNumber value) {
        const auto command = New<SendUserAttributeCmd>();
        command->Type = type;
        command->Value = value;
        try {
            co_await commands->CheckAndDispatchAsync(command);
            QzLogger::LogDebug(SegmentAttributeReporter::LogChannel, "Sent UA with type: {0}, value: {1}", type, value);
        } catch (const Exception& e) {
            QzLogger::LogError(SegmentAttributeReporter::LogChannel,
                               "Send user attributes command failed {0}-{1}; Exception: {2}", type, value, e.Message());
        }
    }

    const AttributeKind& _kind;
    const Ref<DeferredClient::CommandDispatcher> _commands;
    FixedPointNumber _count;
};

SegmentAttributeReporter::~SegmentAttributeReporter() = default;

void SegmentAttributeReporter::Initialize(IProtoResolver& content) {
    _reporters.clear();
    const auto wanted = content.GetOrDefaultByID<Sim::Proto::ProtoSegmentAttribute>(
        Sim::Proto::HardCodedProtoIDs::SegmentAttribute::ID);
    if (!wanted) return;
    for (const std::string& name : wanted->attributes) {
        const auto kind = std::ranges::find(Kinds(), name, &AttributeKind::name);
        if (kind != Kinds().end()) _reporters.push_back(New<SegmentAttribute>(*kind, *_actions, _commands));
    }
}

} // namespace Brackwen::Client
