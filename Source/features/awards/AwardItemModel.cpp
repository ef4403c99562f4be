#include "features/awards/AwardItemModel.h"

#include "core/stats/Ease.h"
#include "features/TapTips.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loot/LootPreview.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;

QZ_SCREEN_DATA(AwardItemModel, NamedModelCollection, Id, LootVomitId, LootVomitData, Name, Icon, Quantity, ShowQuantity,
               DisplayQuantity, DisplayQuantityString, IsShowing, Boosted, Centered)

AwardItemModel::AwardItemModel(const Resource& proto, int32_t quantity, const MetaServices& services, bool isShowing)
    : Proto(proto), Id(proto ? proto->ProtoID() : 0),
      LootVomitId(proto ? "Resource." + std::string(proto->ProtoName()) : "PlayerXP"),
      Name(proto ? TextOf(proto->FriendlyName) : Translated("Player XP")),
      Icon(proto ? proto->Icon : "UI/ResourceIcons/icon_xp"), Quantity(quantity), IsShowing(isShowing),
      _services(services) {}

TapTip AwardItemModel::CreateTapTip() const {
    return TapTip::WithTexts(Name->Value(),
                             Proto ? TextOf(Proto->FriendlyDescription) : Translated(Sim::cAboutExperience));
}

bool AwardItemModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return ShowOrHideTapTip(*this, *_services.Actions, actionName, params) ||
           NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

void AwardItemModel::Display(int32_t amount) {
    DisplayQuantity->Set(amount);
    DisplayQuantityString->Set(Format(DeviceCulture(), "{0:N0}", amount));
}

void AwardItemModel::UpdateDisplayQuantity(float seconds) {
    if (_count) EndCount();
    if (seconds <= 0) return Display(Quantity->Value());
    _count =
        Count{_services.Clock->Elapsed(), TimeSpan::FromSeconds(seconds), DisplayQuantity->Value(), Quantity->Value()};
}

void AwardItemModel::EndCount() {
    Display(std::exchange(_count, std::nullopt)->to);
    _services.Audio->PostEvent("Stop_ui_rewards_counter");
}

void AwardItemModel::Update() {
    if (!_count) return;
    const double passed = (_services.Clock->Elapsed() - _count->start).TotalSeconds() / _count->duration.TotalSeconds();
    if (passed >= 1) return EndCount();
    Display(_count->from + static_cast<int32_t>((_count->to - _count->from) *
                                                Core::Math::Ease::Interpolate(Ease::QuadraticOut, passed)));
}

void AwardItemModel::Fly(LootVomitType type, const std::function<void()>& arrived) {
    const auto flight = New<Client::LootVomitData>();
    flight->Type = type;
    flight->TargetId = LootVomitId->Value();
    flight->SpriteId = Icon->ResourceIDModel->Value();
    flight->Quantity = Quantity->Value();
    flight->ScaleMinMax = type == LootVomitType::ResourceStickers ? Vec2{1, 1} : Vec2{0.9f, 1.1f};
    flight->WhenArrived(arrived);
    LootVomitData->Set(flight);
}

void CreditHUD(UIActionRegistry& registry, const AwardItemModel::Resource& proto, float seconds,
               std::optional<int32_t> amount) {
    static constexpr std::pair<int32_t, const char*> cCounters[] = {
        {0, "increment_HUD_xp"},
        {Resources::Chips, "increment_HUD_chips"},
        {Resources::Diamonds, "increment_HUD_diamonds"},
        {Resources::Vouchers, "increment_HUD_vouchers"},
        {Resources::GoldTickets, "increment_HUD_gold_tickets"}};
    for (const auto& [protoID, action] : cCounters)
        if (protoID == (proto ? proto->ProtoID() : 0))
            registry.TryTriggerAction(action, IncrementHUDParam{seconds, amount});
}

} // namespace Brackwen::Client
